// Questions about stored results: with what they were computed, and what they hold.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/basis/options.h"
#include "engine/results/result_parts.h"

namespace korvelt {

// A number of a result; none: it does not exist.
inline std::optional<double> defined(double stored) {
  return stored == undefinedNumber ? std::nullopt : std::optional(stored);
}

// ---- The current result

// What was analysed, and how; 0 and 0 when there is no result.
struct TypeAndMethod {
  int type = 0;    // an AnalysisType
  int method = 0;  // an AnalysisMethod; 0 for deterministic analyses
  bool operator==(const TypeAndMethod&) const = default;
};
TypeAndMethod PIGEAT();

// The numbers behind names such as "ANPROB" and "AMFORM"; 0 for others.
int PIANCD(std::string_view name);

// The value that a setting had when the result was computed, such as "CAL MET PROB", and counts of
// the result, such as "NUMBER OF SNS". 0 when the result does not know; an unknown key is reported.
int PIGEIR(std::string_view key);

// Whether it belongs to a union of two or more cut sets; empty: it does not say.
std::optional<bool> isOfUnion();

// The method in words: "FORM", "Monte Carlo simulation"; blank when there is none.
std::string_view RSIDNM(TypeAndMethod what);

// The part of the current result that holds the values of such a method; none: it cannot have any.
std::optional<PartType> partOf(TypeAndMethod what);

// The common part, and that of the method: of this step of a parameter study, from 1; 0 without
// one.
StoredPart commonPart();
StoredPart methodPart(int step = 0);

// ---- Parameter studies of the current result

int RPNPST();  // how many parameters it varied, 1 without a study
int RPNPSS();  // its steps; 0 without a study
// The step with these values of the parameters; 0: there is none.
int RPPSIX(double first, double second = 0);
// The names of the parameters, and their values in a step.
std::vector<std::string> RPPSNM();
std::vector<double> RPPSVL(int step);

// An input of a variable as studies call it: "Mean of LIFE"; of a constant just its name.
std::string inputInWords(std::string_view variable, std::string_view input);

// The values of all sensitivity parameters, of which a study changes some from step to step.
std::vector<double> sensitivityInputs(int step);

// Stands between an analysed object and its condition, where they are one name.
inline constexpr std::string_view givenCondition = " given ";

// The analysed object and its coordinates, as reports show them.
struct ObjectNames {
  std::string object;
  std::vector<std::string> coordinates;
};
std::optional<ObjectNames> RPOBNM(int coordinates);

// ---- Quantities, each with a value for every step

struct ResultQuantity {
  std::string name;         // "Beta-FORM", or that of an event or variable
  std::string stored = {};  // the item that holds it; blank: it is derived from others
  int position = 1;         // in the item
};
std::vector<ResultQuantity> PIRSNM();

// Rows are steps, columns quantities; what is undefined is empty.
std::vector<std::vector<std::optional<double>>> PIRSVL(const std::vector<ResultQuantity>& wanted);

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
std::vector<QuantitySensitivity> sensitivitiesOf(const StoredPart& part, int step,
                                                 const SensitivityItems& items);

// The same by the name of the quantity, such as "Beta". 1: it has none.
[[nodiscard]] int PIGESN(int step, std::string_view quantity,
                         std::vector<QuantitySensitivity>& sensitivities);

}  // namespace korvelt
