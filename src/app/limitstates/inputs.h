// The input of the application's limit-state functions: options, which say how a function computes,
// and arguments, which the engine varies. Both are declared once, in groups: the SN curve, the
// stress ranges, the crack. A group is one function that reads its options and names its arguments,
// each with its check and the place where its value goes:
//
//   void LSISNM(Inputs& in, SnInput& sn) {
//     in.group({"SN analysis data", "SNM"});
//     sn.count = in.integerOption("SN-Narg", 3);
//     in.argument(sn.m0, {"m0", "First slope in SN curve", "m0", positive("M0 must be
//     positive.")}); if (sn.count >= 4) in.argument(sn.m1, {"m1", ...});
//   }
//
// A function is a chain of groups. Running it gives the lists of options and arguments, which serve
// everybody: the engine's questions (library.h), the model of a fatigue point (analyses/), and the
// reader below. Options are declared under every condition: their list never depends on values.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/status.h"
#include "engine/functions/function.h"

namespace korvelt {

// What the value of an argument must be.
struct ArgumentCheck {
  enum class Must { BeAnything, BePositive, BeProbability, BeShare } must = Must::BeAnything;
  std::string_view otherwise = {};  // the message; the value follows
  std::string_view rest = {};       // what stands behind the value
};
constexpr ArgumentCheck positive(std::string_view otherwise) {
  return {ArgumentCheck::Must::BePositive, otherwise};
}

struct InputArgument {
  std::string name, description;
  std::string_view parameter = {};  // of the record that feeds the group (app/parameters/)
  ArgumentCheck check = {};

  // Set by Inputs.
  int group = 0;
  double* place = nullptr;
};

struct InputGroup {
  std::string data;   // in messages: "SN analysis data"
  std::string table;  // whose record has the values of its parameters: "SNM"
  std::string_view parameterOwner = "FatigPnt";  // the type that the parameters are defined for
};

struct InputLists {
  std::vector<InputGroup> groups = {};
  std::vector<FunctionOptionRule> options = {};
  std::vector<InputArgument> arguments = {};
};

class Inputs {
 public:
  // With the values of all options, or none for the defaults.
  explicit Inputs(const FunctionOptions& options) : given_(options) {}

  // ---- For groups
  void group(InputGroup group) { lists_.groups.push_back(std::move(group)); }

  int integerOption(std::string_view name, int standard);
  double realOption(std::string_view name, double standard);
  std::string textOption(std::string_view name, std::string_view standard);
  int menuOption(std::string_view name, std::vector<std::string> entries, int standard);  // from 1

  void argument(double& place, InputArgument argument);

  // ---- For functions
  const InputLists& lists() const { return lists_; }

  // Stores the values where the groups want them. 1, with message lines, when their number is wrong
  // or one of them cannot be.
  Status read(Numbers values) const;

 private:
  const FunctionOption& option(FunctionOptionRule rule);
  Status refuse(const InputArgument& argument, double value) const;

  const FunctionOptions& given_;
  InputLists lists_;
};

}  // namespace korvelt
