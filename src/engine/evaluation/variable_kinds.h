// The kinds of variables that an evaluator knows.
#pragma once

#include "engine/evaluation/evaluated_variable.h"
#include "engine/evaluation/inner_analysis.h"

namespace korvelt {

// Makes what the evaluator keeps of a variable of its subproblem. Those on which it depends, and
// the members of a group, must be there already.
std::unique_ptr<EvaluatedVariable> makeVariable(EvaluationSpace& space, int index);

// One for each kind, in files of their own.
std::unique_ptr<EvaluatedVariable> makeSum(EvaluationSpace& space, int index);  // and numbers
std::unique_ptr<EvaluatedVariable> makeDistributed(EvaluationSpace& space, int index);
std::unique_ptr<EvaluatedVariable> makeGroup(EvaluationSpace& space, int index);
std::unique_ptr<EvaluatedVariable> makeComputed(EvaluationSpace& space, int index);
std::unique_ptr<EvaluatedVariable> makeGenerated(EvaluationSpace& space, int index);
std::unique_ptr<EvaluatedVariable> makeEventProbability(EvaluationSpace& space, int index);
std::unique_ptr<EvaluatedVariable> makeTimeDerivative(EvaluationSpace& space, int index);

// Of a generated variable or the probability of an event: where its analysis stands.
std::unique_ptr<InnerAnalysis>& innerAnalysisOf(EvaluatedVariable& variable);

// Of a correlated group: the number that an input of a member has in it.
int numberInGroup(const EvaluatedVariable& group, int position, int input);

}  // namespace korvelt
