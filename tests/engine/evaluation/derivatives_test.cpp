// Every derivative against the difference of two evaluations: over all families of distributions
// and their input sequences, alone and correlated, with inputs that are numbers and that variables
// give.
#include <gtest/gtest.h>

#include <cmath>

#include "distributions/tables.h"
#include "engine/evaluation/analysis.h"
#include "engine/functions/scalar_function.h"
#include "engine/hand_written_model.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

struct Row {
  int family, sequence;
  std::vector<double> input;
};

const Row rows[] = {
    {family::beta, sequence::rsLimits, {2, 3, 1, 4}},
    {family::beta, sequence::meanDeviationLimits, {2, 0.5, 1, 5}},
    {family::burr, sequence::mckLow, {3, 3, 4, 0}},
    {family::chiSquare, sequence::degreesLow, {4, 1}},
    {family::exponential, sequence::meanLow, {3, 1}},
    {family::gamma, sequence::meanDeviationLow, {10, 3, 1}},
    {family::generalizedGamma, sequence::alphaBCLow, {2, 1.5, 3, 0}},
    {family::gumbel, sequence::meanDeviation, {10, 3}},
    {family::gumbel, sequence::meanCoV, {10, 0.3}},
    {family::generalizedPareto, sequence::sigmaKsiPLow, {2, 0.2, 1}},
    {family::hermite, sequence::moments, {10, 2, 0.3, 4}},
    {family::inverseGauss, sequence::meanCoVLow, {15, 0.2, 5}},
    {family::lognormal, sequence::meanDeviationLow, {10, 3, 0}},
    {family::lognormal, sequence::meanCoVLow, {1e-12, 0.5, -1e-13}},
    {family::longuetHiggins, sequence::cyclesDelta, {100, 1.5}},
    {family::maxwell, sequence::meanLow, {3, 1}},
    {family::normal, sequence::meanDeviation, {1e9, 2e7}},
    {family::normal, sequence::meanCoV, {-10, 0.3}},
    {family::oneSidedNormal, sequence::meanLow, {3, 1}},
    {family::oval, sequence::meanScale, {10, 3}},
    {family::podCurve, sequence::medianBetaLow, {3, 2, 1}},
    {family::rayleigh, sequence::meanLow, {3, 1}},
    {family::studentT, sequence::degreesMean, {5, 1}},
    {family::triangle, sequence::lowMeanUpper, {0, 2, 5}},
    {family::truncatedNormal, sequence::muSigmaLimits, {1, 2, -1, 4}},
    {family::uniform, sequence::meanDeviation, {3, 1}},
    {family::weibull, sequence::meanDeviationLow, {10, 3, 0}},
    {family::weibull, sequence::alphaBetaLow, {2, 3, 1}},
};

// Without derivatives by all that they take.
const Row stepsAndSplines[] = {
    {family::binomial, sequence::numberProbability, {10, 0.3}},
    {family::poisson, sequence::mean, {3}},
    // Lower, upper, three points with their probabilities and weights, and the options of the fit.
    {family::spline, sequence::splineInput, {0, 1, 3, 0.25, 0.5, 0.75, 0.25, 0.5, 0.75, 1, 1,
                                             1, 6, 0, 0,    0,   0,    0,    0,   0,    1}},
};

class DerivativesTest : public testing::Test {
 protected:
  Evaluator& start(double step = 1e-6) {
    AnalysisOptions options = standardOptions();
    SearchOptions::Differences& differences = options.plain.differences;
    differences.normal = differences.absolute = differences.relative = step;
    analysis_ = std::make_unique<Analysis>(written.finish(), options);
    EXPECT_EQ(analysis_->system().initialise(), Status::Ok) << shown.text();
    return analysis_->system();
  }

  // Compares all derivatives at a point with central differences.
  void check(Evaluator& system, const std::vector<double>& v, double tolerance = 1e-5) {
    const AnalysisModel& model = system.model();
    const auto valuesAt = [&](const std::vector<double>& point) {
      EXPECT_EQ(system.evaluate(point), Status::Ok) << shown.text();
      return system.point().z;
    };
    const auto isNear = [&](const std::vector<double>& slopes, const std::vector<double>& above,
                            const std::vector<double>& below, double step, const char* by, int i) {
      for (std::size_t z = 0; z < slopes.size(); ++z) {
        const double slope = (above[z] - below[z]) / (2 * step);
        const double noise = 1e-14 * std::abs(above[z]) / step;
        EXPECT_NEAR(slopes[z], slope, tolerance * std::abs(slope) + 4 * noise)
            << "Z " << z << " by " << by << ' ' << i;
      }
    };

    std::vector<double> slopes(system.point().z.size()), gradient(v.size());
    for (std::size_t i = 0; i < v.size(); ++i) {
      valuesAt(v);
      ASSERT_EQ(system.derivatives(VCoordinate{static_cast<int>(i)}, slopes), Status::Ok);
      ASSERT_EQ(system.gradient(0, gradient), Status::Ok);
      const ModelCoordinate left = system.problem().events[0].left;
      const double known = slopes[model.variables[left.variable].z + left.index];
      EXPECT_NEAR(gradient[i], known, 1e-9 * std::abs(known));
      std::vector<double> above = v, below = v;
      above[i] += 1e-4;
      below[i] -= 1e-4;
      isNear(slopes, valuesAt(above), valuesAt(below), 1e-4, "V", static_cast<int>(i));
    }
    for (std::size_t i = 0; i < model.variables.size(); ++i) {
      for (std::size_t k = 0; k < model.variables[i].inputs.size(); ++k) {
        if (model.variables[i].inputs[k].source) continue;
        const InputPlace place{static_cast<int>(i), static_cast<int>(k)};
        valuesAt(v);
        ASSERT_EQ(system.derivatives(place, slopes), Status::Ok) << shown.text();
        const double value = system.input(place);
        const double step = value == 0 ? 1e-5 : 1e-5 * std::abs(value);
        const auto shifted = [&](double to) {
          const ShiftedInput shift(system, place, to);
          EXPECT_EQ(shift.status(), Status::Ok) << shown.text();
          return valuesAt(v);
        };
        const std::vector<double> above = shifted(value + step), below = shifted(value - step);
        isNear(slopes, above, below, step, model.variables[i].name.c_str(), static_cast<int>(k));
      }
    }
  }

  ShownMessages shown;
  HandWrittenModel written;
  std::unique_ptr<Analysis> analysis_;
};

TEST_F(DerivativesTest, OfAllFamiliesAlone) {
  std::vector<WrittenInput> all;
  for (const Row& row : rows) {
    const std::vector<WrittenInput> input(row.input.begin(), row.input.end());
    all.push_back(
        of(written.distributed(std::string(DISNAM(row.family)), row.family, row.sequence, input)));
  }
  written.event(written.computed("G", "Sum", all), EventRelation::Less, 0);
  Evaluator& system = start();
  std::vector<double> v(all.size());
  for (const double start : {-2.5, 0.3, 3.0}) {
    for (std::size_t i = 0; i < v.size(); ++i) v[i] = start + 0.01 * static_cast<double>(i);
    check(system, v);
  }
}

TEST_F(DerivativesTest, OfCorrelatedVariables) {
  for (const bool ofFractiles : {true, false}) {
    written = {};
    const int mean = written.distributed("M", family::normal, sequence::meanDeviation, {10, 1});
    const int correlation = written.constant("C", 0.3);
    const std::vector<int> members = {
        written.distributed("A", family::lognormal, sequence::meanDeviationLow, {of(mean), 3, 0}),
        written.distributed("B", family::gumbel, sequence::meanDeviation, {5, 2}),
        written.distributed("D", family::normal, sequence::meanDeviation, {0, 1}),
        written.distributed("E", family::weibull, sequence::meanDeviationLow, {10, 3, 0})};
    written.group(members, {0.5, of(correlation), -0.2, 0.1, 0.4, 0.0}, ofFractiles);
    written.event(
        written.computed("G", "Product",
                         {of(members[0]), of(members[1]), of(members[2]), of(members[3])}),
        EventRelation::Less, 0);
    check(start(), {0.7, -1.5, 0.4, 1.3, 2.0});
  }
}

TEST_F(DerivativesTest, OfJointlyNormalVariablesAndLongChains) {
  const int pair = written.distributed(
      "P", family::multiNormal, sequence::correlationsDeviationsMeans, {0.6, 2, 1, 30, 20}, 2);
  const int x = written.distributed("X", family::lognormal, sequence::meanDeviationLow,
                                    {of(pair, 0), of(pair, 1), 0});
  const int y = written.computed("Y", "Difference", {of(x), of(pair, 1)});
  const int u = written.distributed("U", family::normal, sequence::meanDeviation, {of(y), 3});
  written.event(written.computed("G", "Product", {of(u), of(y), 0.5}), EventRelation::Less, 7);
  check(start(), {0.5, -0.7, 1.5, -0.3});
}

// At the ends of what can be computed there is a right value, or none.
TEST_F(DerivativesTest, AtExtremePoints) {
  std::vector<Row> all(std::begin(rows), std::end(rows));
  all.insert(all.end(), std::begin(stepsAndSplines), std::end(stepsAndSplines));
  for (const Row& row : all) {
    written = {};
    const std::vector<WrittenInput> input(row.input.begin(), row.input.end());
    written.event(written.distributed("X", row.family, row.sequence, input), EventRelation::Less,
                  0);
    Evaluator& system = start();
    double before = -INFINITY;
    for (double u = -38; u <= 38; u += 0.5) {
      double gradient = 0;
      if (system.evaluate({&u, 1}, Report::Off) != Status::Ok) continue;
      const double value = system.limitState(0);
      EXPECT_TRUE(std::isfinite(value));
      EXPECT_GE(value, before) << DISNAM(row.family) << " at " << u;
      before = value;
      if (system.gradient(0, {&gradient, 1}) != Status::Ok) continue;
      EXPECT_TRUE(std::isfinite(gradient) && gradient >= 0) << DISNAM(row.family) << " at " << u;
    }
  }
}

// The load is a process with a random amplitude; the resistance falls with the time. Their
// derivatives by V need second derivatives of all that is between.
TEST_F(DerivativesTest, InTime) {
  FUNCLB().push_back({"Test",
                      "",
                      {scalarFunction("Wear", "", {{"R", ""}, {"C", ""}, {"T", ""}},
                                      {.value = [](Numbers x, std::string&) {
                                        return x[0] * std::exp(-x[1] * x[2]);
                                      }})}});
  const int time = written.variable("T", ModelVariable::Time{}, {2});
  const int rate = written.distributed("Rate", family::normal, sequence::meanDeviation, {0, 1});
  const int load =
      written.distributed("Load", family::lognormal, sequence::meanDeviationLow, {10, 3, 0});
  const int wear = written.distributed("C", family::normal, sequence::meanDeviation, {0.1, 0.02});
  const int mean = written.computed("Mean", "Wear", {40, of(wear), of(time)});
  const int strength =
      written.distributed("R", family::lognormal, sequence::meanDeviationLow, {of(mean), 4, 0});
  const int margin = written.computed("G", "Product", {of(strength), of(load)});
  written.model.variables[load].derivative = rate;
  written.model.variables[rate].derivativeOf = load;
  written.model.process.time = time;
  ModelVariable::TimeDerivative rule;
  rule.of = ModelVariable::TimeDerivative::Of::Both;
  rule.sequence = {margin};
  rule.terms = 1;
  written.event(written.variable("dG/dt", rule, {of(rate)}), EventRelation::Less, 0);
  Evaluator& system = start(1e-4);  // for differences of differences

  const std::vector<double> v = {1.3, 0.4, -0.8, 0.6};
  ASSERT_EQ(system.evaluate(v), Status::Ok) << shown.text();
  const double derivative = system.limitState(0);
  const auto marginAt = [&](double t, double shift) {
    const ShiftedInput now(system, {time, 0}, t);
    EXPECT_EQ(system.evaluate(v), Status::Ok);
    const std::vector<double>& z = system.point().z;
    const auto value = [&](int variable) { return z[system.model().variables[variable].z]; };
    return value(strength) * (value(load) + shift * value(rate));
  };
  EXPECT_NEAR(derivative, (marginAt(2.0001, 1e-4) - marginAt(1.9999, -1e-4)) / 2e-4,
              2e-5 * std::abs(derivative));
  check(system, v, 2e-3);
}

// Second derivatives hold the inputs of correlated variables, which must follow others again later.
TEST_F(DerivativesTest, InTimeLeaveCorrelatedVariablesAsTheyWere) {
  const int time = written.variable("T", ModelVariable::Time{}, {2});
  const int level = written.distributed("M", family::normal, sequence::meanDeviation, {40, 5});
  const int mean = written.computed("Mean", "Difference", {of(level), of(time)});
  const int strength =
      written.distributed("R", family::lognormal, sequence::meanDeviationLow, {of(mean), 4, 0});
  const int load = written.distributed("S", family::gumbel, sequence::meanDeviation, {10, 3});
  written.group({strength, load}, {0.5}, false);
  const int margin = written.computed("G", "Product", {of(strength), of(load)});
  written.model.process.time = time;
  ModelVariable::TimeDerivative rule;
  rule.of = ModelVariable::TimeDerivative::Of::LimitState;
  rule.sequence = {margin};
  written.event(written.variable("dG/dt", rule, {}), EventRelation::Less, 0);
  Evaluator& system = start();

  const std::vector<double> here = {0.5, 0.3, -0.4}, there = {-1.5, 0.3, -0.4};
  ASSERT_EQ(system.evaluate(there), Status::Ok) << shown.text();
  const std::vector<double> values = system.point().z;
  std::vector<double> gradient(here.size());
  ASSERT_EQ(system.evaluate(here), Status::Ok) << shown.text();
  ASSERT_EQ(system.gradient(0, gradient), Status::Ok) << shown.text();
  ASSERT_EQ(system.evaluate(there), Status::Ok) << shown.text();
  for (std::size_t i = 0; i < values.size(); ++i)
    EXPECT_NEAR(system.point().z[i], values[i], 1e-9 * std::abs(values[i])) << "Z " << i;
}

}  // namespace
}  // namespace korvelt
