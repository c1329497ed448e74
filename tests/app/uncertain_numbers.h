// A weld whose numbers are uncertain in every way that there is: by levels, deviations and
// coefficients of variation, with all families, correlations, variables and functions of the
// engineer's own. The fixture gives them to the program and knows for itself what they mean.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <map>
#include <random>
#include <string>
#include <vector>

#include "app/limitstates/library.h"
#include "app/model.h"
#include "app/parameters/definitions.h"
#include "app/parameters/service_life.h"
#include "app/parameters/values.h"
#include "app/tables/fatigue_points.h"
#include "base/messages.h"
#include "distributions/tables.h"
#include "engine/objects/correlations.h"
#include "engine/objects/life.h"
#include "engine/objects/variables.h"
#include "numerics/linear_systems.h"
#include "support/shown_messages.h"
#include "support/temporary_folder.h"

namespace korvelt {

class UncertainNumbers : public testing::Test {
 protected:
  explicit UncertainNumbers(const ServiceLife& life) {
    fileFunctionLibrary();
    EXPECT_EQ(KRVOPN("", "points", ModelStatus::IsNew), Status::Ok);
    EXPECT_EQ(setCMNLIF(life), Status::Ok);
  }

  // ---- Random choices
  double between(double low, double high) {
    return std::uniform_real_distribution<double>(low, high)(random);
  }
  bool chance(double probability) { return between(0, 1) < probability; }
  template <class All>
  auto oneOf(const All& all) {
    return all[std::uniform_int_distribution<std::size_t>(0, std::size(all) - 1)(random)];
  }
  // Models keep such numbers as they are.
  static double rounded(double number) {
    char text[32];
    std::snprintf(text, sizeof text, "%.4g", number);
    return std::stod(text);
  }

  // ---- The numbers of the weld. Each has a place where the physics want it.

  // With this probability it is uncertain: by about so much.
  template <const AppTable& table>
  void number(std::string_view parameter, double& place, double mean, double deviation = 0,
              double probability = 0.3) {
    place = mean = rounded(mean);
    ASSERT_EQ(table.setValue(recordIn<table>(), parameter, mean), Status::Ok) << shown.text();
    const int value = table.value(recordIn<table>(), parameter);
    told += " " + std::string(parameter) + "=" + textOf(mean);
    if (deviation > 0 && chance(probability)) {
      makeUncertain(value, place, mean, deviation * between(0.5, 1.5), Variables::Anyones);
    } else if (SDVVAL(value).uncertainty != Uncertainty::None) {
      EXPECT_EQ(setSDVVAL(value, Uncertainty::None), Status::Ok);
    }
  }

  enum class Variables { Anyones, TheProgramsOwn };
  void makeUncertain(int value, double& place, double mean, double about, Variables variables);

  // One that the program makes uncertain by itself: it has a normal distribution.
  void isNormal(double& place, const std::string& variable, double mean, double deviation) {
    const Shape shape{family::normal, sequence::meanDeviation, {mean, deviation}};
    numbers_.push_back({&place, {add(variable, shape)}});
  }

  // The program has copied a number and what is uncertain about it, for a variable of its own. One
  // of the engineer's own stands for both.
  void copyNumber(const double& from, double& to, const std::string& variable);
  // After all copies of one weld: these depend on each other as the numbers do.
  void correlateCopies();

  void correlateSome();

  // What the numbers are where their sources have these normal scores.
  void setNumbers(std::span<const double> scores) const;

  Matrix correlationsOfScores() const;  // what is above the diagonal, and that
  // R with R'R the correlations of the scores.
  Matrix factorOfCorrelations() const;

  // Leaves the model as it was before the last weld.
  void forgetWeld();

  struct Source {
    std::string variable;  // of the engine
    Distribution distribution;
  };
  std::vector<Source> sources;

  std::mt19937 random;
  Record<fatiguePoints> point;
  std::string told;  // all about the weld, for whoever looks into it

  TemporaryFolder folder;
  ShownMessages shown;

 private:
  // The input of a distribution with this mean and deviation.
  struct Shape {
    int family, sequence;
    std::vector<double> input;
    Bounds bounds = {};
    bool isKnown = false;  // the deviation follows from the mean and the bounds
  };
  static Shape shapeOf(int family, double mean, double deviation);

  template <const AppTable& table>
  int recordIn() const {
    return &table == &fatiguePoints ? static_cast<int>(point) : table.of(point);
  }
  static std::string textOf(double number) {
    char text[32];
    std::snprintf(text, sizeof text, "%.6g", number);
    return text;
  }
  std::size_t createVariable(const std::string& name, const Shape& shape);
  std::size_t add(const std::string& variable, const Shape& shape);

  // The product of some sources.
  struct Number {
    double* place;
    std::vector<std::size_t> sources;
  };
  struct Correlation {
    std::size_t first, second;  // in this order
    double ofScores;
  };
  std::vector<Number> numbers_;
  std::vector<Correlation> correlations_;
  std::map<std::size_t, std::size_t> copies_;         // of sources, for one weld
  std::vector<std::string> variables_;                // of the engineer's own
  std::map<int, ParameterDistribution> definitions_;  // as they were
};

inline UncertainNumbers::Shape UncertainNumbers::shapeOf(int family, double mean,
                                                         double deviation) {
  using namespace korvelt::family;
  const auto above = [&](double lowest) { return mean > 0 ? std::max(0.0, lowest) : lowest; };
  const auto isKnownFrom = [&](double deviationsBelow) -> Shape {
    const double low = above(rounded(mean - deviationsBelow * deviation));
    return {family, sequence::meanLow, {mean, low}, {.lower = low, .upper = {}}, true};
  };
  const double low = mean > 0 && mean < 10 * deviation ? 0 : rounded(mean - 4 * deviation),
               high = rounded(mean + 5 * deviation);
  switch (family) {
    case normal:
    case gumbel:
      return {family, sequence::meanDeviation, {mean, deviation}};
    case beta:
      return {family, sequence::meanDeviationLimits, {mean, deviation, low, high}, {low, high}};
    case triangle: {
      const double from = above(rounded(mean - 2 * deviation)),
                   to = rounded(mean + 1.4 * (mean - from));
      return {family, sequence::lowMeanUpper, {from, mean, to}, {from, to}, true};
    }
    case exponential:
      return isKnownFrom(1);
    case rayleigh:
      return isKnownFrom(1.913);
    case maxwell:
      return isKnownFrom(2.37);
    case oneSidedNormal:
      return isKnownFrom(1.3236);
    default:
      return {
          family, sequence::meanDeviationLow, {mean, deviation, low}, {.lower = low, .upper = {}}};
  }
}

inline void UncertainNumbers::makeUncertain(int value, double& place, double mean, double about,
                                            Variables variables) {
  using enum Uncertainty;
  using namespace korvelt::family;
  static constexpr std::array families{normal,   normal,      normal,   lognormal, lognormal,
                                       gumbel,   weibull,     gamma,    beta,      inverseGauss,
                                       triangle, exponential, rayleigh, maxwell,   oneSidedNormal};
  const int definition = definitionOf(value);
  const UncertaintyLevels levels = SDPDIS(definition).levels;
  const bool isLogarithm = mean < -20;  // of which nobody means a tenth
  const Uncertainty way =
      isLogarithm ? oneOf(std::array{Low, Deviation, Deviation, Cov})
      : variables == Variables::TheProgramsOwn
          ? oneOf(std::array{Low, Medium, High, Deviation, Cov})
          : oneOf(std::array{Low, Medium, High, Deviation, Deviation, Cov, Variable});

  const double cov = rounded(about / std::abs(mean));
  double deviation = way == Cov ? cov * std::abs(mean) : rounded(about);
  if (way == Low || way == Medium || way == High) {
    const int level = static_cast<int>(way) - static_cast<int>(Low);
    deviation = std::max(levels.deviation[level], levels.cov[level] * std::abs(mean));
  }
  const Shape shape = shapeOf(oneOf(families), mean, deviation);

  if (way == Variable) {
    std::string name = "Own" + std::to_string(sources.size());
    Number number{&place, {createVariable(name, shape)}};
    // Searches keep variables where a number has a meaning, but not a function of them.
    const bool isOftenBelow0 = mean > 0 && mean < 3 * deviation && !shape.bounds.lower;
    if (chance(0.5) && !isOftenBelow0) {  // a function of two
      const std::string factor = "Factor" + std::to_string(sources.size()),
                        product = "Product" + std::to_string(sources.size());
      number.sources.push_back(createVariable(factor, shapeOf(lognormal, 1, 0.1)));
      ASSERT_EQ(PICRFV(product, "", "Product", 1, {name, factor}), Status::Ok);
      variables_.push_back(name = product);
    }
    ASSERT_EQ(assignVariable(value, name), Status::Ok) << shown.text();
    numbers_.push_back(std::move(number));
    return;
  }

  definitions_.try_emplace(definition, SDPDIS(definition));
  ASSERT_EQ(setSDPDIS(definition, {shape.family, shape.bounds, levels}), Status::Ok)
      << shown.text();
  ASSERT_EQ(SDPUPV(definition), Status::Ok) << shown.text();
  const Status status = shape.isKnown      ? setSDVVAL(value, Known)
                        : way == Deviation ? setSDVVAL(value, way, deviation)
                        : way == Cov       ? setSDVVAL(value, way, cov)
                                           : setSDVVAL(value, way);
  ASSERT_EQ(status, Status::Ok) << shown.text();
  numbers_.push_back({&place, {add(SDVTXT(value, ValueText::EngineVariable), shape)}});
}

inline std::size_t UncertainNumbers::createVariable(const std::string& name, const Shape& shape) {
  EXPECT_EQ(PICRDV(name, "", DISNAM(shape.family), DISNAM(shape.sequence),
                   {shape.input.begin(), shape.input.end()}),
            Status::Ok)
      << shown.text();
  variables_.push_back(name);
  return add(name, shape);
}

inline std::size_t UncertainNumbers::add(const std::string& variable, const Shape& shape) {
  Source& made = sources.emplace_back(variable);
  EXPECT_EQ(DISPAR(shape.family, shape.sequence, shape.input, made.distribution), Status::Ok)
      << told;
  told += "~" + std::string(DISNAM(shape.family)) + "(";
  for (const double each : shape.input) told += " " + textOf(each);
  told += " )";
  return sources.size() - 1;
}

inline void UncertainNumbers::copyNumber(const double& from, double& to,
                                         const std::string& variable) {
  const auto number = std::ranges::find(numbers_, &from, &Number::place);
  if (number == numbers_.end()) return;
  Number copy{&to, number->sources};
  if (std::ranges::count(variables_, sources[copy.sources[0]].variable) == 0) {
    copy.sources = {sources.size()};
    copies_[number->sources[0]] = sources.size();
    sources.push_back({variable, sources[number->sources[0]].distribution});
  }
  numbers_.push_back(std::move(copy));
}

inline void UncertainNumbers::correlateCopies() {
  for (std::size_t i = 0, entered = correlations_.size(); i < entered; ++i) {
    const auto [first, second, ofScores] = correlations_[i];
    if (!copies_.contains(first) || !copies_.contains(second)) continue;
    const auto [one, other] = std::minmax(copies_[first], copies_[second]);
    correlations_.push_back({one, other, ofScores});
  }
  copies_.clear();
}

inline void UncertainNumbers::correlateSome() {
  for (std::size_t i = 1; i < sources.size(); ++i) {
    if (!chance(0.25)) continue;
    const std::size_t other = std::uniform_int_distribution<std::size_t>(0, i - 1)(random);
    const Source &a = sources[i], &b = sources[other];
    const CorrelationOf entered =
        oneOf(std::array{CorrelationOf::Values, CorrelationOf::Fractiles});
    const double coefficient = rounded(between(-0.6, 0.6));
    double ofScores = coefficient;
    const bool isPossible = entered == CorrelationOf::Fractiles ||
                            DISCOR(CorrelationOf::Fractiles, a.distribution, b.distribution,
                                   coefficient, ofScores) == Status::Ok;
    MSGCLR();
    if (!isPossible) continue;
    correlations_.push_back({other, i, ofScores});
    if (Matrix all = correlationsOfScores(); DPOFA(all) != 0) {  // too many with the same one
      correlations_.pop_back();
      continue;
    }
    EXPECT_EQ(PIASCO({a.variable, b.variable}, entered, coefficient), Status::Ok) << shown.text();
    told += " " + a.variable + "*" + b.variable + "=" + textOf(ofScores);
  }
}

inline void UncertainNumbers::setNumbers(std::span<const double> scores) const {
  for (const auto& [place, product] : numbers_) {
    *place = 1;
    for (const std::size_t i : product) {
      double x = notANumber;
      (void)DISVTZ(sources[i].distribution, scores[i], x, Report::Off);
      *place *= x;
    }
  }
}

inline Matrix UncertainNumbers::correlationsOfScores() const {
  Matrix all = Matrix::identity(static_cast<int>(sources.size()));
  for (const auto& [first, second, ofScores] : correlations_)
    all(static_cast<int>(first), static_cast<int>(second)) = ofScores;
  return all;
}

inline Matrix UncertainNumbers::factorOfCorrelations() const {
  Matrix factor = correlationsOfScores();
  EXPECT_EQ(DPOFA(factor), 0);
  return factor;
}

inline void UncertainNumbers::forgetWeld() {
  if (point != noRecord) {
    ASSERT_EQ(FAPDEL(point), Status::Ok) << shown.text();
  }
  for (; !variables_.empty(); variables_.pop_back())
    PDDERE(ModelObject::Variable, PDFIRE(ModelObject::Variable, variables_.back()));
  for (const auto& [definition, distribution] : definitions_)
    ASSERT_EQ(setSDPDIS(definition, distribution), Status::Ok);
  definitions_.clear();
  numbers_.clear();
  correlations_.clear();
  sources.clear();
  told.clear();
  shown.clear();
}

}  // namespace korvelt
