// Whole runs on random limit states whose index and sensitivities have closed forms: few and many
// variables, in all units, with the origin on both sides.
#include <cmath>
#include <random>

#include "base/numbers.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"
#include "engine/driver/run.h"
#include "engine/objects/objects_fixture.h"
#include "engine/results/queries.h"
#include "support/random_trials.h"

namespace korvelt {
namespace {

class RandomModels : public ObjectTest {
 protected:
  void SetUp() override {
    ObjectTest::SetUp();
    set(analysisSettings.sensitiveTo, AnalysisOptions::Inputs::All);  // by all parameters
  }

  // Sensitivities by deviations are as exact as the design point.
  static void searchClosely() { set(searchSettings.plain.sqpalAccuracy, 1e-8); }

  double between(double low, double high) {
    return std::uniform_real_distribution(low, high)(random);
  }
  // Formulas take numbers of at most 16 characters.
  static double rounded(double value) { return std::round(1000 * value) / 1000; }
  bool toss() { return between(0, 1) < 0.5; }

  // Models with each of these numbers of variables in each unit, as often as it takes.
  template <class Make>
  static void forEach(const std::vector<int>& counts, const std::vector<double>& units,
                      Make&& make) {
    const int all = static_cast<int>(counts.size() * units.size());
    for (int i = 0; i < randomTrials(all, 1000); ++i)
      make(counts[i / units.size() % counts.size()], units[i % units.size()]);
  }

  // New names for each model, which all stay in the same file.
  void next(int variables) {
    ++number;
    shown.clear();
    names.clear();
    for (int i = 0; i < variables; ++i)
      names.push_back("M" + std::to_string(number) + "X" + std::to_string(i));
  }

  // G, a formula in variables that it calls X0, X1, ..., is compared with a threshold.
  void run(const std::string& formula, bool below, double threshold) {
    const std::string function = "F" + std::to_string(number), g = "G" + std::to_string(number);
    std::vector<FunctionLabel> arguments;
    for (std::size_t i = 0; i < names.size(); ++i)
      arguments.push_back({"X" + std::to_string(i), ""});
    ASSERT_EQ(create(function, arguments, formula), Status::Ok) << shown.text();
    ASSERT_EQ(PICRFV(g, "", function, 1, {names.begin(), names.end()}), Status::Ok) << shown.text();
    const AnalysedObject event{ModelObject::Variable, g, below ? "<" : ">", exactText(threshold)};
    EXPECT_EQ(PIRUN({.object = event}), Status::Ok) << formula << '\n' << shown.text();
  }

  void expectIndex(double exact) const {
    EXPECT_NEAR(currentResult().ofMethod().value(item::betaForm).value_or(std::nan("")), exact,
                1e-3)
        << "model " << number << '\n'
        << shown.text();
  }

  // The first inputs of all variables, then the second ones.
  void expectSensitivities(const std::vector<double>& first, const std::vector<double>& second) {
    const std::vector<std::string> variables =
        currentResult().common().values(item::sensitivityVariable);
    const std::vector<double> found = currentResult().ofMethod().values(item::sensitivityBeta);
    ASSERT_EQ(found.size(), variables.size());
    double largest = 0;
    for (const auto* each : {&first, &second})
      for (const double value : *each) largest = std::max(largest, std::abs(value));
    for (std::size_t k = 0; k < names.size(); ++k) {
      const auto place = std::ranges::find(variables, names[k]) - variables.begin();
      ASSERT_LT(place + 1, std::ssize(variables)) << names[k];
      EXPECT_NEAR(found[place], first[k], 1e-3 * largest) << "model " << number << ", " << names[k];
      EXPECT_NEAR(found[place + 1], second[k], 1e-3 * largest)
          << "model " << number << ", " << names[k];
    }
  }

  std::mt19937 random{randomSeed(11)};
  int number = 0;
  std::vector<std::string> names;
};

TEST_F(RandomModels, AreSolvedWhenPlane) {
  searchClosely();
  forEach({1, 2, 3, 5, 12, 30}, {1e-12, 1e-3, 1.0, 1e12}, [&](int count, double unit) {
    next(count);
    std::vector<double> factors, deviations;
    std::string formula;
    double centre = 0;
    for (const std::string& name : names) {
      const double mean = between(-5, 5) * unit;
      deviations.push_back(between(0.2, 2) * unit);
      factors.push_back(rounded(between(0.3, 2)) * (toss() ? 1 : -1));
      centre += factors.back() * mean;
      formula += (formula.empty() ? "" : " + ") + ("(" + exactText(factors.back())) + ")*X" +
                 std::to_string(factors.size() - 1);
      ASSERT_EQ(normal(name, mean, deviations.back()), Status::Ok) << shown.text();
    }
    // The first two may be correlated.
    const double correlation = count > 1 && toss() ? between(-0.8, 0.8) : 0;
    if (correlation != 0) {
      ASSERT_EQ(PIASCO({names[0], names[1]}, CorrelationOf::Fractiles, correlation), Status::Ok);
    }
    std::vector<double> shares;  // of the variance
    double variance = 0;
    for (int i = 0; i < count; ++i) {
      const double own = factors[i] * deviations[i];
      const double other = i < 2 && count > 1 ? factors[1 - i] * deviations[1 - i] : 0;
      shares.push_back(own * (own + correlation * other));
      variance += shares.back();
    }
    const double deviation = std::sqrt(variance), index = between(-6, 6);
    const bool below = toss();
    const double side = below ? 1 : -1;
    run(formula, below, centre - side * index * deviation);
    expectIndex(index);
    std::vector<double> byMean, byDeviation;
    for (int i = 0; i < count; ++i) {
      byMean.push_back(side * factors[i] / deviation);
      byDeviation.push_back(-index * shares[i] / variance / deviations[i]);
    }
    expectSensitivities(byMean, byDeviation);
  });
}

// The product of lognormal variables is lognormal.
TEST_F(RandomModels, AreSolvedWhenProducts) {
  searchClosely();
  forEach({1, 2, 4, 10, 20}, {1e-12, 1.0, 1e12}, [&](int count, double unit) {
    next(count);
    std::vector<double> sigmas;
    std::string formula;
    double mu = 0, variance = 0;
    for (const std::string& name : names) {
      const double own = between(-1, 1) + (sigmas.empty() ? std::log(unit) : 0);
      sigmas.push_back(between(0.05, 0.4));
      mu += own;
      variance += sigmas.back() * sigmas.back();
      formula += (formula.empty() ? "X" : "*X") + std::to_string(sigmas.size() - 1);
      ASSERT_EQ(PICRDV(name, "", "Lognormal", "Sigma-Mu-Low", {sigmas.back(), own, 0}), Status::Ok);
    }
    const double deviation = std::sqrt(variance), index = between(-5, 5);
    const bool below = toss();
    const double side = below ? 1 : -1;
    run(formula, below, std::exp(mu - side * index * deviation));
    expectIndex(index);
    std::vector<double> bySigma;
    for (const double sigma : sigmas) bySigma.push_back(-index * sigma / variance);
    expectSensitivities(bySigma, std::vector<double>(sigmas.size(), side / deviation));
  });
}

// A paraboloid whose apex is the point nearest to the origin, or that is open towards it.
TEST_F(RandomModels, AreSolvedWhenCurved) {
  searchClosely();
  forEach({2, 3, 8, 20}, {1e-12, 1.0, 1e12}, [&](int count, double unit) {
    next(count);
    for (const std::string& name : names) ASSERT_EQ(normal(name, 0, unit), Status::Ok);
    const double index = between(1, 5), bend = rounded(between(-0.05, 0.15));
    std::string squares;
    for (int i = 1; i < count; ++i) squares += " + X" + std::to_string(i) + "**2";
    run("(" + exactText(bend) + ")/" + exactText(unit) + "*(0" + squares + ") - X0", true,
        -index * unit);
    expectIndex(index);
  });
}

}  // namespace
}  // namespace korvelt
