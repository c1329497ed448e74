#pragma once

#include <span>

#include "engine/evaluation/evaluator.h"
#include "engine/results/result_parts.h"

namespace korvelt {

// A point of linearisation: the values of these variables, by their numbers, and its place in V. A
// correlated group stands for its members.
void STLNPT(const AnalysisModel& model, std::span<const int> variables, const ModelPoint& point,
            ResultPart& part);

}  // namespace korvelt
