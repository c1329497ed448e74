// The current result by parts: importance factors as pies, and values over a parameter study.
#include <algorithm>
#include <functional>
#include <numeric>

#include "base/refusal.h"
#include "engine/basis/analysis_settings.h"
#include "engine/results/queries.h"
#include "enginedesk/reports/graph_texts.h"
#include "enginedesk/reports/result_displays.h"

namespace korvelt {
namespace {

// ---- Importance factors

// The factors that have segments of their own: the largest ones, in the order of the variables.
// Where none is as large as it should be, as with many welds, "Other" alone would say nothing.
std::vector<std::size_t> shownFactors(const std::vector<double>& factors) {
  constexpr std::size_t mostSegments = 29;
  const double smallest = get(presentationSettings.smallestSegment);
  std::vector<std::size_t> shown(factors.size());
  std::iota(shown.begin(), shown.end(), 0);
  const auto factorOf = [&](std::size_t i) { return factors[i]; };
  std::ranges::stable_sort(shown, std::greater(), factorOf);
  shown.resize(std::min(shown.size(), mostSegments));
  if (!shown.empty() && factors[shown.front()] >= smallest)
    std::erase_if(shown, [&](std::size_t i) { return factors[i] < smallest; });
  std::ranges::sort(shown);
  return shown;
}

// What is too small for a segment of its own stands together.
ShownPie importancePie(std::string name, const std::vector<std::string>& variables,
                       std::vector<double> factors) {
  constexpr std::size_t labelWidth = 12;
  factors.resize(std::min(factors.size(), variables.size()));
  ShownPie pie{std::move(name), {}, {}};
  double others = 100;
  for (const std::size_t i : shownFactors(factors)) {
    pie.shares.push_back(factors[i]);
    pie.labels.push_back(variables[i].substr(0, labelWidth));
    others -= factors[i];
  }
  if (pie.shares.size() < factors.size() && others > 0) {
    pie.shares.push_back(others);
    pie.labels.emplace_back("Other");
  }
  return pie;
}

// ---- Parameter studies

// `coordinate`: which one of the object is shown, where it has several.
std::vector<std::string> studyTitles(const StoredResult& result, StudiedItem kind,
                                     const std::string& coordinate) {
  const StoredPart common = result.common();
  std::vector<std::string> titles{
      coordinate.empty() ? common.value(item::objectName).value_or("") : coordinate,
      common.value(item::objectDescription).value_or("")};
  for (const std::string& parameter : RPPSNM(result))
    titles.push_back("Parameter study using: " + parameter);
  titles.emplace_back(kind == StudiedItem::Importance ? "Importance factors" : "Main results");
  return titles;
}

std::string_view legendTitle(StudiedItem kind) {
  return kind == StudiedItem::Importance ? "Variable" : "Main result";
}

// Positions of the values in ascending order.
std::vector<std::size_t> inOrder(const std::vector<double>& values) {
  std::vector<std::size_t> order(values.size());
  for (std::size_t i = 0; i < order.size(); ++i) order[i] = i;
  std::ranges::stable_sort(order, {}, [&](std::size_t i) { return values[i]; });
  return order;
}

}  // namespace

Status RPIMPL(const StoredResult& result, const std::vector<int>& steps) {
  const StoredPart common = result.common();
  const std::vector<std::string> variables = common.values(item::importanceLabels);
  ShownGraph graph{.titles = {"Importance Factors", common.value(item::objectName).value_or(""),
                              common.value(item::objectDescription).value_or("")}};
  for (const int step : steps.empty() ? std::vector{0} : steps) {
    std::string name = stepText(result.at(step), "=", " and ");
    const ShownPie pie = importancePie(name, variables, importanceFactors(result.at(step)));
    if (!pie.shares.empty()) {
      graph.pies.push_back(pie);
      continue;
    }
    say(Level::WarningInBox, "No data available. Cannot display importance factors",
        name.empty() ? "" : "for", name);
  }
  return graph.pies.empty() ? Status::Failed : showGraph(std::move(graph));
}

Status RPPSLP(const StoredResult& result, StudiedItem kind, const std::string& coordinate,
              const StudyColumns& columns) {
  const std::vector<double> parameters = result.common().values(item::studyValues);
  const std::vector<std::string> names = RPPSNM(result);
  if (parameters.empty() || parameters.size() != columns.rows.size() || names.empty())
    return refuseAt(Level::WarningInBox,
                    "The result has another number of steps than its parameter study");
  ShownGraph graph{.titles = studyTitles(result, kind, coordinate),
                   .xTitle = names.front(),
                   .yTitle = kind == StudiedItem::Importance ? "Importance" : "",
                   .legendTitle = std::string(legendTitle(kind))};
  for (std::size_t column = 0; column < columns.names.size(); ++column) {
    ShownCurve curve{.name = columns.names[column], .x = {}, .y = {}};
    for (const std::size_t step : inOrder(parameters)) {
      const std::optional<double>& value = columns.rows[step][column];
      if (!value) continue;
      curve.x.push_back(parameters[step]);
      curve.y.push_back(*value);
    }
    if (curve.x.size() > 1) {
      graph.curves.push_back(std::move(curve));
      continue;
    }
    line("Cannot display", RPPSLB(result, kind, curve.name));
    line(curve.x.empty() ? "because no results exist" : "because only one result exists");
    MSGUSE(Level::NoteInBox);
  }
  return graph.curves.empty() ? Status::Failed : showGraph(std::move(graph));
}

Status RPPSSF(const StoredResult& result, StudiedItem kind, const std::string& coordinate,
              const StudyColumns& columns) {
  const StoredPart common = result.common();
  const std::vector<double> first = common.values(item::studyValues),
                            second = common.values(item::secondStudyValues);
  const std::vector<std::string> names = RPPSNM(result);
  if (first.size() < 2 || second.size() < 2 || names.size() < 2 ||
      columns.rows.size() != first.size() * second.size())
    return refuseAt(Level::WarningInBox, "A surface needs at least two values of each parameter");
  ShownCurve surface{.type = CurveType::Surface, .x = {}, .y = {}};
  int missing = 0;
  for (const std::size_t i : inOrder(first)) surface.x.push_back(first[i]);
  for (const std::size_t k : inOrder(second)) {
    surface.y.push_back(second[k]);
    for (const std::size_t i : inOrder(first)) {
      const std::optional<double>& value = columns.rows[k * first.size() + i].front();
      missing += !value;
      surface.z.push_back(value.value_or(0));
    }
  }
  if (columns.names.size() > 1)
    say(Level::Note, "A surface shows one value. Here it is", columns.names.front());
  if (missing > 0) say(Level::Note, missing, "steps have no result. They are shown as 0.");
  return showGraph({.titles = studyTitles(result, kind, coordinate),
                    .xTitle = names[0],
                    .yTitle = names[1],
                    .zTitle = columns.names.front(),
                    .legendTitle = std::string(legendTitle(kind)),
                    .curves = {std::move(surface)}});
}

}  // namespace korvelt
