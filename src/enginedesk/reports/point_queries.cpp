#include "enginedesk/reports/point_queries.h"

#include <algorithm>
#include <memory>

#include "base/refusal.h"
#include "base/text.h"
#include "engine/driver/run.h"
#include "engine/form/stored_point.h"
#include "engine/objects/values.h"
#include "engine/results/queries.h"

namespace korvelt {
namespace {

// From 1; 0: it isn't there.
int positionOf(std::string_view name, const std::vector<std::string>& names) {
  const auto found =
      std::ranges::find_if(names, [&](const std::string& each) { return CsEqualNc(each, name); });
  return found == names.end() ? 0 : static_cast<int>(found - names.begin()) + 1;
}

// The point at which an event of the cut set is linearised.
StoredPart pointOf(int event, const StoredResult& result, int cutSet) {
  PartKey key{.type = PartType::CutSet, .first = cutSet};
  const int points = result.part(key).value(item::linearisations).value_or(0);
  while (++key.second <= points) {
    StoredPart point = result.part(key);
    if (std::ranges::count(point.values(item::eventNumbers), event) > 0) return point;
  }
  return {};
}

Status findCoordinates(std::span<const NamedCoordinate> coordinates,
                       std::vector<ConvertedCoordinate>& points) {
  for (const NamedCoordinate& each : coordinates) {
    InputValue value;
    if (!PIDCVP(NameFor::Coordinate, each.name, value) || value.isNumber())
      return refuseNow("Variable", each.name, "is not recognised.");
    points.push_back({.record = PDFIRE(ModelObject::Variable, value.variable),
                      .coordinate = std::max(value.coordinate, 1),
                      .x = each.x,
                      .u = each.u});
  }
  return Status::Ok;
}

void tellFault(std::string_view event, std::span<const NamedCoordinate> coordinates,
               std::span<const ConvertedCoordinate> points) {
  for (std::size_t i = 0; i < points.size(); ++i) {
    const ConvertedCoordinate& point = points[i];
    if (point.fault == ConvertedCoordinate::Fault::None) continue;
    if (point.fault == ConvertedCoordinate::Fault::NoVariable) {
      line("Variable", coordinates[i].name, "is not a part of event", std::string(event) + '.');
    } else {
      line("Coordinate", point.coordinate);
      line("for variable", coordinates[i].name, "is out of range. Must be in the range", "1 to",
           std::to_string(point.dimension) + '.');
    }
    MSGUSE(Level::Warning);
    return;
  }
}

Status transform(TargetSpace target, std::string_view event,
                 std::span<NamedCoordinate> coordinates) {
  const int record = PDFIRE(ModelObject::Event, event);
  if (record == noRecord) return refuseNow("Event", event, "is not recognised.");
  std::unique_ptr<Analysis> analysis;
  if (const Status status = DRPREP({record, DROPTS(RunType::Probability)}, analysis);
      status != Status::Ok)
    return status;
  std::vector<ConvertedCoordinate> points;
  if (const Status status = findCoordinates(coordinates, points); status != Status::Ok)
    return status;
  const Status status = DRXFTU(*analysis, target, points);
  if (status == Status::Failed) tellFault(event, coordinates, points);
  if (status != Status::Ok) return status;
  for (std::size_t i = 0; i < points.size(); ++i) {
    coordinates[i].x = points[i].x;
    coordinates[i].u = points[i].u;
  }
  return status;
}

}  // namespace

Status PIGELP(PointSpace space, const StoredResult& result, int cutSet, std::string_view event,
              std::string_view variable, std::vector<double>& values) {
  const StoredPart common = result.common();
  const int number = positionOf(event, common.values(item::singleEventName));
  const StoredPart point = number > 0 ? pointOf(number, result, cutSet) : StoredPart{};
  if (!point.exists()) return refuse(event, "is not in the requested intesection");

  std::size_t first = 0;  // physical values stand one variable after the other
  for (const int each : point.values(item::variableNumbers)) {
    const auto dimension =
        static_cast<std::size_t>(common.value(item::variableDimension, each).value_or(1));
    if (!CsEqualNc(common.value(item::variableName, each).value_or(""), variable)) {
      first += dimension;
      continue;
    }
    if (space != PointSpace::X) {
      first = static_cast<std::size_t>(common.value(item::firstV, each).value_or(0));
      if (first-- == 0) {
        values.clear();
        return Status::Ok;
      }
    }
    std::vector<double> all;
    if (space == PointSpace::U) all = point.values(item::pointU);
    if (all.empty()) all = point.values(space == PointSpace::X ? item::pointX : item::pointV);
    if (first + dimension > all.size()) break;
    const auto begin = all.begin() + static_cast<std::ptrdiff_t>(first);
    values.assign(begin, begin + static_cast<std::ptrdiff_t>(dimension));
    return Status::Ok;
  }
  return refuse(variable, "is not in the requested design point");
}

Status PIXTOU(TargetSpace target, std::string_view event, std::span<NamedCoordinate> coordinates) {
  const Status status = transform(target, event, coordinates);
  if (status == Status::Interrupted) {
    say(Level::Usual, "Terminated");
  } else if (status != Status::Ok) {
    say(Level::Information, "");
    say(Level::Usual, target == TargetSpace::U ? "U" : "X", "space calculation aborted.");
  }
  return status;
}

std::vector<SensitivityName> PISNNM(const StoredResult& result) {
  const StoredPart common = result.common();
  const std::vector<std::string> variables = common.values(item::sensitivityVariable);
  const std::vector<std::string> parameters = common.values(item::sensitivityParameter);
  std::vector<SensitivityName> names;
  for (std::size_t i = 0; i < variables.size(); ++i) {
    const std::string parameter = i < parameters.size() ? parameters[i] : "";
    SensitivityName name{variables[i], 0};
    if (!parameter.empty())
      name = {variables[i] + '-' + parameter, static_cast<int>(variables[i].size()) + 2};
    if (std::ranges::count(names, name.text, &SensitivityName::text) == 0) names.push_back(name);
  }
  return names;
}

}  // namespace korvelt
