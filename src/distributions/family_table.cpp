#include "distributions/families.h"

namespace korvelt {

namespace {

// One row for each family whose file is in families/, in groups as in families.h.
constexpr FamilyRoutines rows[] = {
    {family::spline, SP1PAR, SP1VTZ, SPLZTV, SP1DDI, nullptr, nullptr},
};

}  // namespace

const FamilyRoutines* familyRoutines(int family) {
  if (family <= 0) return nullptr;
  for (const FamilyRoutines& row : rows) {
    if (row.family == family) return &row;
  }
  return nullptr;
}

}  // namespace korvelt
