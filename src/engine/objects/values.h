// Input values: a number, or a variable that gives it. Parameters of distributions, arguments of
// functions, sides of events and the like are all given as an InputValue, and kept in value records
// (engine/objects/value_records.h).
//
// When a routine fails, a message has told what is wrong, and the model is as before.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/status.h"
#include "distributions/distribution.h"
#include "engine/basis/finding.h"
#include "engine/basis/object_names.h"
#include "engine/basis/schema.h"

namespace korvelt {

struct InputValue {
  static constexpr int whole = -1;  // the variable as a whole: the usual case with one coordinate

  double number = 0;
  std::string variable;  // its name; blank: the value is the number
  int coordinate = whole;

  InputValue() = default;
  InputValue(double value) : number(value) {}
  InputValue(int value) : number(value) {}  // so that a plain 0 is a number
  InputValue(std::string_view name, int which = whole) : variable(name), coordinate(which) {}
  InputValue(const char* name) : variable(name) {}
  InputValue(std::string name) : variable(std::move(name)) {}

  bool isNumber() const { return variable.empty(); }
  bool operator==(const InputValue&) const = default;
};

// ---- The values of a variable

// Its inputs as they were given; one that is undefined is empty.
using GivenInputs = std::vector<std::optional<InputValue>>;
GivenInputs inputsOf(int variable);

// Its inputs as numbers; those that constants give are taken from the constants. A spline
// distribution adds its specification. False: a variable that is no constant gives one of them, or
// it is undefined.
[[nodiscard]] bool PIGEVL(int variableOrValue, std::vector<double>& numbers);

// The number of a constant.
Status PIGECS(std::string_view constant, double& number);

// Gives one input, from 1, a new number. A distribution that cannot have it stays as it was.
Status PICHPR(std::string_view variable, int input, double number);

// The distribution of a variable whose inputs are numbers or constants. Fails, without a message
// where an input is something else.
Status PIGECP(std::string_view variable, Distribution& distribution);
Status PIGECP(int variable, Distribution& distribution, Report report = Report::On);

// The value of a variable with one coordinate at a standard normal fractile, or at a probability.
// False: it has none.
enum class FractileOf { Normal, Probability };
[[nodiscard]] bool PIGEFR(std::string_view variable, FractileOf given, double at, double& value);

// ---- Names and texts

// The name of an input, from 1: the parameter of a distribution, the argument of a function. Blank
// for others.
std::string PIGEPN(std::string_view variable, int input);
std::string PIGEPN(int variable, int input);

// How a value is shown: a number, X, or X-2.
std::string PIGEVC(const InputValue& value);

// All inputs of a variable as dialogs show them, numbers with all their digits; an undefined one is
// blank.
Status PIFLVL(std::string_view variable, std::vector<std::string>& labels);

// Reads what a person typed: a number, or the name of a coordinate or parameter, whose number is
// then the value's coordinate. Names of parameters are not read as numbers. False: it is neither.
[[nodiscard]] bool PIDCVP(NameFor purpose, std::string_view text, InputValue& value);

// ---- Tests: of one value record, or of all inputs of a variable

bool PIISCS(int record);  // numbers or constants
bool PIISNU(int record);  // numbers
bool PIHSNU(int record);  // at least one is a number
bool PIHSUN(int record);  // at least one is undefined

}  // namespace korvelt
