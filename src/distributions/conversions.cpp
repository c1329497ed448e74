#include <optional>

#include "base/messages.h"
#include "distributions/constraints.h"
#include "distributions/distribution.h"
#include "distributions/families.h"
#include "distributions/library_messages.h"
#include "distributions/tables.h"

namespace korvelt {

namespace {

// For the largest of n values Phi(z) = Phi(plain)^n, for the smallest the same with the upper
// tails. `plain` is the fractile of one value.
double plainFractile(int extreme, double z) {
  if (extreme > 1) return DISLNI(DISLNP(z) / extreme);
  if (extreme < -1) return -DISLNI(DISLNP(-z) / -extreme);
  return z;
}

double extremeFractile(int extreme, double plain) {
  if (extreme > 1) return DISLNI(extreme * DISLNP(plain));
  if (extreme < -1) return -DISLNI(-extreme * DISLNP(-plain));
  return plain;
}

// 3 for a distribution that was never made, 4 for one with several dimensions.
int checkOneDimensional(const Distribution& distribution, std::string_view routine) {
  if (distribution.family() == 0) {
    reportIllegal(LibraryMessage::illegalFamily, 0, routine);
    return 3;
  }
  if (distribution.family() != family::multiNormal) return 0;
  DISMSG(LibraryMessage::notOneDimensional, distribution.family());
  MSGUSE(1);
  return 4;
}

// One line for each computation parameter, then the whole message.
void issueWithParameters(const Distribution& distribution) {
  int sequence = 0;
  std::span<const int> numbers;
  if (DISIQC(distribution.family(), sequence) == 0 && DISPM(sequence, numbers) == 0) {
    for (std::size_t i = 0; i < numbers.size(); ++i) {
      DISMSG(LibraryMessage::oneParameter, numbers[i], distribution.parameters()[i]);
    }
  }
  MSGUSE(1);
}

}  // namespace

int DISVTZ(const Distribution& distribution, double z, double& x, Report report) {
  if (const int status = checkOneDimensional(distribution, "DISVTZ")) return status;
  const int status = distribution.routines().vtz(distribution.parameters(),
                                                 plainFractile(distribution.extreme(), z), x);
  if (status > 0 && report == Report::on) {
    DISMSG(LibraryMessage::noValueFromFractile, distribution.family(), z);
    issueWithParameters(distribution);
  }
  return status;
}

int DISZTV(const Distribution& distribution, double x, double& z, Report report) {
  if (const int status = checkOneDimensional(distribution, "DISZTV")) return status;
  // The families explain themselves why a value has no fractile.
  std::optional<HiddenMessages> hidden;
  if (report == Report::off) hidden.emplace(2);
  double plain = 0;
  const int status = distribution.routines().ztv(distribution.parameters(), x, plain);
  if (status <= 0) {
    z = extremeFractile(distribution.extreme(), plain);
  } else if (status == 1 && report == Report::on) {
    // The constraint that x violates says what is wrong.
    int sequence = 0;
    if (DISIQC(distribution.family(), sequence) != 0) return status;
    (void)DISCCK(ConstraintsWith::argument, distribution.family(), sequence,
                 distribution.parameters(), x, report);
  }
  return status;
}

}  // namespace korvelt
