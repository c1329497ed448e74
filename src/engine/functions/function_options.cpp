#include "engine/functions/function_options.h"

#include <algorithm>
#include <optional>

#include "base/refusal.h"
#include "base/text.h"
#include "engine/functions/function_queries.h"

namespace korvelt {
namespace {

// Who can have options, in the order of the numbers that their records keep. An integral has those
// of its integrand.
enum class OwnerKind { Function = 1, Variable, Integral, ResponseSurface };

struct Owner {
  OwnerKind kind;
  const Field<int>& options;  // where it refers to them
};

Owner ownerOf(int record) {
  if (DSRECX(record, variableRecord)) return {OwnerKind::Variable, variableRecord.options};
  if (DSRECX(record, surfaceRecord)) return {OwnerKind::ResponseSurface, surfaceRecord.options};
  const bool integral = get(record, functionRecord.subLibrary) == subLibrary::integrals;
  return {integral ? OwnerKind::Integral : OwnerKind::Function, functionRecord.options};
}

// A menu is stored with the number of its entries as its kind.
FunctionOption::Kind kindOf(int stored) {
  return stored > 0 ? FunctionOption::Kind::Menu : static_cast<FunctionOption::Kind>(stored);
}

// Writes all values; what an option has no use for is 0 or blank.
Status store(int record, const std::vector<FunctionOptionRule>& rules,
             const FunctionOptions& options) {
  std::vector<int> kinds, integers;
  std::vector<double> numbers;
  std::vector<std::string> texts;
  for (std::size_t i = 0; i < options.size(); ++i) {
    const FunctionOption& option = options[i];
    const bool menu = option.kind == FunctionOption::Kind::Menu;
    const std::vector<std::string>& entries = rules[i].entries;
    kinds.push_back(menu ? static_cast<int>(entries.size()) : static_cast<int>(option.kind));
    integers.push_back(option.integer);
    numbers.push_back(option.real);
    texts.push_back(menu ? entries[option.integer - 1] : option.text);
  }
  const bool stored = put(record, functionOptionRecord.kinds, kinds) == Status::Ok &&
                      put(record, functionOptionRecord.integers, integers) == Status::Ok &&
                      put(record, functionOptionRecord.numbers, numbers) == Status::Ok &&
                      put(record, functionOptionRecord.texts, texts) == Status::Ok;
  return stored ? Status::Ok : Status::Failed;
}

// Gives an owner these options in place of those that it has.
Status replaceOptions(int ownerRecord, const std::vector<FunctionOptionRule>& rules,
                      const FunctionOptions& options) {
  const auto [kind, field] = ownerOf(ownerRecord);
  FunctionOptions present;
  if (!options.empty() && PIGEFO(ownerRecord, present) == Status::Ok && present == options)
    return Status::Ok;
  int record = noRecord;
  if (!options.empty()) {
    if (DERECN(functionOptionRecord, record) != Status::Ok) {
      return refuseNow("Database error: Cannot create new Function option record for " +
                       PDGENA(ownerRecord));
    }
    if (store(record, rules, options) != Status::Ok) {
      DERECD(record);
      return Status::Failed;
    }
    put(record, functionOptionRecord.ownerKind, static_cast<int>(kind), functionOptionRecord.owner,
        ownerRecord);
  }
  PDDEFO(ownerRecord);
  put(ownerRecord, field, record);
  return Status::Ok;
}

bool fits(const FunctionOption& option, const FunctionOptionRule& rule) {
  return option.kind == rule.standard.kind &&
         (option.kind != FunctionOption::Kind::Menu ||
          (option.integer >= 1 && option.integer <= static_cast<int>(rule.entries.size())));
}

// ---- Setting one option

// The option with this value; empty when the value is none of its kind.
std::optional<FunctionOption> withValue(const FunctionOptionRule& rule, const OptionValue& value) {
  FunctionOption option;
  option.kind = rule.standard.kind;
  const int* integer = std::get_if<int>(&value);
  const double* real = std::get_if<double>(&value);
  const std::string_view* text = std::get_if<std::string_view>(&value);
  switch (option.kind) {
    case FunctionOption::Kind::Menu: {
      if (text == nullptr) return {};
      const auto entry = std::ranges::find(rule.entries, trimEnd(*text));
      if (entry == rule.entries.end()) return {};
      option.integer = entry - rule.entries.begin() + 1;
      return option;
    }
    case FunctionOption::Kind::Integer:
      if (integer == nullptr) return {};
      option.integer = *integer;
      return option;
    case FunctionOption::Kind::Real:
      if (text != nullptr) return {};
      option.real = real != nullptr ? *real : *integer;
      return option;
    case FunctionOption::Kind::Text:
    case FunctionOption::Kind::File:
      if (text == nullptr) return {};
      option.text = trimEnd(text->substr(0, 80));
      return option;
  }
  return {};
}

std::string countChange(const char* what, int from, int to, const char* whose) {
  return std::string("Number of ") + what + " changes from " + std::to_string(from) + " to " +
         std::to_string(to) + ". Variables cannot change number of " + whose +
         " through change of function options";
}

// A variable keeps the number of its arguments and coordinates.
std::string objection(int variable, const FunctionShape& shape) {
  const int arguments = DEDYNE(variable, variableRecord.values);
  if (shape.arguments != 0 && shape.arguments != arguments)
    return countChange("arguments", arguments, shape.arguments, "parameters");
  const int coordinates = get(variable, variableRecord.dimension);
  if (shape.coordinates != 0 && shape.coordinates != coordinates)
    return countChange("coordinates", coordinates, shape.coordinates, "coordinates") + ".";
  return {};
}

}  // namespace

bool optionsFit(const FunctionOptions& options, const std::vector<FunctionOptionRule>& rules) {
  return std::ranges::equal(options, rules, fits);
}

Status PIGEFO(int ownerRecord, FunctionOptions& options) {
  if (ownerRecord == noRecord) return refuseNow("PIGEFO: Programming error. There is no owner");
  options.clear();
  const int record = get(ownerRecord, ownerOf(ownerRecord).options);
  if (record == noRecord || !DSRECX(record, functionOptionRecord)) return Status::Ok;
  const auto kinds = get(record, functionOptionRecord.kinds);
  const auto integers = get(record, functionOptionRecord.integers);
  const auto numbers = get(record, functionOptionRecord.numbers);
  const auto texts = get(record, functionOptionRecord.texts);
  if (integers.size() != kinds.size() || numbers.size() != kinds.size() ||
      texts.size() != kinds.size())
    return refuseNow("The function options of " + PDGENA(ownerRecord) + " are damaged");
  for (std::size_t i = 0; i < kinds.size(); ++i) {
    FunctionOption& option = options.emplace_back();
    option.kind = kindOf(kinds[i]);
    option.integer = integers[i];
    option.real = numbers[i];
    if (option.kind != FunctionOption::Kind::Menu) option.text = texts[i];
  }
  return Status::Ok;
}

Status PDCRFO(int ownerRecord, int function) {
  const LibraryFunction* library = libraryFunction(function);
  if (library == nullptr) {  // what the engineer defines has no options
    PDDEFO(ownerRecord);
    return Status::Ok;
  }
  const std::vector<FunctionOptionRule> rules = library->describe({}).options;

  // What an owner has already, or else its function, is kept where the library still has it so.
  FunctionOptions given, options;
  if (PIGEFO(function, given) != Status::Ok) given.clear();
  for (std::size_t i = 0; i < rules.size(); ++i) {
    const bool usable = i < given.size() && fits(given[i], rules[i]);
    options.push_back(usable ? given[i] : rules[i].standard);
  }
  return replaceOptions(ownerRecord, rules, options);
}

Status setPIGEFO(int variable, int function, const FunctionOptions& options) {
  const LibraryFunction* library = libraryFunction(function);
  const auto rules =
      library == nullptr ? std::vector<FunctionOptionRule>{} : library->describe({}).options;
  if (!optionsFit(options, rules))
    return refuseNow("Error: These are no options for function " + PDGENA(function));
  return replaceOptions(variable, rules, options);
}

void PDDEFO(int ownerRecord) {
  const Field<int>& field = ownerOf(ownerRecord).options;
  const int record = get(ownerRecord, field);
  if (record != noRecord && DSRECX(record, functionOptionRecord)) DERECD(record);
  put(ownerRecord, field, noRecord);
}

Status PIASFO(ModelObject owner, std::string_view name, std::string_view option,
              const OptionValue& value) {
  const bool ofVariable = owner == ModelObject::Variable;
  const int object = PDFIRE(owner, name);
  int function = object;
  if (ofVariable && object != noRecord) {
    const bool onFunction = get(object, variableRecord.type) == variableType::function;
    function = onFunction ? PDFIRE(ModelObject::Function, get(object, variableRecord.reference))
                          : noRecord;
  }
  if (function == noRecord) {
    return refuseNow(std::string(ofVariable ? "Variable " : "Function ") + std::string(name) +
                     (object == noRecord ? " does not exist." : " has no function."));
  }
  const LibraryFunction* library = libraryFunction(function);
  const auto rules =
      library == nullptr ? std::vector<FunctionOptionRule>{} : library->describe({}).options;
  const auto rule = std::ranges::find(rules, trimEnd(option), &FunctionOptionRule::name);
  FunctionOptions options;
  if (PIGEFO(object, options) != Status::Ok) return Status::Failed;
  if (rule == rules.end() || options.size() != rules.size()) {
    return refuseNow("Error: Function option name '" + std::string(trimEnd(option)) +
                     "' is not recognized.");
  }

  const std::optional<FunctionOption> changed = withValue(*rule, value);
  if (!changed) {
    const std::string_view* entry = std::get_if<std::string_view>(&value);
    return refuseNow(entry != nullptr && rule->standard.kind == FunctionOption::Kind::Menu
                         ? "Error: Function option menu entry name '" +
                               std::string(trimEnd(*entry)) + "' is not recognized."
                         : "Error: Function option '" + rule->name +
                               "' has values of another kind.");
  }
  options[rule - rules.begin()] = *changed;

  const FunctionShape shape = library->describe(options);
  if (shape.arguments < 0) {
    return refuseNow("Error: Function " + library->name + " cannot have this value of '" +
                     rule->name + "'.");
  }
  if (ofVariable) {
    if (const std::string reason = objection(object, shape); !reason.empty())
      return refuseNow("Error:", reason);
  }
  if (store(get(object, ownerOf(object).options), rules, options) != Status::Ok)
    return Status::Failed;
  if (!ofVariable) {
    put(function, functionRecord.arguments, shape.arguments, functionRecord.coordinates,
        shape.coordinates);
  }
  return Status::Ok;
}

}  // namespace korvelt
