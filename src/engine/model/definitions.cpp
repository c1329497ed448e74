#include "engine/model/definitions.h"

#include <algorithm>
#include <unordered_map>

#include "base/messages.h"
#include "base/refusal.h"

namespace korvelt {
namespace {

using Type = StoredVariable::Type;

class DefinitionReader {
 public:
  DefinitionReader(StoredVariables& stored, int generated)
      : stored_(stored),
        generated_(generated),
        conditioning_(get(generated, variableRecord.conditioning)) {}

  Status read(GeneratedDefinition& definition) {
    const std::vector<StoredVariable::Value>& source = stored_[generated_].values;
    if (std::ranges::count(conditioning_, generated_) > 0)
      return refuseVariable(generated_, "A variable cannot be conditioned on itself.");
    if (source.empty() || source[0].value.object == noRecord)
      return refuseVariable(generated_, "It has no definition.");
    meet(source[0].value.object);
    for (std::size_t i = 0; i < all_.size(); ++i) {
      if (const Status status = check(all_[i]); status != Status::Ok) return status;
      for (const StoredVariable::Value& value : stored_[all_[i]].values) meet(value.value.object);
      for (const StoredCorrelation& each : stored_.correlations(all_[i]))
        if (fixed_.contains(each.partner)) meet(each.coefficient.object);
    }
    definition.outside = std::move(used_);
    for (const int each : all_)
      (isFixed(each) ? definition.outside : definition.inside).push_back(each);
    return checkSplits(definition);
  }

 private:
  enum class Fixed { Unknown, Open, No, Yes };

  void meet(int variable) {
    if (variable == noRecord || !DSRECX(variable, variableRecord)) return;
    if (std::ranges::count(conditioning_, variable) > 0) {
      if (std::ranges::count(used_, variable) == 0) used_.push_back(variable);
    } else if (fixed_.try_emplace(variable, Fixed::Unknown).second) {
      all_.push_back(variable);
    }
  }

  Status check(int variable) {
    const Type type = stored_[variable].type;
    if (variable == all_[0] && type != Type::Function && type != Type::Distributed) {
      return refuseVariable(
          variable,
          "The definition variable of a Generated Distribution must be type FUNCTION or "
          "type DISTRIBUTION.");
    }
    if (type == Type::Generated) {
      return refuseVariable(
          variable,
          "Variables of type GENERATED are not permitted within the definition of a "
          "Generated Distribution.");
    }
    if (type == Type::Probability) {
      return refuseVariable(
          variable,
          "Variables of type PROBABILITY are not permitted within the definition of a "
          "Generated Distribution.");
    }
    return Status::Ok;
  }

  // Whether a variable is a number that follows from outside. Functions that depend on each other
  // are found when the calculation is ordered.
  bool isFixed(int variable) {
    const auto found = fixed_.find(variable);
    if (found == fixed_.end()) return true;  // it is conditioned on this one
    if (found->second != Fixed::Unknown) return found->second == Fixed::Yes;
    const StoredVariable& stored = stored_[variable];
    bool fixed = stored.type == Type::Constant || stored.type == Type::Time;
    if (stored.type == Type::Function) {
      found->second = Fixed::Open;
      fixed = std::ranges::all_of(stored.values, [this](const StoredVariable::Value& value) {
        return value.value.object == noRecord || isFixed(value.value.object);
      });
    }
    fixed_[variable] = fixed ? Fixed::Yes : Fixed::No;
    return fixed;
  }

  // What is given must tell nothing about the variables inside, for these are drawn without it:
  // none of them may be part of it, or be correlated with it.
  Status checkSplits(const GeneratedDefinition& definition) {
    for (const int given : randomSources(conditioning_)) {
      if (std::ranges::count(definition.inside, given) > 0) {
        return refuseVariable(
            given,
            "Variables cannot be split between levels. A conditioning variable depends on "
            "this one: assign it too.");
      }
      for (const StoredCorrelation& each : stored_.correlations(given)) {
        const bool isNone = each.coefficient.object == noRecord && each.coefficient.number == 0;
        if (!isNone && std::ranges::count(definition.inside, each.partner) > 0) {
          return refuseVariable(
              given, "Variables cannot be split between levels. It is correlated with " +
                         GTVRNM(each.partner) + ": assign both as conditioning variables.");
        }
      }
    }
    return Status::Ok;
  }

  // The random variables among these and those on which they depend.
  std::vector<int> randomSources(std::vector<int> variables) {
    for (std::size_t i = 0; i < variables.size(); ++i) {
      for (const StoredVariable::Value& value : stored_[variables[i]].values) {
        const int source = value.value.object;
        if (source != noRecord && DSRECX(source, variableRecord) &&
            std::ranges::count(variables, source) == 0)
          variables.push_back(source);
      }
    }
    std::erase_if(variables, [this](int each) {
      const Type type = stored_[each].type;
      return type != Type::Distributed && type != Type::Generated;
    });
    return variables;
  }

  Status refuseVariable(int variable, std::string_view reason) const {
    return refuseAt(Level::Note, "Generated Distribution", GTVRNM(generated_) + ":", "Variable",
                    GTVRNM(variable) + ".", reason);
  }

  StoredVariables& stored_;
  const int generated_;
  const std::vector<int> conditioning_;
  std::vector<int> all_, used_;
  std::unordered_map<int, Fixed> fixed_;
};

}  // namespace

Status readDefinition(StoredVariables& stored, int generated, GeneratedDefinition& definition) {
  return DefinitionReader(stored, generated).read(definition);
}

}  // namespace korvelt
