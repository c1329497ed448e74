#include "distributions/families.h"

namespace korvelt {

namespace {

// One row for each family whose file is in families/, in groups as in families.h.
constexpr FamilyRoutines rows[] = {
    {},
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
