// The options of an analysis: what the engineer's settings mean for the methods. Enumerators have
// the numbers that results store; where a setting is numbered otherwise, the table in
// option_table.cpp translates it.
//
//   AnalysisOptions options = DROPTS(RunType::Probability);  // from the settings
//   AnalysisOptions options = standardOptions();              // for tests: all defaults
//
// Methods only read them. What a method wants otherwise for a while it changes in its own copy.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/status.h"
#include "engine/basis/random_stream.h"

namespace korvelt {

enum class RunType {
  Probability,              // "PROB"
  ProcessProbability,       // "CPPROB": of a continuous process
  CrossingRate,             // "CPCRORAT"
  Distribution,             // "DIST"
  ProcessDistribution,      // "DPDIST": from a discrete process
  Deterministic,            // "DETERM"
  DeterministicUfpc,        // "DET UFPC"
  DeterministicFcg,         // "DET FCG"
  DeterministicCombination  // "DET COMB"
};

enum class AnalysisType {
  Probability = 1,
  CrossingRate = 2,
  Distribution = 3,
  ProcessDistribution = 4,
  DeterministicRun = 5,
  Deterministic = 6,
  ProcessProbability = 7
};

enum class AnalysisMethod {
  Form = 1,
  Sorm = 2,
  DirectionalSimulation = 3,
  AxisOrthogonalSimulation = 4,
  DesignPointSimulation = 5,
  MonteCarlo = 6,
  LatinHypercube = 7,
  MeanValueForm = 8,
  DeterministicUfpc = 9,
  DeterministicFcg = 10,
  DeterministicCombination = 11
};

// Which second-order surface stands for the limit state.
enum class SormMethod { None = 0, Asymptotic = 1, FullExpansion = 3, Parabolic = 4, Diagonal = 5 };

// Some limit states can be written in two ways that are 0 at the same points, such as ln x - ln y
// and x - y. Where the search fails with one of them, it may succeed with the other.
enum class LimitStateForm { Usual, Other };

enum class GradientMethod { Analytical = 1, OneWay = 2, TwoWay = 3 };

// How much of what goes on is written into the run history.
enum class PrintLevel { None = 0, Low = 3, Medium = 4, Excessive = 6 };

// ---- The search for a design point

enum class SearchMethod {
  Sqp = 1,
  Sqpal = 2,
  Rfcir = 3,
  ResponseSurface = 4,
  ByLevel = 5  // in a nested analysis each level has its own; elsewhere SQP
};

struct SearchOptions {
  SearchMethod method;
  double bound;  // no standard normal coordinate leaves -bound to bound
  GradientMethod gradient;
  PrintLevel printLevel;

  struct Sqp {
    int maxIterations, maxTrials;
    double accuracy;
  } sqp;

  struct Sqpal {
    int update;  // 2: forgets the second derivatives in every iteration, otherwise keeps them
    int maxIterations, maxTrials;
    double accuracy;
    int violationTest;  // 1 against the root of the accuracy, 2 against `violation`, else none
    double violation;
    int bestPoint;  // 1: a search that does not converge gives its best point
    int stepLimit;  // 1: none, else the first step of a line search is at most `maxStep` long
    double maxStep;
  } sqpal;

  struct Rfcir {
    int method;  // 1 RF, 2 circle
    int maxIterations;
    double accuracy;
    double reduction;  // factor of the test that reduces the circle
  } rfcir;

  struct Surface {     // not for generated distributions
    int terms;         // 1 linear, 2 also squares, 3 also mixed terms
    int contribution;  // which points count: 1 the last one, 2 all within `range`
    int maxIterations;
    double accuracy;
    double range;
    int increments;  // 1 one way, 2 both ways
    double firstIncrement, reduction, smallestIncrement;
    double zeroLimit;  // smaller coefficients count as zero
  } surface;

  // Steps of derivatives by differences.
  struct Differences {
    double normal;              // of a standard normal coordinate
    double hessian;             // the same, for second derivatives
    double absolute, relative;  // of a parameter
    double relativeLimit;       // parameters below it move by `absolute`
  } differences;
};

// Which of the four sets of search options a search has.
enum class SearchKind {
  Plain,     // events and components of an analysis without a global event
  Global,    // the global event of a nested analysis
  System,    // the components of the system in it
  Generated  // generated distributions
};

// ---- When a simulation ends

struct StopRule {
  int maxSamples;
  double maxSeconds;  // of processor time
  double variation;   // coefficient of variation of the estimate that is small enough; 0: none is
};

// ----

struct AnalysisOptions {
  AnalysisType type;
  AnalysisMethod method;
  SormMethod sorm;
  LimitStateForm limitStateForm;
  bool stored;  // the analysis stores its result and a run history

  SearchOptions plain, global, system, generated;
  SearchOptions& search(SearchKind kind);
  const SearchOptions& search(SearchKind kind) const;

  // Systems of events
  bool linearisesInactive;  // constraints that do not hold the design point are linearised as well
  bool unionBounds;         // unions always by bounds; otherwise exactly where that is possible
  bool crudeMultinormal;    // the multinormal probability is approximated, not searched for
  // Where searches for design points start. In a parameter study they can start where the step
  // before ended; the second word says what holds where there is no such step.
  enum class Start { Standard = 0, Assigned = 1, LastOrStandard = 2, LastOrAssigned = 3 } start;

  // Sensitivities
  enum class Inputs { None = 1, Selected = 2, All = 3 } sensitiveTo;
  bool importanceFactors;
  double importanceCut;
  enum class Sensitivities { Asymptotic = 2, Analytical = 3 } sensitivities;
  bool oneWaySensitivities;  // by one-way differences
  double relativeBound, absoluteBound;

  // Processes in time
  int timePoints;    // of the quadrature over time
  bool limitedTime;  // only `timeFrom` to `timeTo` counts
  double timeFrom, timeTo;
  int poissonFactor, poissonExponent;

  // Simulations
  int seedOption;  // 1 from the clock, 2 specified, 3 default
  RandomSeeds seeds;
  StopRule monteCarlo, directional, axisOrthogonal, designPoint;
  bool adjustedMonteCarlo, adjustedDesignPoint;

  struct Directional {
    enum class Directions { Standard = -1, Random = 0, Orthogonal1, Orthogonal2, Orthogonal3 };
    Directions directions;
    int search;  // along a direction: 1 risky and fast, 2 medium, 3 safe and slow
    double step;
    int limitGivenAs;  // 1 standard normal argument, 2 probability
    double limitArgument, limitProbability;
    double excluded;
  } directionalSearch;

  struct AxisOrthogonal {
    int density;  // samples are 1 standard normal, 2 conditioned
    int search;   // 1 risky and fast, 2 medium, 4 safe and slow
    int bounds, maxCalls;
    double firstIncrement, smallestIncrement, toleranceX, toleranceF, factor;
  } axisOrthogonalSearch;

  // Distributions of a variable
  int monteCarloSamples, latinHypercubeSamples;
  struct MeanValue {
    int points;
    int gradients;    // 1 or 3
    double from, to;  // probabilities
  } meanValue;

  // The probability of a given value of a generated distribution
  struct Inverse {
    int method;  // 1 unconstrained search
    int maxIterations, maxTrials;
    double accuracy;
  } inverse;

  // Intermediate results
  bool onScreen, printsPoints, printsGradients;
};

// The options for a new analysis, from the settings.
AnalysisOptions DROPTS(RunType run);

// Has the analysis of a probability or a distribution use another method than the settings say.
void setMethod(AnalysisOptions& options, AnalysisMethod method, SormMethod sorm = SormMethod::None);

// For one that goes on from a stored result: sample sizes, time limits, wanted accuracies and print
// levels come from the settings anew, all else stays.
void continueOptions(AnalysisOptions& options);

// As they are when no setting was ever changed.
AnalysisOptions standardOptions(RunType run = RunType::Probability);

// Installs all settings of the engine with their defaults; those that exist stay as they are. To be
// called at every opening of a model.
Status PIDFST();

// The options as results store them: whole numbers and real numbers by names of at most six
// characters.
struct NamedOptions {
  std::vector<std::pair<std::string, int>> integers;
  std::vector<std::pair<std::string, double>> numbers;
};
NamedOptions namedOptions(const AnalysisOptions& options);

// Reads them back. False: one is missing; a message names it, and the options are as before.
[[nodiscard]] bool readNamedOptions(const NamedOptions& named, AnalysisOptions& options);

}  // namespace korvelt
