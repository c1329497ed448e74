// Prints of the simulated values of a result.
#include <algorithm>

#include "base/messages.h"
#include "engine/results/queries.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "enginedesk/dialogs/result_prints.h"

namespace korvelt {
namespace {

using Given = DistributionPoints::Given;

// Each way to choose points has a list of its own for the coordinates.
struct CoordinateList {
  Given given;
  std::string_view ident;
};
constexpr CoordinateList lists[] = {{Given::UsualProbabilities, "VarL"},
                                    {Given::Steps, "VarH"},
                                    {Given::Samples, "VarA"},
                                    {Given::Values, "VarP"},
                                    {Given::Probabilities, "VarF"}};

// The object, which stands for all its coordinates, and these.
std::vector<std::string> offeredNames(int step) {
  const auto names = RPOBNM(currentResult(), RPNCOO(currentResult(step)));
  if (!names) return {};
  std::vector<std::string> offered{names->object};
  offered.insert(offered.end(), names->coordinates.begin(), names->coordinates.end());
  return offered;
}

bool readCoordinates(Given given, int step, std::vector<int>& coordinates) {
  coordinates = {1};
  const int count = RPNCOO(currentResult(step));
  if (count < 2) return true;
  const auto list = std::ranges::find(lists, given, &CoordinateList::given);
  std::vector<std::string> chosen(1);
  if (given == Given::Values) {
    if (!XSGTXT(list->ident, chosen.front())) chosen.clear();
  } else if (!XSGTVC(list->ident, chosen)) {
    chosen.clear();
  }
  const std::vector<std::string> offered = offeredNames(step);
  coordinates.clear();
  for (int i = 1; i <= count && i < std::ssize(offered); ++i) {
    const bool isChosen = std::ranges::count(chosen, offered[i]) > 0 ||
                          (given != Given::Values && std::ranges::count(chosen, offered[0]) > 0);
    if (isChosen) coordinates.push_back(i);
  }
  if (!coordinates.empty()) return true;
  (void)refuseInput("Select coordinate");
  return false;
}

}  // namespace

Status offerSample(DialogCall& call, int step) {
  if (call.has("+Fil")) {
    std::vector<std::string> names = offeredNames(step);
    for (const auto& [given, ident] : lists) {
      if (!call.has("+" + std::string(ident) + "+")) continue;
      if (given == Given::Values && !names.empty()) names.erase(names.begin());  // only one
      return fillIn(ident, names);
    }
    return call.unknownAction();
  }
  for (const auto& [given, ident] : lists) validate(ident, RPNCOO(currentResult(step)) > 1);
  return showPointCount();
}

Status printSample(DialogCall& call, const std::vector<int>& steps) {
  DistributionPoints points;
  std::vector<int> coordinates;
  if (!readPoints(call, points) || !readCoordinates(points.given, steps.front(), coordinates))
    return Status::Failed;
  for (const int step : steps)
    if (RPSAMP(points, coordinates, currentResult(step)) != Status::Ok) return Status::Failed;
  return Status::Ok;
}

}  // namespace korvelt
