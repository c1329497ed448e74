#include <cmath>

#include "base/messages.h"
#include "distributions/constraints.h"
#include "distributions/distribution.h"
#include "distributions/extremes.h"
#include "distributions/families.h"
#include "distributions/library_messages.h"
#include "distributions/tables.h"
#include "numerics/constants.h"

namespace korvelt {

namespace {

// 0; 3 for a distribution that was never made, and 4 when x and z don't have its dimension, with
// the message.
int checkDimension(const Distribution& distribution, std::size_t xSize, std::size_t zSize,
                   std::string_view routine, Report report) {
  if (distribution.family() == 0) return checkOneDimensional(distribution, routine, report);
  const auto dimension = static_cast<std::size_t>(distribution.dimension());
  if (xSize == dimension && zSize == dimension) return 0;
  const Silence silence(report);
  MSGPUT("$$$$$$$$$$$$ distribution: its dimension is $$$$");
  MSGFTX(DISNAM(distribution.family()));
  MSGFIN(distribution.dimension());
  MSGUSE(1);
  return 4;
}

}  // namespace

int DISVTZ(const Distribution& distribution, double z, double& x, Report report) {
  if (const int status = checkOneDimensional(distribution, "DISVTZ", report)) return status;
  int status = 2;
  double value = 0;
  if (!std::isnan(z)) {
    const ValueRoutine* routine = distribution.routines().vtz;
    status = routine ? routine(distribution.parameters(), plainFractile(distribution.extreme(), z),
                               value)
                     : GENVTZ(distribution, z, value);
  }
  if (status <= 0 && !std::isfinite(value)) status = 2;
  if (status <= 0)
    x = value;
  else if (report == Report::On)
    reportWithParameters(LibraryMessage::NoValueFromFractile, distribution, z);
  return status;
}

int DISVTZ(const Distribution& distribution, std::span<const double> z, std::span<double> x,
           Report report) {
  if (const int status = checkDimension(distribution, x.size(), z.size(), "DISVTZ", report))
    return status;
  if (distribution.family() != family::multiNormal) return DISVTZ(distribution, z[0], x[0], report);
  return MNOVTZ(distribution.parameters(), z, x);
}

int DISZTV(const Distribution& distribution, double x, double& z, Report report) {
  if (const int status = checkOneDimensional(distribution, "DISZTV", report)) return status;
  if (std::isnan(x)) return 2;
  int sequence = 0;
  if (DISIQC(distribution.family(), sequence) != 0) return 3;
  if (DISCCK(ConstraintsWith::Argument, distribution.family(), sequence, distribution.parameters(),
             x, report) != 0)
    return 1;
  const Silence silence(report);  // the families explain themselves why a value has no fractile
  double plain = 0;
  const int status = distribution.routines().ztv(distribution.parameters(), x, plain);
  if (status > 0) return status;
  const double fractile = extremeFractile(distribution.extreme(), plain);
  if (!std::isfinite(fractile)) return 2;
  z = fractile;
  return 0;
}

int DISZTV(const Distribution& distribution, std::span<double> x, std::span<const int> given,
           std::span<double> z, Report report) {
  if (const int status = checkDimension(distribution, x.size(), z.size(), "DISZTV", report))
    return status;
  if (given.size() != x.size()) return 4;
  if (distribution.family() == family::multiNormal)
    return MNOZTV(distribution.parameters(), x, given, z);
  return given[0] == 1 ? DISVTZ(distribution, z[0], x[0], report)
                       : DISZTV(distribution, x[0], z[0], report);
}

int DISPTZ(const Distribution& distribution, double probability, double& x) {
  if (const int status = checkOneDimensional(distribution, "DISPTZ", Report::On)) return status;
  const int family = distribution.family();
  int status = 1;
  double z = 0;
  if (!(probability >= 0 && probability <= 1)) {
    DISMSG(LibraryMessage::IllegalProbability, family, probability);
    MSGFTX("DISPTZ");
  } else if (DISNIP(probability, z) == 0) {
    status = DISVTZ(distribution, z, x, Report::Off);
  } else if (family == family::oval || (family == family::binomial && probability == 1)) {
    // These two take the ends for values.
    status = DISVTZ(distribution, probability == 0 ? -infinity : infinity, x, Report::Off);
  }
  if (status > 0)
    reportWithParameters(LibraryMessage::NoValueFromProbability, distribution, probability);
  return status;
}

}  // namespace korvelt
