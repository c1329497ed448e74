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

bool isProbability(double p) { return p > 0 && p < 1; }

double reliabilityIndex(double probability, double otherwise) {
  double z = 0;
  return DISNIP(probability, z) == 0 ? 0 - z : otherwise;  // not -0
}

struct Estimate {
  double value;
  double deviation;
  double low;  // the confidence interval
  double high;
};

struct Conversion {
  std::string_view option;
  bool isInterval;
  bool (*isValid)(double value);
  void (*convert)(const Estimate& estimate, double& first, double& second);
};

constexpr Conversion conversions[] = {
    {"COV", false, [](double value) { return value > 0; },
     [](const Estimate& e, double& first, double&) { first = e.deviation / e.value; }},
    {"COV PROB", false, isProbability,
     [](const Estimate& e, double& first, double&) { first = e.deviation / e.value; }},
    {"CONF", true, [](double) { return true; },
     [](const Estimate& e, double& first, double& second) {
       first = e.low;
       second = e.high;
     }},
    {"CONF POS", true, [](double value) { return value > 0; },
     [](const Estimate& e, double& first, double& second) {
       first = std::max(e.low, 0.0);
       second = e.high;
     }},
    {"CONF PROB", true, [](double value) { return value >= 0 && value <= 1; },
     [](const Estimate& e, double& first, double& second) {
       first = std::max(e.low, 0.0);
       second = std::min(e.high, 1.0);
     }},
    {"CONF BETA", true, isProbability,
     [](const Estimate& e, double& first, double& second) {
       first = reliabilityIndex(e.high, -noBound);
       second = reliabilityIndex(e.low, noBound);
     }},
    {"CONF LOG10(P)", true, [](double value) { return value > 0 && value <= 1; },
     [](const Estimate& e, double& first, double& second) {
       first = e.low > 0 ? std::log10(e.low) : -noBound;
       second = std::log10(e.high);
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
    return isProbability(value);
  }
  if (is("LOG10(P)")) {
    if (!(value > 0 && value <= 1)) return false;
    first = std::log10(value);
    return true;
  }
  for (const auto& [name, isInterval, isValid, convert] : conversions) {
    if (!is(name)) continue;
    double z = 0;
    if (!isValid(value) || !(deviation >= 0)) return false;
    if (isInterval && !(isProbability(0.01 * level) && DISNIP(0.5 + 0.005 * level, z) == 0)) {
      return false;
    }
    convert({value, deviation, value - z * deviation, value + z * deviation}, first, second);
    return true;
  }
  MSGPUT("DISTRA called with illegal OPTION: $$$$$$$$$$$$");
  MSGFTX(option);
  MSGUSE(1);
  return false;
}

}  // namespace korvelt
