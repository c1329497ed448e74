#include "base/options.h"

#include <algorithm>
#include <vector>

#include "base/files.h"
#include "base/given_options.h"
#include "base/keywords.h"
#include "base/numbers.h"
#include "base/option_table.h"
#include "base/text.h"

namespace korvelt {
namespace {

constexpr std::size_t mostOptions = 100;

struct GivenOption {
  std::string name;
  std::optional<std::string> text = {};
  std::optional<int> integer = {};  // of an integer option
  std::optional<double> real = {};  // of a real option
};

struct {
  std::vector<GivenOption> given;
  OptionMessages messages = OptionMessages::Errors;
} state;

// ---- Taking options

std::string file(GivenOption option, Repeated repeated) {
  auto found = std::find_if(state.given.begin(), state.given.end(), [&](const GivenOption& other) {
    return CsEqualNc(other.name, option.name);
  });
  if (found == state.given.end()) {
    if (state.given.size() == mostOptions)
      return "Too many command line arguments. Max " + std::to_string(mostOptions) + " allowed.";
    found = state.given.insert(found, std::move(option));
  } else if (repeated == Repeated::IsIgnored) {
    return "";
  } else {
    option.name = found->name;
    *found = std::move(option);
  }
  if (state.messages == OptionMessages::All)
    writeRecord(UTUNIT().output,
                "     /" + found->name + " = " + found->text.value_or("(Not specified)"));
  return "";
}

std::string noValue(const KnownOption& option) {
  return "/" + std::string(option.name) + " must have a value.";
}

std::string noNumber(const KnownOption& option, const std::optional<std::string>& value,
                     std::string_view kind) {
  std::string message = "/" + std::string(option.name);
  if (value) message += "(=" + *value + ")";
  return message + " must have " + std::string(kind) + " value.";
}

std::string giveKeyword(const KnownOption& option, const std::optional<std::string>& value,
                        Repeated repeated) {
  if (!value) return noValue(option);
  int position = CsArrAbbrev(option.keywords, *value);
  // A value that could be several keywords is dropped without a word: readers use their default.
  if (position == ambiguousMatch) return "";
  bool isKeyword = position >= 0;
  std::string text(isKeyword ? option.keywords[position] : *value);
  std::string error = file({.name = std::string(option.name), .text = text}, repeated);
  if (option.name == "ARGINFO" && error.empty())
    state.messages = isKeyword ? static_cast<OptionMessages>(position) : OptionMessages::None;
  return error;
}

// Whether the option has another value already, which must not be lost without a word.
bool wouldLoseWork(const KnownOption& option, const std::string& value) {
  return option.asksForWork && std::ranges::any_of(state.given, [&](const GivenOption& given) {
           return given.name == option.name && given.text && *given.text != value;
         });
}

std::string giveKnown(const KnownOption& option, const std::optional<std::string>& value,
                      Repeated repeated) {
  GivenOption given{.name = std::string(option.name), .text = value};
  switch (option.kind) {
    case OptionKind::Switch:
      given.text = "ON";
      break;
    case OptionKind::Keyword:
      return giveKeyword(option, value, repeated);
    case OptionKind::Text:
      if (!value) return noValue(option);
      if (repeated == Repeated::Replaces && wouldLoseWork(option, *value))
        return "Only one /" + std::string(option.name) + " is played: " + *value + " is left out.";
      break;
    case OptionKind::Integer:
      if (!value || !CsToInt(*value, given.integer.emplace()))
        return noNumber(option, value, "an integer");
      break;
    case OptionKind::Real:
      if (!value || !CsToDbl(*value, given.real.emplace()))
        return noNumber(option, value, "a numerical");
      break;
  }
  return file(std::move(given), repeated);
}

std::string giveNegated(const KnownOption& option, Repeated repeated) {
  GivenOption given{.name = std::string(option.name)};
  switch (option.kind) {
    case OptionKind::Switch:
      given.text = "OFF";
      break;
    case OptionKind::Keyword:
      return giveKeyword(option, std::string(option.keywords.front()), repeated);
    case OptionKind::Text:
      break;
    case OptionKind::Integer:
      given.integer = 0;
      break;
    case OptionKind::Real:
      given.real = 0;
      break;
  }
  return file(std::move(given), repeated);
}

// All names that can be typed: those of the table, then "NO" and the name where that is accepted.
struct TypedNames {
  std::vector<std::string> names;
  std::vector<const KnownOption*> options;

  TypedNames() {
    for (const KnownOption& option : knownOptions()) add("", option);
    for (const KnownOption& option : knownOptions())
      if (option.canBeNegated) add("NO", option);
  }
  void add(std::string_view prefix, const KnownOption& option) {
    names.push_back(std::string(prefix) + std::string(option.name));
    options.push_back(&option);
  }
};

// ---- Asking for options

bool findGiven(std::string_view name, const GivenOption*& found) {
  std::vector<std::string_view> names;
  for (const GivenOption& option : state.given) names.push_back(option.name);
  int position = CsArrAbbrev(names, name);
  if (position >= 0) found = &state.given[position];
  return position >= 0;
}

}  // namespace

std::string giveOption(std::string_view name, const std::optional<std::string>& value,
                       Repeated repeated) {
  static const TypedNames typed;
  int position = CsArrAbbrev(typed.names, name);
  if (position == ambiguousMatch)
    return "Ambiguous match: /" + std::string(name) + " has been ignored.";
  if (position < 0) return file({.name = std::string(name), .text = value}, repeated);
  const KnownOption& option = *typed.options[position];
  const bool isNegated = position >= std::ssize(knownOptions());
  return isNegated ? giveNegated(option, repeated) : giveKnown(option, value, repeated);
}

OptionMessages optionMessages() { return state.messages; }

void UtOptSetInt(std::string_view name, int value) {
  file({.name = std::string(name), .integer = value}, Repeated::Replaces);
}

bool UtOptGiven(std::string_view name) {
  const GivenOption* option;
  return findGiven(name, option);
}

std::vector<std::string> uselessOptions() {
  std::vector<std::string> useless;
  for (const GivenOption& given : state.given) {
    // Who asks for an option finds it by the beginning of its name.
    const auto isRead = [&](std::string_view name) {
      return CsAbbrev(given.name, name) != Match::None;
    };
    const bool isOwn = !given.text && given.integer;  // UtOptSetInt
    if (isOwn || std::ranges::any_of(knownOptions(), isRead, &KnownOption::name) ||
        std::ranges::any_of(furtherOptions(), isRead))
      continue;
    // Words that stand alone are filed as ARG1 to ARG3.
    const bool isWord = given.name.size() == 4 && given.name.starts_with("ARG");
    useless.push_back(isWord ? given.text.value_or("") : "/" + given.name);
  }
  return useless;
}

bool UTOPTT(std::string_view name, std::string& value) {
  const GivenOption* option;
  if (!findGiven(name, option) || !option->text) return false;
  value = *option->text;
  return true;
}

bool UTOPTI(std::string_view name, int& value) {
  const GivenOption* option;
  if (!findGiven(name, option)) return false;
  if (option->integer) {
    value = *option->integer;
    return true;
  }
  return option->text && CsToInt(*option->text, value);
}

bool UTOPTR(std::string_view name, double& value) {
  const GivenOption* option;
  if (!findGiven(name, option)) return false;
  if (option->integer || option->real) {
    value = option->integer ? *option->integer : *option->real;
    return true;
  }
  return option->text && CsToDbl(*option->text, value);
}

}  // namespace korvelt
