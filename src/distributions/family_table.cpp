#include "distributions/families.h"

namespace korvelt {

namespace {

// One row for each family whose file is in families/, in groups as in families.h.
constexpr FamilyRoutines rows[] = {
    // Formulas in ln Phi(z)

    // Incomplete gamma and beta functions

    // Around the normal distribution
    {family::normal, NORPAR, NORVTZ, NORZTV, NORDDI, NORMOM, NORZVP},

    // Hermite transformation, Multi-Normal, spline
    {family::spline, SP1PAR, SP1VTZ, SPLZTV, SP1DDI, nullptr, nullptr},
};

}  // namespace

const FamilyRoutines* familyRoutines(int family) {
  for (const FamilyRoutines& row : rows) {
    if (row.family == family) return &row;
  }
  return nullptr;
}

}  // namespace korvelt
