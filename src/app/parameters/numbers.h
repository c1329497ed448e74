// What is known of a number that may be uncertain: the number itself, how uncertain it is, and how
// a value on the safe side is made from it. Both definitions and values have such numbers.
#pragma once

#include <string_view>

namespace korvelt {

// Models hold these choices by their numbers.
enum class Uncertainty {
  None = 1,
  Low,  // as the parameter's definition says
  Medium,
  High,
  Deviation,  // with a standard deviation
  Cov,        // with a coefficient of variation
  Known,      // the distribution follows from the mean
  Variable    // a random variable of the person's own stands for it
};
enum class SafetyLevel { Factor = 9, Margin, Fractile };

// "MEDIUM", "STDV", "FRACTILE" ...
std::string_view optionName(Uncertainty uncertainty);
std::string_view optionName(SafetyLevel level);

// An uncertainty with the number that belongs to it: a standard deviation, a coefficient of
// variation, -1 for all others.
struct UncertaintyChoice {
  Uncertainty kind = Uncertainty::None;
  double number = -1;

  bool operator==(const UncertaintyChoice&) const = default;
};

// Numbers that were never given are negative. One that doesn't apply at present is kept: a person
// who goes from a factor to a margin and back finds the factor again.
struct ParameterNumbers {
  double value;  // the mean of an uncertain number

  Uncertainty uncertainty;
  double deviation;
  double cov;
  int coordinate;  // of the assigned variable, from 1

  SafetyLevel safetyLevel;
  double factor;
  double margin;
  double fractile;  // the probability not to exceed the safe value

  UncertaintyChoice chosenUncertainty() const;
  double safetyNumber() const;  // the factor, margin or fractile that applies
};

}  // namespace korvelt
