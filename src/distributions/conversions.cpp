#include <cmath>

#include "base/messages.h"
#include "distributions/constraints.h"
#include "distributions/distribution.h"
#include "distributions/extremes.h"
#include "distributions/families.h"
#include "distributions/library_messages.h"
#include "distributions/quick_value.h"
#include "distributions/tables.h"
#include "numerics/constants.h"

namespace korvelt {

namespace {

// Whether x and z have the distribution's dimension; if not, a message says so.
bool hasDimension(const Distribution& distribution, std::size_t xSize, std::size_t zSize,
                  std::string_view routine, Report report) {
  if (distribution.family() == 0) return isOneDimensional(distribution, routine, report);
  const auto dimension = static_cast<std::size_t>(distribution.dimension());
  if (xSize == dimension && zSize == dimension) return true;
  const Silence silence(report);
  fill("$$$$$$$$$$$$ distribution: its dimension is $$$$", DISNAM(distribution.family()),
       distribution.dimension());
  MSGUSE(Level::Note);
  return false;
}

}  // namespace

ValuePlace placeOfValue(const Distribution& distribution, double z, double& x, Report report) {
  if (!isOneDimensional(distribution, "DISVTZ", report)) return ValuePlace::None;
  ValuePlace place = ValuePlace::None;
  double value = 0;
  if (!std::isnan(z)) {
    const ValueRoutine* routine = distribution.routines().vtz;
    place = routine ? routine(distribution.parameters(), plainFractile(distribution.extreme(), z),
                              value)
                    : GENVTZ(distribution, z, value);
  }
  if (!std::isfinite(value)) place = ValuePlace::None;
  if (place != ValuePlace::None)
    x = value;
  else if (report == Report::On)
    reportWithParameters(LibraryMessage::NoValueFromFractile, distribution, z);
  return place;
}

Status DISVTZ(const Distribution& distribution, double z, double& x, Report report) {
  return placeOfValue(distribution, z, x, report) == ValuePlace::None ? Status::Failed : Status::Ok;
}

Status DISVTZ(const Distribution& distribution, std::span<const double> z, std::span<double> x,
              Report report) {
  if (!hasDimension(distribution, x.size(), z.size(), "DISVTZ", report)) return Status::Failed;
  if (distribution.family() != family::multiNormal) return DISVTZ(distribution, z[0], x[0], report);
  MNOVTZ(distribution.parameters(), z, x);
  return Status::Ok;
}

Status DISZTV(const Distribution& distribution, double x, double& z, Report report) {
  if (!isOneDimensional(distribution, "DISZTV", report)) return Status::Failed;
  if (std::isnan(x)) return Status::Failed;
  int sequence = 0;
  if (DISIQC(distribution.family(), sequence) != Status::Ok ||
      DISCCK(ConstraintsWith::Argument, distribution.family(), sequence, distribution.parameters(),
             x, report) != Status::Ok)
    return Status::Failed;
  const Silence silence(report);  // the families explain themselves why a value has no fractile
  double plain = 0;
  if (distribution.routines().ztv(distribution.parameters(), x, plain) != Status::Ok)
    return Status::Failed;
  const double fractile = extremeFractile(distribution.extreme(), plain);
  if (!std::isfinite(fractile)) return Status::Failed;
  z = fractile;
  return Status::Ok;
}

Status DISZTV(const Distribution& distribution, std::span<double> x, std::span<const int> given,
              std::span<double> z, Report report) {
  if (!hasDimension(distribution, x.size(), z.size(), "DISZTV", report) || given.size() != x.size())
    return Status::Failed;
  if (distribution.family() == family::multiNormal) {
    MNOZTV(distribution.parameters(), x, given, z);
    return Status::Ok;
  }
  return given[0] == 1 ? DISVTZ(distribution, z[0], x[0], report)
                       : DISZTV(distribution, x[0], z[0], report);
}

Status DISPTZ(const Distribution& distribution, double probability, double& x) {
  if (!isOneDimensional(distribution, "DISPTZ", Report::On)) return Status::Failed;
  const int family = distribution.family();
  Status status = Status::Failed;
  double z = 0;
  if (!(probability >= 0 && probability <= 1)) {
    DISMSG(LibraryMessage::IllegalProbability, family, probability);
    MSGFTX("DISPTZ");
  } else if (DISNIP(probability, z) == Status::Ok) {
    status = DISVTZ(distribution, z, x, Report::Off);
  } else if (family == family::oval || (family == family::binomial && probability == 1)) {
    // These two take the ends for values.
    status = DISVTZ(distribution, probability == 0 ? -infinity : infinity, x, Report::Off);
  }
  if (status != Status::Ok)
    reportWithParameters(LibraryMessage::NoValueFromProbability, distribution, probability);
  return status;
}

}  // namespace korvelt
