// What the graphs of a fatigue point over its service life, or from an inspection on, have in
// common.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/analyses/failure_steps.h"
#include "app/parameters/service_life.h"
#include "drawing/graph.h"

namespace korvelt {

struct TimeCurve {
  std::string name = {};
  CurveLine line = CurveLine::Solid;
  std::vector<double> times = {}, values = {};

  void add(double time, std::optional<double> value) {
    if (!value) return;
    times.push_back(time);
    values.push_back(*value);
  }
};

// The probabilities of a failure analysis, or its reliability indices.
TimeCurve failureCurve(std::string_view name, const std::vector<FailureStep>& steps,
                       bool isProbability);

// While a graph is drawn (graph_display.h): what it shows of which point or inspection, and its
// curves.
void setTimeTitles(std::string_view title, int owner, std::string_view ordinate);
[[nodiscard]] int addTimeCurves(const std::vector<TimeCurve>& curves);

// The times of the service life and of inspections, as far as there is room beside the graph.
std::vector<std::string> historyTexts(std::string_view title, const ServiceLife& life,
                                      const std::vector<int>& all);

}  // namespace korvelt
