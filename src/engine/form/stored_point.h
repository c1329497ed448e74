#pragma once

#include <span>

#include "engine/evaluation/evaluator.h"
#include "engine/results/result_parts.h"

namespace korvelt {

namespace item {
// The independent coordinates of a point, stored where they differ from those in V: correlated
// variables have their own fractiles there.
inline constexpr ResultItem<double> pointU{"U-space point"};
}  // namespace item

// A point of linearisation: the values of these variables, by their numbers, and its place in V. A
// correlated group stands for its members.
void STLNPT(const AnalysisModel& model, std::span<const int> variables, const ModelPoint& point,
            ResultPart& part);

}  // namespace korvelt
