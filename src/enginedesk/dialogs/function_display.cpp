// Display Function: over one of its arguments, or over two.
#include <algorithm>

#include "base/messages.h"
#include "engine/functions/function_queries.h"
#include "enginedesk/dialogs/displays.h"
#include "enginedesk/reports/result_displays.h"

namespace korvelt {
namespace {

struct ChosenFunction {
  std::string name;
  FunctionFacts facts;
  // Functions that take any number of arguments have a list without names.
  std::string_view values() const { return facts.arguments == 0 ? "ValVec" : "ArgVec"; }
};

bool readFunction(ChosenFunction& function) {
  return XSGTXT("Name", function.name) && !CsIsBlank(function.name) &&
         PIGEFN(function.name, function.facts) == Status::Ok;
}

// The values that a function was shown from are offered again.
std::string keyOf(const std::string& function) { return "DEF " + padded(function, 12) + "DisFrom"; }

std::vector<std::string> argumentNames(const ChosenFunction& function) {
  const int count = function.facts.arguments == 0 ? XSGNVL("ValVec") : function.facts.arguments;
  std::vector<std::string> names;
  return PIFLAR(function.name, count, names) == Status::Ok ? names : std::vector<std::string>();
}

std::vector<std::string> coordinateNames(const ChosenFunction& function) {
  std::vector<std::string> names;
  const bool hasNames = PIFLCN(function.name, function.facts.coordinates, names) == Status::Ok;
  return hasNames ? names : std::vector<std::string>();
}

// ---- The dialog

void tellOfNoDimension() {
  line("Cannot display functions with user defined dimension. Please select another function");
}

void prepare(const ChosenFunction& function) {
  const auto [record, library, coordinates, arguments, options] = function.facts;
  validate("Coord", coordinates > 1);
  validate("ValVec", arguments == 0);
  validate("ArgVec", arguments != 0);
  std::vector<double> from = get(ListSetting<double>{keyOf(function.name)});
  if (arguments != 0 && static_cast<int>(from.size()) != arguments) from.clear();
  showNumbers(function.values(), from);
  validate("TwoArg", arguments != 1);
  if (coordinates > 0) return;
  tellOfNoDimension();
  MSGUSE(Level::InformationInBox);
}

Status offer(DialogCall& call, const ChosenFunction& function) {
  if (call.has("+Coo+")) return fillIn("Coord", coordinateNames(function));
  const std::string_view ident = call.has("+ArX+")       ? "2XArgNam"
                                 : call.has("+ArY+")     ? "2YArgNam"
                                 : call.has("+One+Arg+") ? "1XArgNam"
                                                         : "ArgVec";
  return fillIn(ident, argumentNames(function));
}

// ---- The display

bool findName(const std::vector<std::string>& names, const std::string& name, std::string_view what,
              const std::string& function, int& position) {
  const auto found = std::ranges::find(names, name);
  position = static_cast<int>(found - names.begin()) + 1;
  if (found != names.end()) return true;
  (void)refuseInput("Cannot recognize", what, name, "in function", function);
  return false;
}

// Reads which argument changes, and up to which value.
bool readSide(DialogCall& call, const ChosenFunction& function, std::string_view label,
              std::string_view nameItem, std::string_view valueItem, ShownFunction& shown) {
  std::string name;
  ShownFunction::Side side;
  if (!call.get(nameItem, label, name) ||
      !findName(argumentNames(function), name, "argument", function.name, side.argument) ||
      !call.get(valueItem, "To Value", side.to))
    return false;
  const double from = shown.from[static_cast<std::size_t>(side.argument) - 1];
  if (side.to > from) {
    shown.sides.push_back(side);
    return true;
  }
  (void)refuseInput(std::string(label) + ":", name + ": To value:", side.to,
                    "must be greater than from value:", from);
  return false;
}

bool readLevels(DialogCall& call, ShownFunction& shown) {
  std::string type;
  if (!call.get("2DType", "Curve type", type)) return false;
  if (!type.starts_with("C")) return true;
  ContourLevels levels;
  if (!call.get("2Cmin", "Min", levels.lowest) || !call.get("2Cmax", "Max", levels.highest) ||
      !call.get("2Cstep", "Step", levels.step))
    return false;
  shown.levels = levels;
  if ((levels.highest - levels.lowest) * levels.step > 0) return true;
  (void)refuseInput("The contour level specification is not consistent.");
  return false;
}

bool readSides(DialogCall& call, const ChosenFunction& function, ShownFunction& shown) {
  std::string type;
  if (!call.get("Type", "Type", type)) return false;
  if (type.starts_with("One"))
    return readSide(call, function, "Argument", "1XArgNam", "1XArgVal", shown);
  if (!readSide(call, function, "Abscissa", "2XArgNam", "2XArgVal", shown) ||
      !readSide(call, function, "Ordinate", "2YArgNam", "2YArgVal", shown))
    return false;
  const int abscissa = shown.sides[0].argument;
  if (abscissa != shown.sides[1].argument) return readLevels(call, shown);
  const std::string name = argumentNames(function)[static_cast<std::size_t>(abscissa) - 1];
  (void)refuseInput("Abscissa:", name + ",  Ordinate:", name + ": They must be different.");
  return false;
}

Status show(DialogCall& call, const ChosenFunction& function) {
  if (function.facts.coordinates == 0) {
    tellOfNoDimension();
    return refuseInput();
  }
  ShownFunction shown{.name = function.name, .from = {}, .sides = {}};
  std::string coordinate;
  if (function.facts.coordinates > 1 && (!call.get("Coord", "Coordinate", coordinate) ||
                                         !findName(coordinateNames(function), coordinate,
                                                   "coordinate", function.name, shown.coordinate)))
    return Status::Failed;
  if (!XSGDVC(function.values(), shown.from)) return refuseInput("No values are specified");
  // They may be those of the last display, and the function another one by now.
  const int arguments = function.facts.arguments;
  if (arguments != 0 && std::ssize(shown.from) != arguments)
    return refuseInput(function.name, "takes", arguments, "arguments, not", shown.from.size());
  if (!readSides(call, function, shown)) return Status::Failed;
  if ((shown.sides.size() == 1 ? RPPLFC : RPPLFS)(shown) != Status::Ok) return Status::Failed;
  (void)set(ListSetting<double>{keyOf(function.name)},
            shown.from);  // without room nothing is offered
  return Status::Ok;
}

}  // namespace

Status displayFunction(DialogCall& call) {
  ChosenFunction function;
  if (!readFunction(function)) {
    if (!call.has("+Acc")) return Status::Ok;
    return refuseInput("No function has been selected");
  }
  if (call.has("+Acc")) return show(call, function);
  if (call.has("+Fil")) return offer(call, function);
  if (call.has("+One+") || call.has("+Two+") || call.has("+Btn+"))
    validate("TwoArg", argumentNames(function).size() > 1);
  else
    prepare(function);
  return Status::Ok;
}

}  // namespace korvelt
