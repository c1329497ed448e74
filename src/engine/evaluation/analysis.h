// One analysis, from its set-up to its stored result. There is no current one: whoever needs it
// gets it as an argument, or only the part of it that is needed.
#pragma once

#include <vector>

#include "engine/basis/options.h"
#include "engine/basis/random_stream.h"
#include "engine/basis/run_history.h"
#include "engine/evaluation/evaluator.h"
#include "engine/model/analysis_model.h"
#include "engine/results/result_parts.h"

namespace korvelt {

struct Analysis {
  // For tests and for DRPREP, which adds the inner analyses. The evaluators are not initialised
  // yet.
  Analysis(AnalysisModel theModel, const AnalysisOptions& theOptions);
  Analysis(const Analysis&) = delete;  // evaluators refer to the model
  Analysis& operator=(const Analysis&) = delete;

  const AnalysisModel model;
  AnalysisOptions options;            // methods only read them
  std::vector<Evaluator> evaluators;  // one for each subproblem
  RandomStream random;
  RunHistory history;
  ResultWriter result;  // idle when nothing is stored

  Evaluator& system() { return evaluators[static_cast<std::size_t>(model.system)]; }
  Evaluator& top() { return evaluators[static_cast<std::size_t>(model.top())]; }
};

// Gives the parameters of the study the values of this step (from 1), everywhere. The first
// parameter goes through its values for each value of the second one. Failed: they cannot have
// these values; the step is left out.
Status DRCHPS(Analysis& analysis, int step);

// ---- Single points

// The events at a sample: below 0 they occur.
struct SampledEvents {
  double analysed = 0;
  double intersection = 0, condition = 0;  // of a conditioned event: its two parts
  int nearest = -1;                        // the single event whose limit state is nearest
};
enum class SampledEvent { Analysed, Condition };  // whose probability is wanted

// `withNearest` looks for the nearest single event as well, among those of the wanted event.
Status SYFCTU(Evaluator& system, Numbers v, SampledEvent wanted, bool withNearest,
              SampledEvents& events);

// A coordinate of a variable as a value x and as its standard normal fractile u.
struct ConvertedCoordinate {
  int record = 0;      // of the variable
  int coordinate = 1;  // from 1
  double x = 0, u = 0;
  enum class Fault { None, NoVariable, NoCoordinate } fault = Fault::None;
  int dimension = 0;  // of the variable
};

// Computes one from the other; variables that are not given stand at their medians. Failed: the
// model has no such point, or some of these coordinates, which have a fault then.
enum class TargetSpace { U, X };
Status DRXFTU(Analysis& analysis, TargetSpace target, std::span<ConvertedCoordinate> points);

}  // namespace korvelt
