// Whole runs on random events of known probability, with one to three settings that are not the
// default. A limit state compares one variable with a function of another: the probability is an
// integral over the other one, and its design points are the nearest points of a curve.
#include <cmath>
#include <functional>
#include <random>

#include "base/numbers.h"
#include "distributions/standard_normal.h"
#include "engine/basis/analysis_settings.h"
#include "engine/simulation/simulation_fixture.h"
#include "support/random_trials.h"

namespace korvelt {
namespace {

double uniformly(double u) { return std::exp(DISLNP(u)); }

// A variable as a function of its fractile, and back.
struct Marginal {
  std::string_view family, inputs;
  std::vector<double> input;

  double value(double u) const {
    if (family == "Normal") return input[0] + input[1] * u;
    if (family == "Lognormal") return std::exp(input[1] + input[0] * u);
    if (family == "Uniform") return input[0] + (input[1] - input[0]) * uniformly(u);
    return -input[0] * DISLNP(-u);  // exponential
  }
  double fractile(double x) const {
    if (family == "Normal") return (x - input[0]) / input[1];
    if (x <= (family == "Uniform" ? input[0] : 0)) return -30;
    if (family == "Lognormal") return (std::log(x) - input[1]) / input[0];
    if (family == "Uniform")
      return x >= input[1] ? 30 : DISLNI(std::log((x - input[0]) / (input[1] - input[0])));
    return -DISLNI(-x / input[0]);
  }
};

// Two variables: the second one may be the deviation of the first, or correlated with it. `u` is
// the coordinate of the first one that is independent of the fractile `t` of the second.
struct TwoVariables {
  Marginal first, second;
  bool isDeviation = false;
  double correlation = 0;

  double own(double t) const { return isDeviation ? second.value(t) : 1; }
  double rest() const { return std::sqrt(1 - correlation * correlation); }
  double value(double u, double t) const {
    return first.value(own(t) * (correlation * t + rest() * u));
  }
  double coordinate(double x, double t) const {
    return (first.fractile(x) / own(t) - correlation * t) / rest();
  }
};

// The event happens where u lies below the limit, or above it.
struct KnownEvent {
  std::string name, formula;
  std::function<double(double u, double t)> margin;  // what u is compared by: 0 at the limit
  std::function<double(double t)> limit;
  bool isBelow = true;
  bool happensAtMedians() const { return (limit(0) > 0) == isBelow; }
};

double integral(const std::function<double(double)>& f) {  // over a standard normal variable
  constexpr int steps = 4000;
  constexpr double from = -9, step = -2 * from / steps;
  double sum = 0;
  for (int i = 0; i <= steps; ++i) {
    const double t = from + i * step;
    sum += f(t) * normalDensity(t);
  }
  return sum * step;
}

struct Bounds {
  double from = -40, to = 40;
  double probability() const {
    if (from >= to) return 0;
    return from > 0 ? normalProbability(-from) - normalProbability(-to)
                    : normalProbability(to) - normalProbability(from);
  }
};
Bounds boundsOf(std::span<const KnownEvent> all, double t) {
  Bounds bounds;
  for (const KnownEvent& each : all) {
    const double limit = each.limit(t);
    if (each.isBelow)
      bounds.to = std::min(bounds.to, limit);
    else
      bounds.from = std::max(bounds.from, limit);
  }
  return bounds;
}
double probabilityOf(std::span<const KnownEvent> all) {
  return integral([&](double t) { return boundsOf(all, t).probability(); });
}

enum class Question { Single, Both, Any, Given };
double probabilityOf(Question question, std::span<const KnownEvent> events) {
  const double all = probabilityOf(events);
  if (question != Question::Any && question != Question::Given) return all;
  const double first = probabilityOf(events.first(1)), second = probabilityOf(events.last(1));
  return question == Question::Any ? first + second - all : all / second;
}

// Where a search can end: the nearest point of the limit state, or one that is nearest, or
// farthest, only in its surroundings.
struct StationaryPoint {
  double index = 0, curvature = 0;  // above 0: it bends away from the origin
  double first = 0, second = 0;     // its coordinates

  // Nearly 0 where those around are hardly farther: then a search can't tell where to end.
  double sharpness() const { return std::abs(1 + index * curvature); }

  double parabolic() const {
    const double side = index < 0 ? -1 : 1;
    const double beyond = integral([&](double t) {
      return normalProbability(-std::abs(index) - side * curvature * t * t / 2);
    });
    return index < 0 ? 1 - beyond : beyond;
  }
  double asymptotic() const {
    const double beyond = normalProbability(-std::abs(index)) / std::sqrt(1 + index * curvature);
    return index < 0 ? 1 - beyond : beyond;
  }
};

std::vector<StationaryPoint> stationaryPoints(const KnownEvent& event) {
  const auto distance = [&](double t) { return std::hypot(t, event.limit(t)); };
  const double side = event.happensAtMedians() ? -1 : 1;
  std::vector<StationaryPoint> points;
  constexpr double step = 0.01;
  for (double t = -20; t < 20; t += step) {
    const double before = distance(t) - distance(t - step),
                 after = distance(t + step) - distance(t);
    if (!(before * after <= 0 && distance(t) < 20)) continue;
    const double way = before < 0 ? 1 : -1;
    double at = t;
    for (double width = step / 2; width > 1e-7; width /= 2)
      for (const double next : {at - width, at + width})
        if (way * distance(next) < way * distance(at)) at = next;
    const double u = event.limit(at);
    double slope = 0, bend = 0;
    for (int i = 0; i < 3; ++i) {  // steep curves need near places
      const double h = 0.02 / std::hypot(1, slope);
      const double up = event.limit(at + h), down = event.limit(at - h);
      slope = (up - down) / (2 * h);
      bend = (up - 2 * u + down) / (h * h);
    }
    points.push_back(
        {side * distance(at), side * bend * u / distance(at) / (1 + slope * slope), u, at});
  }
  std::ranges::sort(points, {}, [](const StationaryPoint& each) { return std::abs(each.index); });
  return points;
}

// The probability that the quadratic expansion at a point gives.
double expanded(const KnownEvent& event, const StationaryPoint& at) {
  constexpr double h = 0.01;
  const auto g = [&](int i, int j) {
    return (event.isBelow ? 1 : -1) * event.margin(at.first + i * h, at.second + j * h);
  };
  const double byU = (g(1, 0) - g(-1, 0)) / (2 * h), byT = (g(0, 1) - g(0, -1)) / (2 * h);
  const double byUU = (g(1, 0) - 2 * g(0, 0) + g(-1, 0)) / (h * h);
  const double byTT = (g(0, 1) - 2 * g(0, 0) + g(0, -1)) / (h * h);
  const double byUT = (g(1, 1) - g(1, -1) - g(-1, 1) + g(-1, -1)) / (4 * h * h);
  return integral([&](double t) {  // of the values of u between both roots, or beyond them
    const double way = t - at.second, constant = way * (byT + byTT / 2 * way),
                 slope = byU + byUT * way;
    const double inside = slope * slope - 2 * byUU * constant;
    if (inside <= 0) return byUU > 0 ? 0.0 : 1.0;
    const double sum = -(slope + std::copysign(std::sqrt(inside), slope));
    const double one = at.first + 2 * constant / sum,
                 other = at.first + sum / byUU;  // perhaps infinite
    const double between = std::abs(normalProbability(one) - normalProbability(other));
    return std::signbit(byUU) ? 1 - between : between;
  });
}

class RandomSettings : public SimulationTest {
 protected:
  double between(double low, double high) {
    return std::round(1000 * std::uniform_real_distribution(low, high)(random_)) / 1000;
  }
  int oneOf(int count) { return std::uniform_int_distribution(0, count - 1)(random_); }

  // ---- Settings

  template <class T, class Value>
  void change(const Setting<T>& setting, Value value) {
    undo_.push_back([&setting, before = get(setting)] { set(setting, before); });
    set(setting, static_cast<T>(value));
    changed_ += ' ' + std::string(setting.key());
  }
  void startAnew() {
    for (; !undo_.empty(); undo_.pop_back()) undo_.back()();
    changed_.clear();
    shown.clear();
    id_ = "M" + std::to_string(++number_);
  }

  void changeSearch() {
    const SearchSettings& search = searchSettings.plain;
    const auto rfcir = [&] { change(search.method, SearchMethod::Rfcir); };
    const auto surface = [&] { change(search.method, SearchMethod::ResponseSurface); };
    const std::function<void()> changes[] = {
        [&] { change(search.method, SearchMethod::Sqp); },
        rfcir,
        [&] { rfcir(), change(search.rfcirMethod, 1); },
        [&] { rfcir(), change(search.rfcirReduction, 2); },
        surface,
        [&] { surface(), change(search.surfaceTerms, 3); },
        [&] { surface(), change(search.surfaceContribution, 1); },
        [&] { surface(), change(search.surfaceIncrements, 1); },
        [&] { surface(), change(search.surfaceFirstIncrement, 0.5); },
        [&] { surface(), change(search.surfaceReduction, 2); },
        [&] { surface(), change(search.surfaceZeroLimit, 0); },
        [&] { change(search.sqpalUpdate, 2); },
        [&] { change(search.sqpalBestPoint, 1); },
        [&] { change(search.sqpalStepLimit, 1); },
        [&] { change(search.sqpalMaxStep, 1); },
        [&] { change(search.sqpalViolationTest, 2 + oneOf(2)); },
        [&] { change(search.sqpalAccuracy, 1e-5); },
        [&] { change(search.gradient, 2 + oneOf(2)); },
        [&] { change(search.bound, 10); },
        [&] { change(search.normalStep, oneOf(2) == 0 ? 1e-4 : 0.01); },
        [&] { change(optionSettings.start, 1); },
        [&] { change(optionSettings.importanceFactors, false); }};
    changes[oneOf(std::size(changes))]();
  }

  void changeSimulation(AnalysisMethod method) {
    const OptionSettings& options = optionSettings;
    const auto stop = [&](const StopSettings& rule) { change(rule.variation, between(0.03, 0.3)); };
    const auto density = [&] {
      change(options.adjustedMonteCarlo, 2);
      const std::string name = "D" + std::to_string(++densities_);
      ASSERT_EQ(SimulationTest::normal(name, between(-1, 1), between(1, 1.5)), Status::Ok);
      ASSERT_EQ(PIASSD(id_ + (oneOf(2) == 0 ? "A" : "B"), name), Status::Ok) << shown.text();
    };
    const auto strata = [&] {
      change(options.adjustedMonteCarlo, 2);
      const double middle = between(0.2, 0.8);
      const AssignedStrata::Bounds bounds{{0, middle, 1}, {0, between(0.2, 1), between(0.2, 1)}};
      ASSERT_EQ(setPISTRA(id_ + (oneOf(2) == 0 ? "A" : "B"),
                          {AssignedStrata::Kind::Probabilities, true, bounds, {}}),
                Status::Ok)
          << shown.text();
    };
    std::vector<std::function<void()>> changes;
    if (method == AnalysisMethod::MonteCarlo)
      changes = {[&] { stop(options.monteCarlo); }, density, strata};
    if (method == AnalysisMethod::DirectionalSimulation)
      changes = {[&] { stop(options.directional); },
                 [&] { change(options.directions, 2 + oneOf(4)); },
                 [&] { change(options.directionalSearch, 3); },
                 [&] { change(options.directionalStep, 0.3); },
                 [&] { change(options.directionalLimitGivenAs, 1); }};
    if (method == AnalysisMethod::AxisOrthogonalSimulation)
      changes = {[&] { stop(options.axisOrthogonal); },
                 [&] { change(options.axisOrthogonalDensity, 2); },
                 [&] { change(options.axisOrthogonalSearch, 3); }, [&] { changeSearch(); }};
    if (method == AnalysisMethod::DesignPointSimulation)
      changes = {[&] { stop(options.designPoint); },
                 [&] { change(options.adjustedDesignPoint, 2); }, [&] { changeSearch(); }};
    changes[oneOf(static_cast<int>(changes.size()))]();
  }

  // ---- Events

  enum class Shapes { Planes, Any };
  void makeVariables(Shapes shapes) {
    const bool isPlane = shapes == Shapes::Planes;
    variables_ = {isPlane ? normal() : marginal(), isPlane ? normal() : marginal()};
    variables_.isDeviation = !isPlane && oneOf(5) == 0;
    if (variables_.isDeviation) {
      variables_.first = {"Normal", "Mean-StD", {between(-3, 3), 1}};
      variables_.second = {"Lognormal", "Sigma-Mu-Low", {between(0.1, 0.5), between(-1, 1), 0}};
    }
    create("B", variables_.second);
    create("A", variables_.first);
    if (variables_.isDeviation || oneOf(3) > 0) return;
    variables_.correlation = between(-0.7, 0.7);
    ASSERT_EQ(PIASCO({id_ + "A", id_ + "B"}, CorrelationOf::Fractiles, variables_.correlation),
              Status::Ok);
  }
  Marginal marginal() {
    switch (oneOf(5)) {
      case 0:
        return {"Lognormal", "Sigma-Mu-Low", {between(0.1, 0.6), between(-1, 1), 0}};
      case 1:
        return {"Uniform", "Limits", {between(-2, 0), between(1, 3)}};
      case 2:
        return {"Exponential", "Mean-Low", {between(0.5, 3), 0}};
      default:
        return normal();
    }
  }
  Marginal normal() { return {"Normal", "Mean-StD", {between(-3, 3), between(0.3, 2)}}; }
  void create(const std::string& name, const Marginal& variable) {
    InputValues inputs{variable.input.begin(), variable.input.end()};
    if (variables_.isDeviation && name == "A") inputs[1] = id_ + "B";
    ASSERT_EQ(PICRDV(id_ + name, "", variable.family, variable.inputs, inputs), Status::Ok)
        << shown.text();
  }

  // A + h(B), or A*B, is compared with its value at a point that is so far from the medians.
  KnownEvent makeEvent(Shapes which, double distance) {
    const bool isPlane = which == Shapes::Planes;
    struct Shape {
      std::string text;
      double (*ofSecond)(double);
    };
    static const Shape shapes[] = {{"B", [](double b) { return b; }},
                                   {"B**2", [](double b) { return b * b; }},
                                   {"Cos_Radians(B)", [](double b) { return std::cos(b); }}};
    const Shape& shape = shapes[isPlane ? 0 : oneOf(3)];
    const double factor = (oneOf(2) == 0 ? 1 : -1) * between(0.1, 1.5);
    const bool isProduct = isProduct_ =
        !isPlane && variables_.second.value(-30) >= 0 && oneOf(2) == 0;

    const double angle = between(-3.1, 3.1), u = distance * std::cos(angle);
    const double t = distance * std::sin(angle), a = variables_.value(u, t);
    const double b = variables_.second.value(t);
    const double value = isProduct ? a * b : a + factor * shape.ofSecond(b);
    const double threshold = std::round(1e6 * value) / 1e6;

    KnownEvent event{id_ + "E" + std::to_string(++events_), "", {}, {}, oneOf(2) == 0};
    event.margin = [=, variables = variables_](double x, double at) {
      const double first = variables.value(x, at), second = variables.second.value(at);
      return (isProduct ? first * second : first + factor * shape.ofSecond(second)) - threshold;
    };
    event.limit = [=, variables = variables_](double at) {
      const double second = variables.second.value(at);
      return variables.coordinate(
          isProduct ? threshold / second : threshold - factor * shape.ofSecond(second), at);
    };
    event.formula = isProduct ? "A*B" : "A + (" + exactText(factor) + ")*" + shape.text;
    const std::string function = event.name + "F", g = event.name + "G";
    const bool isMargin = oneOf(2) == 0;  // the same event said in another way
    if (isMargin) event.formula = "(" + exactText(threshold) + ") - (" + event.formula + ")";
    EXPECT_EQ(SimulationTest::create(function, {{"A", ""}, {"B", ""}}, event.formula), Status::Ok)
        << event.formula << shown.text();
    EXPECT_EQ(PICRFV(g, "", function, 1, {id_ + "A", id_ + "B"}), Status::Ok) << shown.text();
    const std::string relation = event.isBelow == isMargin ? ">" : "<";
    EXPECT_EQ(PICRSE(event.name, "", g, relation, isMargin ? 0 : threshold), Status::Ok)
        << shown.text();
    event.formula += ' ' + relation + ' ' + exactText(isMargin ? 0 : threshold);
    return event;
  }

  static std::string compound(Question question, std::span<const KnownEvent> events) {
    if (question == Question::Single) return events[0].name;
    const std::string name = events[0].name + "T";
    const EventType type = question == Question::Both  ? EventType::Intersection
                           : question == Question::Any ? EventType::Union
                                                       : EventType::Conditioned;
    EXPECT_EQ(PICRCE(type, name, "", {events[0].name, events[1].name}), Status::Ok);
    return name;
  }

  std::string text(std::span<const KnownEvent> events) const {
    std::string text = id_;
    for (const KnownEvent& each : events) text += ": " + each.formula;
    for (const Marginal* each : {&variables_.first, &variables_.second}) {
      text += ", " + std::string(each->family);
      for (const double input : each->input) text += ' ' + exactText(input);
    }
    if (variables_.isDeviation) text += ", B is the deviation";
    if (variables_.correlation != 0) text += ", correlated " + exactText(variables_.correlation);
    return text + ", changed:" + changed_ + '\n';
  }

  TwoVariables variables_;
  std::mt19937 random_{randomSeed(43)};
  std::string id_, changed_;
  bool isProduct_ = false;
  int number_ = 0, events_ = 0, densities_ = 0;

 private:
  std::vector<std::function<void()>> undo_;
};

TEST_F(RandomSettings, LeaveDesignPointsAsTheyAre) {
  const int models = randomTrials(150, 1000);
  int refused = 0, missed = 0, roughly = 0;
  for (int model = 0; model < models; ++model) {
    startAnew();
    makeVariables(Shapes::Any);
    const KnownEvent event = makeEvent(Shapes::Any, between(0.2, 4));
    const std::vector<StationaryPoint> points = stationaryPoints(event);
    // Nor is there an answer at an edge.
    const auto isSharp = [](const StationaryPoint& each) {
      return each.sharpness() > 0.2 && each.sharpness() < 1000;
    };
    if (points.empty() || !std::ranges::all_of(points, isSharp)) continue;
    for (int i = 1 + oneOf(3); i > 0; --i) changeSearch();
    const int sorm = oneOf(5);
    set(analysisSettings.probability, sorm == 0 ? AnalysisMethod::Form : AnalysisMethod::Sorm);
    if (sorm > 0) change(analysisSettings.probabilitySorm, sorm);
    SCOPED_TRACE(text({&event, 1}));
    const bool isSurface = get(searchSettings.plain.method) == SearchMethod::ResponseSurface;
    const bool isRough = isSurface || get(searchSettings.plain.method) == SearchMethod::Rfcir;
    if (run(event.name) != Status::Ok) {  // with a reason, such as steps that don't settle
      EXPECT_NE(shown.text().find("aborted"), std::string::npos);
      refused += !isRough && !wasTold("curved too much");
      continue;
    }
    const StoredPart part = currentResult().ofMethod();
    const double index = part.value(item::betaForm).value_or(NAN);
    const auto found = std::ranges::min_element(
        points, {}, [&](const StationaryPoint& each) { return std::abs(each.index - index); });
    missed += found != points.begin();
    // A surface that doesn't fit everywhere can end beside the point.
    const double beside = std::abs(index - found->index) / (1 + std::abs(index));
    roughly += isSurface && beside > 0.03;
    EXPECT_LT(beside, isSurface ? 0.3 : 0.005) << index << " for " << found->index;
    // The diagonal tells everything only where no term mixes both coordinates. A point that is not
    // exact has another curvature.
    const bool isMixed = variables_.isDeviation || variables_.correlation != 0 || isProduct_;
    if (sorm == 0 || (sorm == 2 && isMixed) || isSurface) continue;
    const double second = part.value(item::probabilitySorm).value_or(NAN);
    const double expected = sorm == 4   ? found->asymptotic()
                            : sorm == 3 ? expanded(event, *found)
                                        : found->parabolic();
    const double rarer = std::min(expected, 1 - expected);
    EXPECT_NEAR(second, expected, 0.05 / std::min(1.0, found->sharpness()) * rarer)
        << "SORM " << sorm << ", index " << index << ", curvature " << found->curvature;
  }
  EXPECT_LE(refused, models / 100);
  EXPECT_LT(missed, models / 50);
  EXPECT_LE(roughly, models / 100);
}

TEST_F(RandomSettings, LeaveSystemsOfPlanesRight) {
  for (int model = 0; model < randomTrials(60, 1000); ++model) {
    startAnew();
    makeVariables(Shapes::Planes);
    const std::vector<KnownEvent> events{makeEvent(Shapes::Planes, between(0.2, 3)),
                                         makeEvent(Shapes::Planes, between(0.2, 3))};
    const auto question = Question(1 + oneOf(3));
    const double exact = probabilityOf(question, events);
    if (exact < 1e-9 || exact > 1 - 1e-9) continue;
    for (int i = oneOf(3); i > 0; --i) changeSearch();
    if (oneOf(3) == 0) change(optionSettings.unionBounds, true);
    const bool isSorm = oneOf(2) == 0;
    set(analysisSettings.probability, isSorm ? AnalysisMethod::Sorm : AnalysisMethod::Form);
    SCOPED_TRACE(text(events));
    if (run(compound(question, events)) != Status::Ok) {
      EXPECT_TRUE(wasTold("method is not available")) << shown.text();
      continue;
    }
    const StoredPart part = currentResult().ofMethod();
    const auto lower = part.value(item::probabilityLower),
               upper = part.value(item::probabilityUpper);
    if (lower && upper) {
      EXPECT_LT(*lower, exact * 1.02);
      EXPECT_GT(*upper, exact * 0.98);
      continue;
    }
    const auto found = part.value(isSorm ? item::probabilitySorm : item::probabilityForm);
    EXPECT_NEAR(found.value_or(NAN), exact, 0.02 * exact)
        << "question " << int(question) << shown.text();
  }
}

TEST_F(RandomSettings, LeaveSimulationsRight) {
  struct Method {
    AnalysisMethod method;
    const StopSettings& stop;
  };
  constexpr Method methods[] = {
      {AnalysisMethod::MonteCarlo, optionSettings.monteCarlo},
      {AnalysisMethod::DirectionalSimulation, optionSettings.directional},
      {AnalysisMethod::AxisOrthogonalSimulation, optionSettings.axisOrthogonal},
      {AnalysisMethod::DesignPointSimulation, optionSettings.designPoint}};
  const int models = randomTrials(100, 1000);
  int refused = 0;
  for (int model = 0; model < models; ++model) {
    startAnew();
    const auto& [method, stop] = methods[model % 4];
    const auto question = model % 4 < 2 ? Question(oneOf(4)) : Question::Single;
    makeVariables(Shapes::Any);
    std::vector<KnownEvent> events;
    double exact = 0;
    while (!(exact > 0.02 && exact < 0.98)) {
      events = {makeEvent(Shapes::Any, between(0.2, 2))};
      if (question != Question::Single) events.push_back(makeEvent(Shapes::Any, between(0.2, 1)));
      exact = probabilityOf(question, events);
    }
    choose(method, stop.maxSamples, 2000);
    set(optionSettings.seedOption, OptionSettings::Seeds::Specified);
    set(optionSettings.seeds[0], 1 + oneOf(1 << 30));
    for (int i = 1 + oneOf(3); i > 0; --i) changeSimulation(method);
    SCOPED_TRACE(text(events));
    if (run(compound(question, events)) != Status::Ok) {
      ++refused;
      continue;
    }
    // One that may end early is as good as it was asked to be.
    const double wanted = std::max(get(stop.variation) * exact, deviation());
    // Around one design point there are few samples, or none, of what lies around others.
    const bool canMiss = method == AnalysisMethod::DesignPointSimulation &&
                         stationaryPoints(events[0]).size() > 1 &&
                         events[0].happensAtMedians() == (probability() > exact);
    if (canMiss) continue;
    EXPECT_NEAR(probability(), exact, 5 * wanted + 0.005 * exact)
        << "question " << int(question) << ", deviation " << deviation() << shown.text();
  }
  EXPECT_LT(refused, models / 20);
}

}  // namespace
}  // namespace korvelt
