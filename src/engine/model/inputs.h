// Finding variables and inputs in an analysis model, and how they are called.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/model/analysis_model.h"

namespace korvelt {

// The first variable with this record, or -1. A generated distribution may hold another one: what
// is changed from outside must be changed in all.
int findVariable(const AnalysisModel& model, int record);

// The generated distribution that a subproblem describes.
int generatedWith(const AnalysisModel& model, int subproblem);

// Its number among all generated distributions, from 1, by which results keep it.
int generatedNumber(const AnalysisModel& model, int subproblem);

// The numbers, from 1, by which results keep these variables: members in place of their group.
std::vector<int> numbersInResults(const AnalysisModel& model, std::span<const int> variables);

// A generated distribution and the probability of an event take numbers for the variables inside
// them. This is where such a number was defined; for all other inputs the place itself.
InputPlace definedAt(const AnalysisModel& model, InputPlace place);

// In a continuous process: the coordinate that is the derivative in time of this one, the left side
// of an event.
ModelCoordinate derivativeOf(const AnalysisModel& model, ModelCoordinate of);

// What kind of variable it is, as reports show it: the name of its distribution or function. With a
// coordinate (from 1), the name of this coordinate of its function.
std::string GTVKTX(const AnalysisModel& model, int variable, int coordinate = 0);

}  // namespace korvelt
