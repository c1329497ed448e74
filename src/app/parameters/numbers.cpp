#include "app/parameters/numbers.h"

#include <bit>
#include <cmath>

#include "app/parameters/definitions.h"
#include "app/parameters/stored_numbers.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "base/refusal.h"

namespace korvelt {
namespace {

// Marks a number that was never given, about -9999.877.
constexpr float undefined = std::bit_cast<float>(0xC61C3F82u);

enum Place {
  value,
  uncertainty,
  deviation,
  cov,
  safetyLevel,
  factor,
  margin,
  fractile,
  coordinate
};

enum class Allowed { Nothing, Anything, Positive, Probability };

// By the numbers of the options, from 1.
struct Option {
  std::string_view name;
  Allowed number = Allowed::Nothing;
  Place place = value;  // of the number
};
constexpr Option options[optionCount] = {{"NONE"},
                                         {"LOW"},
                                         {"MEDIUM"},
                                         {"HIGH"},
                                         {"STDV", Allowed::Positive, deviation},
                                         {"COV", Allowed::Positive, cov},
                                         {"KNOWN"},
                                         {"VARIABLE"},
                                         {"FACTOR", Allowed::Positive, factor},
                                         {"MARGIN", Allowed::Anything, margin},
                                         {"FRACTILE", Allowed::Probability, fractile}};

const Option& optionOf(int number) { return options[number - 1]; }

bool isAllowed(float number, Allowed allowed) {
  switch (allowed) {
    case Allowed::Positive:
      return number > 0;
    case Allowed::Probability:
      return number > 0 && number < 1;
    default:
      return true;
  }
}

// A choice as the model holds it; `otherwise` when a damaged model holds something else.
template <class Kind>
Kind choice(float stored, Kind first, Kind last, Kind otherwise) {
  const bool isOne =
      stored > static_cast<int>(first) - 0.5F && stored < static_cast<int>(last) + 0.5F;
  return isOne ? static_cast<Kind>(std::lround(stored)) : otherwise;
}

}  // namespace

std::string_view optionName(Uncertainty uncertainty) {
  return optionOf(static_cast<int>(uncertainty)).name;
}
std::string_view optionName(SafetyLevel level) { return optionOf(static_cast<int>(level)).name; }

UncertaintyChoice ParameterNumbers::chosenUncertainty() const {
  switch (uncertainty) {
    case Uncertainty::Deviation:
      return {uncertainty, deviation};
    case Uncertainty::Cov:
      return {uncertainty, cov};
    default:
      return {uncertainty};
  }
}

double ParameterNumbers::safetyNumber() const {
  switch (safetyLevel) {
    case SafetyLevel::Factor:
      return factor;
    case SafetyLevel::Margin:
      return margin;
    default:
      return fractile;
  }
}

StoredNumbers storedNumbers(int record, const Field<float[]>& field) {
  StoredNumbers numbers{};
  get(record, field, numbers);
  return numbers;
}

StoredNumbers unknownNumbers() {
  StoredNumbers numbers;
  numbers.fill(undefined);
  numbers[uncertainty] = static_cast<float>(Uncertainty::None);
  numbers[safetyLevel] = static_cast<float>(SafetyLevel::Margin);
  numbers[factor] = 1;
  numbers[margin] = 0;
  numbers[coordinate] = -1;
  return numbers;
}

ParameterNumbers parameterNumbers(const StoredNumbers& numbers) {
  const auto number = [&](Place place) { return GRR2DP(numbers[place]); };
  return {.value = number(value),
          .uncertainty = choice(numbers[uncertainty], Uncertainty::None, Uncertainty::Variable,
                                Uncertainty::None),
          .deviation = number(deviation),
          .cov = number(cov),
          .coordinate = static_cast<int>(std::lround(numbers[coordinate])),
          .safetyLevel = choice(numbers[safetyLevel], SafetyLevel::Factor, SafetyLevel::Fractile,
                                SafetyLevel::Margin),
          .factor = number(factor),
          .margin = number(margin),
          .fractile = number(fractile)};
}

StoredNumbers withVariable(StoredNumbers numbers, int assignedCoordinate) {
  numbers[uncertainty] = static_cast<float>(Uncertainty::Variable);
  numbers[coordinate] = static_cast<float>(assignedCoordinate);
  return numbers;
}

Status Choice::enter(int definition, std::string_view routine, StoredNumbers& numbers) const {
  if (option_ == 0) {
    numbers[value] = number_;
    return Status::Ok;
  }
  const bool isSafetyLevel = option_ >= static_cast<int>(SafetyLevel::Factor);
  const Option& option = optionOf(option_);
  if (option_ == static_cast<int>(Uncertainty::Variable)) {  // needs more than a number
    line("PROGRAMMING ERROR: Illegal TYPE in", routine);
    return refuse(definition, routine);
  }
  if (isSafetyLevel ? !SDPVLD(definition, static_cast<SafetyLevel>(option_))
                    : !SDPVLD(definition, static_cast<Uncertainty>(option_))) {
    line("PROGAMMING ERROR: Use of", option.name, "not allowed with",
         SDPTXT(definition, DefinitionText::Name));
    return refuse(definition, routine);
  }
  if (!isAllowed(number_, option.number)) {
    line("PROGAMMING ERROR: Illegal value of", option.name, number_);
    return refuse(definition, routine);
  }
  numbers[isSafetyLevel ? safetyLevel : uncertainty] = static_cast<float>(option_);
  if (option.number != Allowed::Nothing) numbers[option.place] = number_;
  return Status::Ok;
}

Status Choice::refuse(int definition, std::string_view routine) const {
  return refuseAt(Level::WarningInBox, routine, "called with ACTION: PUT and SDPREC:", definition,
                  "and TYPE:", optionOf(option_).name);
}

}  // namespace korvelt
