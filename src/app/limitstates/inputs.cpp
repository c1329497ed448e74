#include "app/limitstates/inputs.h"

#include <cassert>
#include <utility>

#include "base/messages.h"
#include "base/refusal.h"

namespace korvelt {
namespace {

bool isAllowed(double value, ArgumentCheck::Must must) {
  switch (must) {
    case ArgumentCheck::Must::BePositive:
      return value > 0;
    case ArgumentCheck::Must::BeProbability:
      return value > 0 && value < 1;
    case ArgumentCheck::Must::BeShare:
      return value > 0 && value <= 1;
    default:
      return true;
  }
}

}  // namespace

const FunctionOption& Inputs::option(FunctionOptionRule rule) {
  lists_.options.push_back(std::move(rule));
  const std::size_t place = lists_.options.size() - 1;
  return given_.empty() ? lists_.options[place].standard : given_.at(place);
}

int Inputs::integerOption(std::string_view name, int standard) {
  return option({std::string(name),
                 {},
                 {.kind = FunctionOption::Kind::Integer, .integer = standard, .text = {}}})
      .integer;
}

double Inputs::realOption(std::string_view name, double standard) {
  return option({std::string(name),
                 {},
                 {.kind = FunctionOption::Kind::Real, .real = standard, .text = {}}})
      .real;
}

std::string Inputs::textOption(std::string_view name, std::string_view standard) {
  return option({std::string(name),
                 {},
                 {.kind = FunctionOption::Kind::Text, .text = std::string(standard)}})
      .text;
}

int Inputs::menuOption(std::string_view name, std::vector<std::string> entries, int standard) {
  return option({std::string(name),
                 std::move(entries),
                 {.kind = FunctionOption::Kind::Menu, .integer = standard, .text = {}}})
      .integer;
}

void Inputs::argument(double& place, InputArgument argument) {
  assert(!lists_.groups.empty());
  argument.group = static_cast<int>(lists_.groups.size()) - 1;
  argument.place = &place;
  lists_.arguments.push_back(std::move(argument));
}

Status Inputs::read(Numbers values) const {
  if (values.size() != lists_.arguments.size()) {
    line("The function takes", lists_.arguments.size(), "arguments. It has", values.size());
    return Status::Failed;
  }
  for (std::size_t i = 0; i < values.size(); ++i) {
    const InputArgument& argument = lists_.arguments[i];
    if (!isAllowed(values[i], argument.check.must)) return refuse(argument, values[i]);
    *argument.place = values[i];
  }
  return Status::Ok;
}

Status Inputs::refuse(const InputArgument& argument, double value) const {
  line(argument.check.otherwise, value, argument.check.rest);
  line("Error in", lists_.groups[argument.group].data);
  return Status::Failed;
}

}  // namespace korvelt
