// Whole runs on random systems in which some events never happen and others always do, perhaps only
// in some steps of a study. Each event limits one variable, and the variables are independent: so
// the probability is a sum over the cells between all limits.
#include <cmath>
#include <functional>
#include <random>

#include "distributions/standard_normal.h"
#include "engine/basis/analysis_settings.h"
#include "engine/simulation/simulation_fixture.h"
#include "support/random_trials.h"

namespace korvelt {
namespace {

struct LimitedVariable {
  std::string name;
  std::string firstInput;
  std::vector<double> inputs;
  double (*below)(const std::vector<double>& inputs, double x);  // the probability
  double from, to;                                               // where most of its values lie
  double tooLow, tooHigh;                                        // values beyond all that it has
  bool isDiscrete = false;  // there is no design point but where an event is certain
};
using LimitedVariables = std::vector<LimitedVariable>;

double normalBelow(const std::vector<double>& inputs, double x) {
  return normalProbability((x - inputs[0]) / inputs[1]);
}
double uniformBelow(const std::vector<double>& inputs, double x) {
  return std::clamp((x - inputs[0]) / (inputs[1] - inputs[0]), 0.0, 1.0);
}
double exponentialBelow(const std::vector<double>& inputs, double x) {
  return x > inputs[1] ? -std::expm1((inputs[1] - x) / (inputs[0] - inputs[1])) : 0;
}
double poissonBelow(const std::vector<double>&, double x) { return x > 0 ? 1 : 0; }

struct Limit {
  std::string name;
  int variable = 0;
  bool isBelow = true;
  double value = 0;
  bool holds(double x) const { return isBelow ? x < value : x > value; }
};
using Intersection = std::vector<Limit>;
using Union = std::vector<Intersection>;

// The probability that one of the intersections happens.
double probabilityOf(const Union& any, const LimitedVariables& variables) {
  std::vector<double> point(variables.size());
  const std::function<double(std::size_t)> beyond = [&](std::size_t next) -> double {
    if (next == variables.size())
      return std::ranges::any_of(any, [&](const Intersection& all) {
        return std::ranges::all_of(
            all, [&](const Limit& each) { return each.holds(point[each.variable]); });
      });
    std::vector<double> limits{-1e9, 1e9};
    for (const Intersection& all : any) {
      for (const Limit& each : all)
        if (each.variable == static_cast<int>(next)) limits.push_back(each.value);
    }
    std::ranges::sort(limits);
    double sum = 0;
    for (std::size_t i = 1; i < limits.size(); ++i) {
      const LimitedVariable& variable = variables[next];
      const double share = variable.below(variable.inputs, limits[i]) -
                           variable.below(variable.inputs, limits[i - 1]);
      if (!(share > 1e-15)) continue;
      point[next] = (limits[i] + limits[i - 1]) / 2;
      sum += share * beyond(next + 1);
    }
    return sum;
  };
  return beyond(0);
}

struct RandomQuestion {
  Union event;
  Intersection condition;

  double probability(const LimitedVariables& variables) const {
    if (condition.empty()) return probabilityOf(event, variables);
    Intersection both = event[0];
    both.insert(both.end(), condition.begin(), condition.end());
    const double given = probabilityOf({condition}, variables);
    return given > 0 ? probabilityOf({both}, variables) / given : 0;
  }
  // What FORM knows only between bounds.
  bool hasBounds() const {
    return event.size() > 1 &&
           std::ranges::any_of(event, [](const Intersection& all) { return all.size() > 1; });
  }
};

class RandomMembers : public SimulationTest {
 protected:
  void SetUp() override {
    SimulationTest::SetUp();
    for (const LimitedVariable& each : variables_) {
      const auto create = [&](std::string_view family, std::string_view sequence) {
        ASSERT_EQ(PICRDV(each.name, "", family, sequence, {each.inputs.begin(), each.inputs.end()}),
                  Status::Ok)
            << shown.text();
      };
      if (each.below == normalBelow) create("Normal", "Mean-StD");
      if (each.below == uniformBelow) create("Uniform", "Limits");
      if (each.below == exponentialBelow) create("Exponential", "Mean-Low");
      if (each.below == poissonBelow) create("Poisson", "Mean");
      for (int i = 1; i <= std::ssize(each.inputs) && !each.isDiscrete; ++i)
        ASSERT_EQ(PIASSC(each.name, i, true), Status::Ok);
    }
  }

  int oneOf(int count) { return std::uniform_int_distribution(0, count - 1)(random_); }
  double between(double low, double high) {
    return std::round(1000 * std::uniform_real_distribution(low, high)(random_)) / 1000;
  }

  Intersection makeLimits(int count) {
    Intersection made;
    while (std::ssize(made) < count) {
      Limit& limit = made.emplace_back();
      limit.name = "L" + std::to_string(++number_);
      limit.variable = oneOf(static_cast<int>(variables_.size()));
      limit.isBelow = oneOf(2) == 0;
      const LimitedVariable& variable = variables_[limit.variable];
      const bool isCertain = variable.isDiscrete || oneOf(3) == 0;
      limit.value = !isCertain      ? between(variable.from, variable.to)
                    : oneOf(2) == 0 ? variable.tooLow
                                    : variable.tooHigh;
      EXPECT_EQ(PICRSE(limit.name, "", variable.name, limit.isBelow ? "<" : ">", limit.value),
                Status::Ok)
          << shown.text();
    }
    return made;
  }

  std::string compound(EventType type, const std::vector<std::string>& members) {
    if (members.size() == 1) return members[0];
    const std::string name = "C" + std::to_string(++number_);
    EXPECT_EQ(PICRCE(type, name, "", members), Status::Ok) << shown.text();
    return name;
  }
  std::string compound(const Intersection& all) {
    std::vector<std::string> names;
    for (const Limit& each : all) names.push_back(each.name);
    return compound(EventType::Intersection, names);
  }

  enum class Kind { All, Any, AnyOfSeveral, Given };
  Status ask(Kind kind) {
    question_ = {};
    if (kind == Kind::Any) {
      for (const Limit& each : makeLimits(2 + oneOf(3))) question_.event.push_back({each});
    } else {
      const int count = kind == Kind::AnyOfSeveral ? 2 + oneOf(2) : 1;
      for (int i = 0; i < count; ++i) question_.event.push_back(makeLimits(1 + oneOf(3)));
    }
    std::vector<std::string> names;
    for (const Intersection& all : question_.event) names.push_back(compound(all));
    AnalysisRequest request{.object = {ModelObject::Event, compound(EventType::Union, names)}};
    if (kind == Kind::Given) {
      question_.condition = makeLimits(1 + oneOf(2));
      request.condition = AnalysedObject{ModelObject::Event, compound(question_.condition)};
    }
    return PIRUN(request);
  }

  // Of an input of X, Y or U.
  void chooseStudy(int steps) {
    studied_ = oneOf(3);
    input_ = oneOf(2);
    const LimitedVariable& variable = variables_[studied_];
    values_.clear();
    for (int i = 0; i < steps; ++i) {
      values_.push_back(variable.below == normalBelow ? between(1, 5)
                        : input_ == 0                 ? between(-1, 1.5)
                                                      : between(0.3, 4));
    }
    ASSERT_EQ(PIASPS(WhichStudy::First, variable.name, input_ + 1, values_), Status::Ok);
  }

  // With the variables as they are then. A study of what the event doesn't depend on has no steps.
  template <class Check>
  void forEachStep(Check&& check) {
    if (RPNPSS(currentResult()) == 0) return check(0);
    double& input = variables_[studied_].inputs[input_];
    const double before = input;
    for (int step = 1; step <= std::ssize(values_); ++step) {
      input = values_[step - 1];
      check(step);
    }
    input = before;
  }

  void expectSensitivities(int step, double exact) {
    std::vector<QuantitySensitivity> found;
    const bool hasSome = PIGESN(currentResult(step), "Prob", found);
    EXPECT_TRUE(hasSome || exact > 1 - certain) << shown.text();
    for (const QuantitySensitivity& each : found) {
      const auto variable = std::ranges::find(variables_, each.variable, &LimitedVariable::name);
      double& input = variable->inputs[each.parameter == variable->firstInput ? 0 : 1];
      constexpr double width = 1e-5;
      const double middle = input;
      input = middle + width;
      const double up = question_.probability(variables_);
      input = middle - width;
      const double slope = (up - question_.probability(variables_)) / (2 * width);
      input = middle;
      EXPECT_NEAR(each.derivative.value_or(std::nan("")), slope, 0.02 * (std::abs(slope) + exact))
          << each.variable << ' ' << each.parameter << shown.text();
    }
  }

  std::string text() const {
    std::string text;
    const auto add = [&](std::string_view before, const Intersection& all) {
      text += before;
      for (const Limit& each : all)
        text += ' ' + variables_[each.variable].name + (each.isBelow ? " < " : " > ") +
                std::to_string(each.value);
    };
    for (const Intersection& all : question_.event) add(" OR", all);
    if (!question_.condition.empty()) add(" GIVEN", question_.condition);
    return text;
  }

  static constexpr double certain = 1e-12;
  RandomQuestion question_;
  LimitedVariables variables_{{"X", "Mean", {3, 2}, normalBelow, -1, 8, -400, 400},
                              {"Y", "Mean", {3, 2}, normalBelow, -1, 8, -400, 400},
                              {"U", "Lower-Bound", {0, 2}, uniformBelow, 0.02, 1.98, -9, 9},
                              {"E", "Mean", {5, 0}, exponentialBelow, 0.1, 20, -2, -1},
                              {"N", "Mean", {2}, poissonBelow, 0, 0, -2, -1, true}};

 private:
  int studied_ = 0, input_ = 0;
  std::vector<double> values_;
  std::mt19937 random_{randomSeed(20)};
  int number_ = 0;
};

// Without a design point there is no result; but on a condition 1 is an answer, and bounds can tell
// it, too.
TEST_F(RandomMembers, AreLeftOutByFormAndSorm) {
  for (int round = 0; round < randomTrials(60, 1000); ++round) {
    shown.clear();
    const bool isSorm = round % 3 == 2;
    set(analysisSettings.probability, isSorm ? AnalysisMethod::Sorm : AnalysisMethod::Form);
    chooseStudy(round % 8 < 4 ? 0 : 3);
    const Status status = ask(Kind(round % 4));
    SCOPED_TRACE("round " + std::to_string(round) + text());
    EXPECT_EQ(shown.text().find("causing error"), std::string::npos) << shown.text();
    bool isAnswered = false;
    forEachStep([&](int step) {
      const double exact = question_.probability(variables_);
      const bool isNever = exact<certain, isAlways = exact> 1 - certain;
      const StoredPart part = currentResult(step).ofMethod();
      if (question_.hasBounds()) {
        const auto lower = part.value(item::probabilityLower);
        const auto upper = part.value(item::probabilityUpper);
        isAnswered = isAnswered || lower || upper;
        if (isNever || isAlways) {  // several can leave nothing out together
          EXPECT_GT(upper.value_or(1), 0.998);
          return;
        }
        EXPECT_LE(lower.value_or(2), exact * 1.002) << shown.text();
        EXPECT_GE(upper.value_or(question_.event.size() > 2 ? 1 : 0), exact * 0.998);
        return;
      }
      const auto found = part.value(isSorm ? item::probabilitySorm : item::probabilityForm);
      isAnswered = isAnswered || found;
      if (isNever || (isAlways && question_.condition.empty())) {
        EXPECT_FALSE(found);
        return;
      }
      EXPECT_NEAR(found.value_or(-1), exact, 2e-3 * exact) << shown.text();
      expectSensitivities(step, exact);
    });
    if (!question_.hasBounds()) {
      EXPECT_EQ(status == Status::Ok, isAnswered);
    }
  }
}

// They refuse what they can't do: unions of intersections, and intersections around the medians.
TEST_F(RandomMembers, AreLeftOutBySimulationsFromDesignPoints) {
  for (int round = 0; round < randomTrials(30, 1000); ++round) {
    shown.clear();
    if (round % 2 == 0)
      choose(AnalysisMethod::AxisOrthogonalSimulation, optionSettings.axisOrthogonal.maxSamples,
             100);
    else
      choose(AnalysisMethod::DesignPointSimulation, optionSettings.designPoint.maxSamples, 400);
    constexpr Kind kinds[] = {Kind::All, Kind::Any, Kind::Given};
    const Status status = ask(kinds[round / 2 % 3]);
    const double exact = question_.probability(variables_);
    if (status != Status::Ok) continue;
    const double scatter = std::isfinite(deviation()) ? std::max(deviation(), 0.0) : 0;
    EXPECT_NEAR(probability(), exact, 5 * scatter + 0.01 * exact) << text() << shown.text();
  }
}

}  // namespace
}  // namespace korvelt
