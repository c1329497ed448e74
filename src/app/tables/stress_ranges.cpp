#include "app/tables/stress_ranges.h"

#include <algorithm>

#include "app/tables/usual_levels.h"
#include "database/dynamic_arrays.h"
#include "database/setting_groups.h"

namespace korvelt {
namespace {

constinit const struct : TableDefinition {
  TypeField type{*this, "Type of Stress range"};
  OwnerField owner{*this};
  Field<std::string> fit{*this, "FTT", kind::text(16), "Type of Weibull fit"};
  Field<std::string> process{*this, "PRC", kind::text(16), "Type of Process"};
  DynamicArray<float> fitProbabilities{*this, "PRB",
                                       "Cumulative probability values used in the fit"};
  DynamicArray<float> fitFractiles{*this, "FRA", "Fractile values used in the fit"};
  DynamicArray<float> curveFractiles{*this, "CFR", "Sum-Rayleigh, Fractile values"};
  DynamicArray<float> curveProbabilities{*this, "CPR",
                                         "Sum-Rayleigh, Cumulative probability values"};
  DynamicArray<std::string> fittedSea{*this, "BAS", "What the Weibull fit was made from"};
} table{{"STR", "Stress range"}};

constexpr TypeName types[] = {{"None", "No stress range assigned"},
                              {"Constant", "Constant stress range"},
                              {"Weibull AB", "Weibull distribution specified in ln(A) and 1/B"},
                              {"Sum Rayleigh", "Sum Rayleigh distribution is calculated"},
                              {"Weibull Fit", "Weibull fit in parameters ln(A) and 1/B"}};

constexpr TypeName fitMethods[] = {
    {"Fractile 95 99", "Deterministic fit to fractiles at 95% and 99%"},
    {"Deterministic", "Deterministic fit to general fractile set"},
    {"Probabilistic", "Probabilistic fit"}};

constexpr ParameterDescription parameters[] = {
    {.name = "SRange",
     .description = "Constant stress range value",
     .levels = usualLevels,
     .optimisation = aboveZero},
    {.name = "nu0",
     .description = "Number of load cycles per second",
     .levels = usualLevels,
     .optimisation = aboveZero},
    {.name = "lnA", .description = "ln(A), A: Weibull scale param.", .levels = usualLevels},
    {.name = "1dB",
     .description = "1/B, B: Weibull shape parameter",
     .levels = usualLevels,
     .optimisation = {.lower = 0.0001, .upper = {}}}};

Status fillStressRange(int record) {
  put(record, table.fit, fitMethods[0].name, table.process, "Narrow Banded");
  return Status::Ok;
}

constexpr TableDescription description{.table = table,
                                       .record = "stress range record",
                                       .types = types,
                                       .parameters = parameters,
                                       .fill = fillStressRange};

constexpr ListSetting<double> deterministic{"STR DET FIT PROB"}, probabilistic{"STR PRO FIT PROB"},
    factors{"STR PRO FIT FACT"};

}  // namespace

const AppTable stressRanges(description);

bool isWeibull(Record<stressRanges> record) {
  return record.is(StressRangeType::WeibullAB) || record.is(StressRangeType::WeibullFit);
}

bool isFromSea(Record<stressRanges> record) {
  return record.is(StressRangeType::SumRayleigh) || record.is(StressRangeType::WeibullFit);
}

std::vector<std::string_view> parametersInUse(Record<stressRanges> record) {
  if (record.is(StressRangeType::Constant)) return {"SRange", "nu0"};
  if (isWeibull(record)) return {"lnA", "1dB", "nu0"};
  return {};
}

FractilePoints STRFLT(Record<stressRanges> record) {
  return {get(record, table.curveFractiles), get(record, table.curveProbabilities)};
}

Status setSTRFLT(Record<stressRanges> record, const FractilePoints& points) {
  if (put(record, table.curveFractiles, points.fractiles) != Status::Ok) return Status::Failed;
  return put(record, table.curveProbabilities, points.probabilities);
}

FractilePoints STRFPS(Record<stressRanges> record) {
  return {get(record, table.fitFractiles), get(record, table.fitProbabilities)};
}

Status setSTRFPS(Record<stressRanges> record, const FractilePoints& points) {
  if (put(record, table.fitFractiles, points.fractiles) != Status::Ok) return Status::Failed;
  return put(record, table.fitProbabilities, points.probabilities);
}

std::string fitMethod(Record<stressRanges> record) { return get(record, table.fit); }
std::string fitDescription(Record<stressRanges> record) {
  const auto method = std::ranges::find(fitMethods, fitMethod(record), &TypeName::name);
  return method == std::end(fitMethods) ? "" : std::string(method->description);
}
void setFitMethod(Record<stressRanges> record, std::string_view method) {
  put(record, table.fit, method);
}

std::vector<std::string> fittedSea(Record<stressRanges> record) {
  return get(record, table.fittedSea);
}
Status setFittedSea(Record<stressRanges> record, const std::vector<std::string>& basis) {
  return put(record, table.fittedSea, basis);
}

WeibullFitPoints weibullFitPoints(std::string_view method) {
  if (method.starts_with("F")) return {.probabilities = {0.95, 0.99}};
  if (method.starts_with("D")) return {.probabilities = get(deterministic)};
  return {get(probabilistic), get(factors)};
}

Status setWeibullFitPoints(std::string_view method, const WeibullFitPoints& points) {
  const bool isStored = method.starts_with("D")
                            ? set(deterministic, points.probabilities) == Status::Ok
                            : set(probabilistic, points.probabilities) == Status::Ok &&
                                  set(factors, points.factors) == Status::Ok;
  return isStored ? Status::Ok : Status::Failed;
}

Status STRINI() {
  const bool installed = install(probabilistic, {0.921, 0.975, 0.994}) == Status::Ok &&
                         install(factors, {1.0, 1.2, 1.0, 1.2, 1.0, 1.2}) == Status::Ok &&
                         install(deterministic, {0.5, 0.825, 0.9, 0.937, 0.96, 0.975, 0.985, 0.991,
                                                 0.996, 0.999, 0.9999}) == Status::Ok;
  return installed ? stressRanges.install() : Status::Failed;
}

}  // namespace korvelt
