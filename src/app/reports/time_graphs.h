// What the graphs of a fatigue point over its service life, or from an inspection on, have in
// common.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/analyses/failure_steps.h"
#include "app/analyses/result_basis.h"
#include "drawing/shown_graph.h"

namespace korvelt {

// A value at a time, if there is one.
void addTime(ShownCurve& curve, double time, std::optional<double> value);

// The probabilities of a failure analysis, or its reliability indices. Where there is none at any
// time the legend says why. Without points: there is no result.
ShownCurve failureCurve(std::string_view name, const std::vector<FailureStep>& steps,
                        bool isProbability);

// Nothing to be seen: it keeps the axes to the service life where results are few, and to what a
// probability can be where all are 1. The curves beside it have points.
ShownCurve wholeLife(const ServiceLife& life, const std::vector<ShownCurve>& beside);

// What the graph shows of which point or inspection. The last line warns.
std::vector<std::string> timeTitles(std::string_view title, const Weld& weld,
                                    std::string_view warning = {});

// The times of the service life and of inspections, as far as there is room beside the graph.
std::vector<std::string> historyTexts(std::string_view title, const ServiceLife& life,
                                      const std::vector<InspectionDate>& all);

}  // namespace korvelt
