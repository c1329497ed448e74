// Questions about stored results: with what they were computed, and what they hold.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "database/setting_groups.h"
#include "engine/basis/options.h"
#include "engine/results/result_parts.h"

namespace korvelt {

// A number of a result; none: it does not exist.
inline std::optional<double> defined(double stored) {
  return stored == undefinedNumber ? std::nullopt : std::optional(stored);
}

// What was analysed, and how; 0 and 0 when there is no result.
struct TypeAndMethod {
  int type = 0;    // an AnalysisType
  int method = 0;  // an AnalysisMethod; 0 for deterministic analyses
  bool operator==(const TypeAndMethod&) const = default;
};
TypeAndMethod PIGEAT(const StoredResult& result);

// The numbers behind names such as "ANPROB" and "AMFORM"; 0 for others.
int PIANCD(std::string_view name);

// The value that an integer setting had when the result was computed, as the model keeps it; 0 when
// the result does not know.
int PIGEIR(const StoredResult& result, const SettingHandle& setting);

inline bool hasCondition(const StoredResult& result) {
  return RSIVAL(result, resultValue::conditioned) == 1;
}
// Whether it has steps, in which a parameter changes.
inline bool hasStudy(const StoredResult& result) {
  return RSIVAL(result, resultValue::studyVariable).value_or(0) != 0;
}
// Whether the analysis was a nested one.
inline bool hasGlobalEvent(const StoredResult& result) {
  return RSIVAL(result, resultValue::globalEvent) == 1;
}
// Whether the complement of a union was analysed in its place.
inline bool isOfComplement(const StoredResult& result) {
  return RSIVAL(result, resultValue::complement) == 1;
}

// Whether it belongs to a union of two or more cut sets; empty: it does not say.
std::optional<bool> isOfUnion(const StoredResult& result);

// The method in words: "FORM", "Monte Carlo simulation"; blank when there is none.
std::string_view RSIDNM(TypeAndMethod what);

// ---- Parameter studies

int RPNPST(const StoredResult& result);  // how many parameters it varied, 1 without a study
int RPNPSS(const StoredResult& result);  // its steps; 0 without a study
// The step with these values of the parameters; 0: there is none.
int RPPSIX(const StoredResult& result, double first, double second = 0);
// The names of the parameters, and their values in the step.
std::vector<std::string> RPPSNM(const StoredResult& result);
std::vector<double> RPPSVL(const StoredResult& result);

// An input of a variable as studies call it: "Mean of LIFE"; of a constant just its name.
std::string inputInWords(std::string_view variable, std::string_view input);

// The values of all sensitivity parameters, of which a study changes some from step to step.
std::vector<double> sensitivityInputs(const StoredResult& result);

// Stands between an analysed object and its condition, where they are one name.
inline constexpr std::string_view givenCondition = " given ";

// The analysed object and its coordinates, as reports show them.
struct ObjectNames {
  std::string object;
  std::vector<std::string> coordinates;
};
std::optional<ObjectNames> RPOBNM(const StoredResult& result, int coordinates);

// ---- Quantities, each with a value for every step

struct ResultQuantity {
  std::string name;         // "Beta-FORM", or that of an event or variable
  std::string stored = {};  // the item that holds it; blank: it is derived from others
  int position = 1;         // in the item
};
std::vector<ResultQuantity> PIRSNM(const StoredResult& result);

// The standard deviation of a simulated probability, as far as there is one.
std::optional<double> deviationOfProbability(const StoredPart& part);

// Rows are steps, columns quantities; what is undefined is empty.
std::vector<std::vector<std::optional<double>>> PIRSVL(const StoredResult& result,
                                                       const std::vector<ResultQuantity>& wanted);

struct QuantitySensitivity {
  std::string variable, type, parameter;
  double parameterValue = 0;
  bool active = true;                // the parameter has an influence at all
  std::optional<double> derivative;  // none where the method found none
  std::optional<double> deviation;   // of a simulated derivative
};

// Of a quantity by all sensitivity parameters, from the items of a part; of a simulated object that
// has several coordinates for one of them. Empty: it has none.
struct SensitivityItems {
  const ResultItem<double>& derivatives;
  const ResultItem<double>* deviations = nullptr;
  int coordinate = 1;
};
std::vector<QuantitySensitivity> sensitivitiesOf(const StoredResult& result, const StoredPart& part,
                                                 const SensitivityItems& items);

// The same by the name of the quantity, such as "Beta". False when it has none.
[[nodiscard]] bool PIGESN(const StoredResult& result, std::string_view quantity,
                          std::vector<QuantitySensitivity>& sensitivities);

}  // namespace korvelt
