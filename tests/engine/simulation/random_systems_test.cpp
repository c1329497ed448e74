// Simulations along lines, of random systems: with bands, ellipses and counts, whatever lies within
// a step. The true probability is a sum over a fine grid.
#include <cmath>
#include <functional>
#include <numbers>
#include <random>

#include "base/messages.h"
#include "distributions/standard_normal.h"
#include "engine/basis/option_settings.h"
#include "engine/simulation/simulation_fixture.h"
#include "support/random_trials.h"

namespace korvelt {
namespace {

struct RandomEvent {
  std::string name, text;
  std::function<bool(double a, double b)> happens;
};

class RandomSystems : public SimulationTest {
 protected:
  void SetUp() override {
    SimulationTest::SetUp();
    for (const char* name : {"X", "Y"}) ASSERT_EQ(normal(name, 0, 1), Status::Ok);
    ASSERT_EQ(PICRDV("N", "", "Poisson", "Mean", {2}), Status::Ok) << shown.text();
  }

  // Three decimals, so that the formula has the same number.
  double uniform(double from, double to) {
    return std::round(1000 * std::uniform_real_distribution(from, to)(generator_)) / 1000;
  }
  int choose(int count) { return std::uniform_int_distribution(0, count - 1)(generator_); }

  // Beyond a bent line, within a band or within an ellipse, or outside of it.
  RandomEvent single() {
    const double a = uniform(-1, 1), b = uniform(0.2, 1), c = uniform(-1, 3);
    const double width = uniform(0.05, 1), bend = uniform(-0.3, 0.3);
    const auto text = [](double value) { return '(' + std::to_string(value) + ')'; };
    RandomEvent event;
    switch (choose(3)) {
      case 0:
        event.text = text(a) + "*A + " + text(b) + "*B - " + text(c) + " + " + text(bend) + "*A**2";
        event.happens = [=](double x, double y) { return a * x + b * y - c + bend * x * x > 0; };
        break;
      case 1:
        event.text =
            text(width) + " - ABS(" + text(a) + "*A + " + text(b) + "*B - " + text(c) + ')';
        event.happens = [=](double x, double y) { return std::abs(a * x + b * y - c) < width; };
        break;
      default:
        event.text = text(width) + " - (A - " + text(a) + ")**2 - 0.25*(B - " + text(c) + ")**2";
        event.happens = [=](double x, double y) {
          return (x - a) * (x - a) + 0.25 * (y - c) * (y - c) < width;
        };
    }
    const std::string number = std::to_string(++made_);
    event.name = "E" + number;
    EXPECT_EQ(create("F" + number, {{"A", ""}, {"B", ""}}, event.text), Status::Ok) << shown.text();
    EXPECT_EQ(PICRFV("G" + number, "", "F" + number, 1, {"X", hasCount_ ? "N" : "Y"}), Status::Ok);
    const bool isOutside = choose(3) == 0;
    EXPECT_EQ(PICRSE(event.name, "", "G" + number, isOutside ? "<" : ">", 0), Status::Ok);
    if (isOutside) {
      event.text = "NOT " + event.text;
      event.happens = [=, inside = event.happens](double x, double y) { return !inside(x, y); };
    }
    return event;
  }

  RandomEvent compound(int depth) {
    const int kind = depth > 0 ? choose(3) : 0;
    if (kind == 0) return single();
    const bool isUnion = kind == 1;
    const RandomEvent one = compound(depth - 1), other = compound(depth - 1);
    const std::string name = "C" + std::to_string(++made_);
    const EventType type = isUnion ? EventType::Union : EventType::Intersection;
    EXPECT_EQ(PICRCE(type, name, "", {one.name, other.name}), Status::Ok) << shown.text();
    return {name, '[' + one.text + (isUnion ? "] OR [" : "] AND [") + other.text + ']',
            [=](double x, double y) {
              return isUnion ? one.happens(x, y) || other.happens(x, y)
                             : one.happens(x, y) && other.happens(x, y);
            }};
  }

  double exact(const RandomEvent& event, const RandomEvent& condition) const {
    constexpr int rings = 400, angles = 720;
    constexpr double width = 7.0 / rings;
    double both = 0, trials = 0;
    for (int i = 0; i < rings; ++i) {
      const double r = (i + 0.5) * width;
      const double share = std::exp(-0.5 * std::pow(i * width, 2)) * -std::expm1(-r * width);
      for (int j = 0; j < angles; ++j) {
        const double angle = (j + 0.618 * i) * 2 * std::numbers::pi / angles;
        const double x = r * std::cos(angle), v = r * std::sin(angle), y = hasCount_ ? count(v) : v;
        if (!condition.happens(x, y)) continue;
        trials += share;
        if (event.happens(x, y)) both += share;
      }
    }
    return both / trials;
  }

  // The value of N at this fractile.
  static double count(double fractile) {
    static const std::vector<double> steps = [] {
      std::vector<double> rises;
      double probability = std::exp(-2.0), sum = 0, at = 0;
      for (int n = 1; DISNIP(sum += probability, at) == Status::Ok && n < 20; ++n) {
        rises.push_back(at);
        probability *= 2.0 / n;
      }
      return rises;
    }();
    return static_cast<double>(std::ranges::lower_bound(steps, fractile) - steps.begin());
  }

  // Over some seeds, as one simulation of a few samples says little about its own deviation.
  void expectGood(const std::string& name, double p, const std::string& text) {
    constexpr int seeds = 8;
    double sum = 0, variance = 0;
    for (int i = 1; i <= seeds; ++i) {
      set(optionSettings.seedOption, OptionSettings::Seeds::Specified);
      set(optionSettings.seeds[0], 1234567 * i);
      const HiddenMessages quiet(Hidden::All);
      ASSERT_EQ(run(name), Status::Ok) << text << shown.text();
      sum += probability();
      if (std::isfinite(deviation())) variance += deviation() * deviation();
    }
    constexpr double sliver = 1e-4;  // which the exact value may miss
    EXPECT_NEAR(sum / seeds, p, 6 * std::sqrt(variance) / seeds + 0.01 * p + sliver) << text;
  }

  std::mt19937 generator_{randomSeed(7)};
  bool hasCount_ = false;  // N stands in the place of Y
  int made_ = 0;
};

TEST_F(RandomSystems, ByDirections) {
  SimulationTest::choose(AnalysisMethod::DirectionalSimulation,
                         optionSettings.directional.maxSamples, 100);
  for (int i = 0; i < randomTrials(15, 1000); ++i) {
    hasCount_ = i % 3 == 2;
    const RandomEvent event = compound(2);
    if (i % 2 == 0) {
      const RandomEvent always{"", "", [](double, double) { return true; }};
      expectGood(event.name, exact(event, always), event.text);
      continue;
    }
    const RandomEvent condition = single();
    const double p = exact(event, condition);
    if (std::isnan(p)) continue;  // the condition never happens
    const std::string name = "GIVEN" + std::to_string(i);
    ASSERT_EQ(PICRCE(EventType::Conditioned, name, "", {event.name, condition.name}), Status::Ok);
    expectGood(name, p, event.text + " GIVEN " + condition.text);
  }
}

}  // namespace
}  // namespace korvelt
