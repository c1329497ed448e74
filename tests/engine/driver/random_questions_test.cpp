// Whole runs on random questions: an event that may have a condition, studies of inputs,
// sensitivities, all methods. Sums of normal variables have exact answers.
#include <array>
#include <cmath>
#include <random>

#include "base/numbers.h"
#include "distributions/standard_normal.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"
#include "engine/simulation/simulation_fixture.h"
#include "support/random_trials.h"

namespace korvelt {
namespace {

enum class Question { Single, Both, Any, Given, GivenValue };
constexpr Question questions[] = {Question::Single, Question::Both, Question::Any, Question::Given,
                                  Question::GivenValue};

// Two sums of the same normal variables, each compared with a limit.
struct TwoSums {
  std::vector<double> inputs;  // mean and deviation of each variable in turn
  double correlation = 0;      // of the first two
  struct Sum {
    std::vector<double> factors;
    double limit = 0;
    bool isBelow = true;
  };
  std::array<Sum, 2> sums;

  std::size_t variables() const { return inputs.size() / 2; }
  double mean(int sum) const {
    double total = 0;
    for (std::size_t i = 0; i < variables(); ++i) total += sums[sum].factors[i] * inputs[2 * i];
    return total;
  }
  double covariance(int one, int other) const {
    const std::vector<double>&a = sums[one].factors, &b = sums[other].factors;
    double total = correlation * inputs[1] * inputs[3] * (a[0] * b[1] + a[1] * b[0]);
    for (std::size_t i = 0; i < variables(); ++i) total += a[i] * b[i] * square(inputs[2 * i + 1]);
    return total;
  }
  double deviation(int sum) const { return std::sqrt(covariance(sum, sum)); }
  double side(int sum) const { return sums[sum].isBelow ? 1 : -1; }
  double likeness() const { return covariance(0, 1) / deviation(0) / deviation(1); }
  // The event happens where a standard normal variable lies below this.
  double bound(int sum) const { return side(sum) * (sums[sum].limit - mean(sum)) / deviation(sum); }

  double probability(Question question) const {
    const double first = normalProbability(bound(0)), second = normalProbability(bound(1));
    if (question == Question::Single) return first;
    const double rho = likeness();
    if (question == Question::GivenValue) {
      const double z = side(1) * bound(1);
      return normalProbability((bound(0) - side(0) * rho * z) / std::sqrt(1 - rho * rho));
    }
    const double both = bothBelow(bound(0), bound(1), side(0) * side(1) * rho);
    return question == Question::Both  ? both
           : question == Question::Any ? first + second - both
                                       : both / second;
  }

  // Of the first sum where the second event happens.
  std::pair<double, double> conditionalMoments() const {
    const double share = likeness(), b = bound(1);
    const double shift = normalDensity(b) / normalProbability(b);
    return {mean(0) - side(1) * share * deviation(0) * shift,
            deviation(0) * std::sqrt(1 - share * share * shift * (shift + b))};
  }

 private:
  static double square(double x) { return x * x; }

  // Both of two correlated standard normal variables lie below these bounds: a sum over the values
  // of the first one.
  static double bothBelow(double a, double b, double rho) {
    constexpr int steps = 2000;  // of Simpson's rule
    constexpr double width = 12.0 / steps;
    double sum = 0;
    for (int i = 0; i <= steps; ++i) {
      const double x = a - i * width, weight = i % steps == 0 ? 1 : i % 2 == 1 ? 4 : 2;
      sum +=
          weight * normalDensity(x) * normalProbability((b - rho * x) / std::sqrt(1 - rho * rho));
    }
    return sum * width / 3;
  }
};

class RandomQuestions : public SimulationTest {
 protected:
  double between(double low, double high) {
    const double value = std::uniform_real_distribution(low, high)(random_);
    return std::round(1000 * value) / 1000;
  }
  int oneOf(int count) { return std::uniform_int_distribution(0, count - 1)(random_); }

  // A new model, whose names tell its number.
  void make() {
    id_ = "M" + std::to_string(++number_);
    const int variables = 2 + oneOf(3);
    model_ = {};
    names_.clear();
    shown.clear();
    for (int i = 0; i < variables; ++i) {
      names_.push_back(id_ + "X" + std::to_string(i));
      model_.inputs.insert(model_.inputs.end(), {between(-5, 5), between(0.5, 2)});
      ASSERT_EQ(normal(names_.back(), model_.inputs[2 * i], model_.inputs[2 * i + 1]), Status::Ok);
      for (const int input : {1, 2}) ASSERT_EQ(PIASSC(names_.back(), input, true), Status::Ok);
    }
    if (oneOf(2) == 1) {
      model_.correlation = between(-0.7, 0.7);
      ASSERT_EQ(PIASCO({names_[0], names_[1]}, CorrelationOf::Values, model_.correlation),
                Status::Ok);
    }
    for (int i : {0, 1}) makeSum(i);
  }

  // The second one is not nearly the same as the first.
  void makeSum(int which) {
    TwoSums::Sum& sum = model_.sums[which];
    do {
      sum.factors.clear();
      for (std::size_t i = 0; i < names_.size(); ++i)
        sum.factors.push_back((oneOf(2) == 1 ? 1 : -1) * between(0.3, 1.5));
    } while (which == 1 && std::abs(model_.likeness()) > 0.8);
    InputValues terms;
    for (std::size_t i = 0; i < names_.size(); ++i) {
      terms.emplace_back(sum.factors[i]);
      terms.emplace_back(names_[i]);
    }
    sum.isBelow = oneOf(2) == 1;
    const double distance = which == 0 ? between(-1, 2.5) : between(-1, 1.5);
    const double limit =
        model_.mean(which) - model_.side(which) * distance * model_.deviation(which);
    sum.limit = std::round(1000 * limit) / 1000;
    ASSERT_EQ(PICRFV(sumName(which), "", "Linear-Comb", 1, terms), Status::Ok) << shown.text();
    ASSERT_EQ(PICRSE(eventName(which), "", sumName(which), sum.isBelow ? "<" : ">", sum.limit),
              Status::Ok);
  }
  std::string sumName(int which) const { return id_ + "S" + std::to_string(which); }
  std::string eventName(int which) const { return id_ + "E" + std::to_string(which); }

  // None, one or two of the inputs, with two or three values each.
  void chooseStudies() {
    studied_.clear();
    const int count = oneOf(3), first = oneOf(static_cast<int>(model_.inputs.size()));
    for (int i = 0; i < 2; ++i) {
      Study study{(first + i) % static_cast<int>(model_.inputs.size()), {}};
      const double now = model_.inputs[study.input];
      for (int k = 0; i < count && k < 2 + oneOf(2); ++k)
        study.values.push_back(study.input % 2 == 0 ? now + between(-0.5, 0.5) : between(0.5, 2));
      ASSERT_EQ(PIASPS(i == 0 ? WhichStudy::First : WhichStudy::Second, names_[study.input / 2],
                       study.input % 2 + 1, study.values),
                Status::Ok);
      if (i < count) studied_.push_back(study);
    }
    set(analysisSettings.studies, std::max(count, 1));
  }

  // Calls `check(step, model)` for each step, with the model as it is then.
  template <class Check>
  void forEachStep(Check&& check) {
    if (studied_.empty()) return check(0, model_);
    int step = 0;
    const std::vector<double> once{0}, &outer = studied_.size() > 1 ? studied_[1].values : once;
    for (const double second : outer) {
      for (const double first : studied_[0].values) {
        TwoSums model = model_;
        model.inputs[studied_[0].input] = first;
        if (studied_.size() > 1) model.inputs[studied_[1].input] = second;
        check(++step, model);
      }
    }
    EXPECT_EQ(RPNPSS(currentResult()), step);
  }

  Status ask(Question question) const {
    const AnalysedObject first{ModelObject::Event, eventName(0)};
    const std::string top = id_ + "T";
    switch (question) {
      case Question::Single:
        return PIRUN({.object = first});
      case Question::Given:
        return PIRUN(
            {.object = first, .condition = AnalysedObject{ModelObject::Event, eventName(1)}});
      case Question::GivenValue:
        return PIRUN({.object = first,
                      .condition = AnalysedObject{ModelObject::Variable, sumName(1), "=",
                                                  exactText(model_.sums[1].limit)}});
      default:
        break;
    }
    const auto type = question == Question::Any ? EventType::Union : EventType::Intersection;
    EXPECT_EQ(PICRCE(type, top, "", {eventName(0), eventName(1)}), Status::Ok);
    return PIRUN({.object = {ModelObject::Event, top}});
  }

  // The sensitivities in a step: each by the value that its input has then. `tolerance` takes the
  // exact derivative and the place of the input.
  template <class Exact, class Tolerance>
  void expectSensitivities(int step, const TwoSums& model, std::string_view quantity, Exact&& exact,
                           Tolerance&& tolerance) {
    std::vector<QuantitySensitivity> found;
    ASSERT_TRUE(PIGESN(currentResult(step), quantity, found));
    ASSERT_EQ(found.size(), model.inputs.size());
    for (std::size_t i = 0; i < found.size(); ++i) {
      const auto name = std::ranges::find(names_, found[i].variable);
      ASSERT_NE(name, names_.end());
      const std::size_t input =
          2 * (name - names_.begin()) + (found[i].parameter == "Mean" ? 0 : 1);
      EXPECT_NEAR(found[i].parameterValue, model.inputs[input], 1e-9) << found[i].variable;
      constexpr double width = 1e-4;
      TwoSums lower = model, upper = model;
      lower.inputs[input] -= width;
      upper.inputs[input] += width;
      const double slope = (exact(upper) - exact(lower)) / (2 * width);
      EXPECT_NEAR(found[i].derivative.value_or(std::nan("")), slope, tolerance(slope, i))
          << found[i].variable << ' ' << found[i].parameter;
    }
  }

  TwoSums model_;
  std::vector<std::string> names_;
  struct Study {
    int input;
    std::vector<double> values;
  };
  std::vector<Study> studied_;

 private:
  std::mt19937 random_{randomSeed(30)};
  int number_ = 0;
  std::string id_;
};

TEST_F(RandomQuestions, AreAnsweredByDesignPoints) {
  for (int round = 0; round < randomTrials(60, 1000); ++round) {
    make();
    chooseStudies();
    const Question question = questions[round % 5];
    const bool isSorm = round % 3 == 2;
    set(analysisSettings.probability, isSorm ? AnalysisMethod::Sorm : AnalysisMethod::Form);
    SCOPED_TRACE("model " + std::to_string(round) + ", question " + std::to_string(round % 5));
    ASSERT_EQ(ask(question), Status::Ok) << shown.text();
    forEachStep([&](int step, const TwoSums& model) {
      const double exact = model.probability(question);
      const auto found = currentResult(step).ofMethod().value(isSorm ? item::probabilitySorm
                                                                     : item::probabilityForm);
      EXPECT_NEAR(found.value_or(0), exact, 1e-3 * exact) << "step " << step;
      expectSensitivities(
          step, model, "Prob", [&](const TwoSums& moved) { return moved.probability(question); },
          [&](double slope, std::size_t) { return 0.01 * (std::abs(slope) + exact); });
    });
    if (HasFatalFailure()) return;
  }
}

TEST_F(RandomQuestions, AreAnsweredBySimulations) {
  constexpr int samples = 1000;
  constexpr double outOfReach = 1e-22;  // ways end before they come to such events
  struct Method {
    AnalysisMethod method;
    const Setting<int>& samplesOf;
    bool takesSystems;
  };
  constexpr Method methods[] = {
      {AnalysisMethod::MonteCarlo, optionSettings.monteCarlo.maxSamples, true},
      {AnalysisMethod::DirectionalSimulation, optionSettings.directional.maxSamples, true},
      {AnalysisMethod::AxisOrthogonalSimulation, optionSettings.axisOrthogonal.maxSamples, false},
      {AnalysisMethod::DesignPointSimulation, optionSettings.designPoint.maxSamples, false}};
  for (int round = 0; round < randomTrials(32, 1000); ++round) {
    make();
    chooseStudies();
    const auto& [method, samplesOf, takesSystems] = methods[round % 4];
    const Question question = takesSystems ? questions[round / 4 % 4] : Question::Single;
    choose(method, samplesOf, samples);
    SCOPED_TRACE("model " + std::to_string(round));
    ASSERT_EQ(ask(question), Status::Ok) << shown.text();
    forEachStep([&](int step, const TwoSums& model) {
      const double exact = model.probability(question);
      const double counted =
          question == Question::Given ? samples * normalProbability(model.bound(1)) : samples;
      const StoredPart part = currentResult(step).ofMethod();
      // Of an event that is hardly ever counted, one by chance is no surprise.
      const double deviation = method == AnalysisMethod::MonteCarlo
                                   ? std::sqrt((exact + 0.25 / counted) / counted)
                                   : part.value(item::probabilityDeviation).value_or(0);
      EXPECT_NEAR(part.value(item::probability).value_or(0), exact,
                  5 * deviation + 2e-3 * exact + outOfReach)
          << "step " << step << ", deviation " << deviation;
      // Near the medians, and of rare events, a few directions hold the whole derivative.
      const double nearest = std::min(std::abs(model.bound(0)), std::abs(model.bound(1)));
      const bool areFew = nearest < 0.1 || deviation > 0.1 * exact;
      if (method != AnalysisMethod::DirectionalSimulation || areFew) return;
      const std::vector<double> deviations = part.values(item::deviationOfSensitivityProbability);
      expectSensitivities(
          step, model, "Prob", [&](const TwoSums& moved) { return moved.probability(question); },
          [&](double, std::size_t i) { return 6 * deviations.at(i) + 5e-3 * exact + outOfReach; });
    });
    if (HasFatalFailure()) return;
  }
}

TEST_F(RandomQuestions, HaveTheDistributionOfWhatMeetsTheCondition) {
  constexpr int samples = 2000;
  set(optionSettings.seedOption, OptionSettings::Seeds::Standard);
  set(optionSettings.monteCarloSamples, samples);
  for (int round = 0; round < randomTrials(8, 1000); ++round) {
    make();
    chooseStudies();
    const bool isGiven = round % 2 == 1;
    SCOPED_TRACE("model " + std::to_string(round));
    AnalysisRequest request{.options = DROPTS(RunType::Distribution),
                            .object = {ModelObject::Variable, sumName(0)}};
    if (isGiven) request.condition = AnalysedObject{ModelObject::Event, eventName(1)};
    ASSERT_EQ(PIRUN(request), Status::Ok) << shown.text();
    forEachStep([&](int step, const TwoSums& model) {
      const auto [mean, deviation] =
          isGiven ? model.conditionalMoments() : std::pair(model.mean(0), model.deviation(0));
      const double count = samples * (isGiven ? normalProbability(model.bound(1)) : 1);
      const StoredPart part = currentResult(step).ofMethod();
      EXPECT_NEAR(part.value(item::mean).value_or(0), mean, 5 * deviation / std::sqrt(count));
      EXPECT_NEAR(part.value(item::deviation).value_or(0), deviation,
                  5 * deviation / std::sqrt(count));
    });
    if (HasFatalFailure()) return;
  }
}

}  // namespace
}  // namespace korvelt
