#include "distributions/presentation.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "base/text.h"
#include "distributions/standard_normal.h"

namespace korvelt {

namespace {

// What a plot or a print shows where there is no bound.
constexpr double noBound = 1.1e10;

double reliabilityIndex(double probability, double otherwise) {
  double z = 0;
  return DISNIP(probability, z) == Status::Ok ? 0 - z : otherwise;  // not -0
}

struct Interval {
  double low;
  double high;
};

// The forms of a confidence interval around a value.
struct IntervalForm {
  std::string_view option;
  bool (*isPossible)(double value);
  Interval (*convert)(Interval confidence);
};

constexpr IntervalForm intervalForms[] = {
    {"CONF", [](double) { return true; }, [](Interval c) { return c; }},
    {"CONF POS", [](double value) { return value > 0; },
     [](Interval c) {
       return Interval{std::max(c.low, 0.0), c.high};
     }},
    {"CONF PROB", [](double value) { return value >= 0 && value <= 1; },
     [](Interval c) {
       return Interval{std::max(c.low, 0.0), std::min(c.high, 1.0)};
     }},
    {"CONF BETA", hasFractile,
     [](Interval c) {
       return Interval{reliabilityIndex(c.high, -noBound), reliabilityIndex(c.low, noBound)};
     }},
    {"CONF LOG10(P)", [](double value) { return value > 0 && value <= 1; },
     [](Interval c) {
       return Interval{c.low > 0 ? std::log10(c.low) : -noBound, std::log10(c.high)};
     }},
};

}  // namespace

bool DISTRA(double value, double deviation, double level, std::string_view option, double& first,
            double& second) {
  const auto is = [&](std::string_view name) { return CsEqualNc(option, name); };
  if (is("PROB")) {
    first = normalProbability(-value);
    return true;
  }
  if (is("BETA")) {
    first = reliabilityIndex(value, 0);
    return hasFractile(value);
  }
  if (is("LOG10(P)")) {
    if (!(value > 0 && value <= 1)) return false;
    first = std::log10(value);
    return true;
  }
  if (is("COV") || is("COV PROB")) {
    if (!(is("COV") ? value > 0 : hasFractile(value)) || !(deviation >= 0)) return false;
    first = deviation / value;
    return true;
  }
  for (const auto& [name, isPossible, convert] : intervalForms) {
    if (!is(name)) continue;
    double z = 0;
    if (!isPossible(value) || !(deviation >= 0) || !hasFractile(0.01 * level) ||
        DISNIP(0.5 + 0.005 * level, z) != Status::Ok)
      return false;
    const Interval interval = convert({value - z * deviation, value + z * deviation});
    first = interval.low;
    second = interval.high;
    return true;
  }
  fill("DISTRA called with illegal OPTION: $$$$$$$$$$$$", option);
  MSGUSE(Level::Note);
  return false;
}

}  // namespace korvelt
