// Distributions as curves: of variables, and of the current result.
#include <algorithm>
#include <array>

#include "base/refusal.h"
#include "base/text.h"
#include "database/standard_settings.h"
#include "distributions/numbers.h"
#include "distributions/tables.h"
#include "engine/objects/values.h"
#include "engine/results/queries.h"
#include "enginedesk/reports/distribution_curve.h"
#include "enginedesk/reports/graph_texts.h"
#include "enginedesk/reports/result_displays.h"
#include "enginedesk/reports/simulated_values.h"

namespace korvelt {
namespace {

using Form = DistributionForm;

bool isCalled(std::string_view name, std::string_view special) { return CsEqualNc(name, special); }

// What the display is about.
struct Subject {
  Form form;
  int coordinate = 1;  // of the analysed object, from 1
  std::string name;    // of the object or its coordinate
  const StoredResult& result;
  std::string abscissa = {};  // what its values are
};

// ---- Curves of the current result

std::optional<ShownCurve> empiricalCurve(const Subject& subject) {
  const std::vector<double> samples =
      valuesOf(subject.result.ofMethod(), item::sortedSimulations, subject.coordinate);
  if (samples.empty()) {
    say(Level::Note, "It is not possible to plot empirical distribution");
    return {};
  }
  if (subject.form == Form::Density && get(graphSettings.histogramColumns) > mostColumns)
    say(Level::Note, "Too many bars requested in histogram. Max", mostColumns,
        "bars allowed(and used).");
  ShownCurve curve = RPSSPD(subject.form, samples);
  curve.name = "Simulation of " + subject.name;
  return curve;
}

std::optional<ShownCurve> meanValueFormCurve(const Subject& subject) {
  if (subject.form == Form::Density) {
    say(Level::Note, "Cannot display density for Mean Value FORM");
    return {};
  }
  const StoredPart part = subject.result.ofMethod();
  ShownCurve curve{.name = "M-V-FORM result for " + subject.name,
                   .x = part.values(item::fractiles),
                   .y = part.values(item::probabilities)};
  const std::size_t points = std::min(curve.x.size(), curve.y.size());
  if (points == 0) {
    say(Level::Note, "Mean Value FORM result has not been calculated");
    return {};
  }
  curve.x.resize(points);
  curve.y.resize(points);
  if (subject.form == Form::Complement)
    for (double& probability : curve.y) probability = 1 - probability;
  return curve;
}

using Moments = std::vector<std::optional<double>>;

// Mean, standard deviation, skewness and kurtosis of the samples.
Moments sampleMoments(const Subject& subject) {
  const StoredPart part = subject.result.ofMethod();
  Moments moments;
  for (const auto* each : {&item::mean, &item::deviation, &item::skewness, &item::kurtosis})
    moments.push_back(part.value(*each, subject.coordinate));
  return moments;
}

// A family with the moments of the samples.
std::optional<Distribution> fitToSamples(const Subject& subject, std::string_view name) {
  const bool isNormal = isCalled(name, shownDistribution::normalFit);
  std::vector<double> input;
  const std::size_t needed = isNormal ? 2 : 4;
  for (const std::optional<double>& moment : sampleMoments(subject)) {
    if (!moment || input.size() == needed) break;
    input.push_back(*moment);
  }
  Distribution distribution;
  const bool isMade =
      input.size() == needed && DISPAR(isNormal ? family::normal : family::hermite,
                                       isNormal ? sequence::meanDeviation : sequence::moments,
                                       input, distribution, Report::Off) == Status::Ok;
  if (isMade) return distribution;
  say(Level::Note, "The simulated moments do not allow a", name);
  return {};
}

// ---- Texts

std::vector<std::string> momentTexts(const Subject& subject) {
  constexpr std::string_view labels[] = {"Mean", "Standard Dev", "Skewness", "Kurtosis:"};
  std::vector<std::string> texts;
  for (const std::optional<double>& moment : sampleMoments(subject)) {
    if (!moment) break;
    texts.push_back(labelledText(labels[texts.size()], *moment));
  }
  return texts;
}

std::string mainTitle(Form form, bool isEmpirical, const std::string& onlyVariable,
                      std::size_t curves) {
  constexpr std::array<std::string_view, 3> functions{"Density function", "Distribution function",
                                                      "Complementary distribution function"};
  constexpr std::array<std::string_view, 3> samples{"Histogram", "Empirical distribution function",
                                                    "Complementary empirical distribution fct"};
  constexpr std::array<std::string_view, 3> ofVariable{
      "Density function for ", "Distribution function for ", "Complem. distrib. fct. for "};
  const auto at = static_cast<std::size_t>(form) - 1;
  if (isEmpirical && curves == 1) return std::string(samples[at]);
  if (!onlyVariable.empty()) return std::string(ofVariable[at]) + onlyVariable;
  return std::string(functions[at]);
}

// Densities of discrete variables are probabilities.
void nameProbabilities(ShownGraph& graph, std::string& title, const std::string& onlyVariable,
                       std::size_t discrete) {
  if (discrete == 0) return;
  const bool areAll = discrete == graph.curves.size();
  graph.yTitle = areAll ? "Probability" : "Probability or Density";
  title = !onlyVariable.empty() ? "Probability function for " + onlyVariable
          : areAll              ? "Probability function"
                                : "Probability function or Density function";
}

// ---- The graph

// What stands behind one of the chosen names.
struct Source {
  std::optional<ShownCurve> curve = {};  // nothing: a message has told why
  bool isSampled = false, isOfResult = false, isDiscrete = false;
  std::vector<std::string> parameters = {};  // of a variable
};

Source variableCalled(const std::string& name, Form form) {
  Distribution distribution;
  if (PIGECP(name, distribution) != Status::Ok) {
    say(Level::Note, "It is not possible to plot variable", name);
    return {};
  }
  if (distribution.dimension() != 1) {
    say(Level::Note, "Variable", name, "is not univariate and it will not be plotted");
    return {};
  }
  return {.curve = distributionCurve(name, distribution, form),
          .isDiscrete = DISPRP(distribution.family(), FamilyProperty::Discrete),
          .parameters = parameterTexts(distribution)};
}

Source sourceCalled(const std::string& name, const Subject& subject) {
  using namespace shownDistribution;
  if (isCalled(name, empirical))
    return {.curve = empiricalCurve(subject), .isSampled = true, .isOfResult = true};
  if (isCalled(name, meanValueForm))
    return {.curve = meanValueFormCurve(subject), .isOfResult = true};
  if (!isCalled(name, normalFit) && !isCalled(name, hermiteFit))
    return variableCalled(name, subject.form);
  Source fit{.isSampled = true, .isOfResult = true};
  if (const auto distribution = fitToSamples(subject, name))
    fit.curve = distributionCurve(name, *distribution, subject.form);
  return fit;
}

Status showDistributions(const Subject& subject, std::vector<std::string> names) {
  // Histograms are drawn first, so that the curves stand before them.
  const auto isEmpirical = [](const std::string& name) {
    return isCalled(name, shownDistribution::empirical);
  };
  std::ranges::stable_partition(names, isEmpirical);

  ShownGraph graph;
  std::size_t discrete = 0;
  bool hasSamples = false, isSampled = false, isOfResult = false;
  for (const std::string& name : names) {
    Source source = sourceCalled(name, subject);
    if (!source.curve) continue;
    graph.curves.push_back(std::move(*source.curve));
    if (names.size() == 1) graph.texts = std::move(source.parameters);
    discrete += source.isDiscrete;
    hasSamples = hasSamples || isEmpirical(name);
    isSampled = isSampled || source.isSampled;
    isOfResult = isOfResult || source.isOfResult;
  }
  if (graph.curves.empty()) return Status::Failed;

  constexpr std::array<std::string_view, 3> ordinates{"Density", "Distribution",
                                                      "1 - Distribution"};
  graph.xTitle = subject.abscissa;
  graph.yTitle = ordinates[static_cast<std::size_t>(subject.form) - 1];
  const std::string onlyVariable =
      graph.curves.size() == 1 && !isOfResult ? graph.curves.front().name : "";
  std::string title = mainTitle(subject.form, hasSamples, onlyVariable, graph.curves.size());
  if (!isOfResult) {
    if (subject.form == Form::Density) nameProbabilities(graph, title, onlyVariable, discrete);
    graph.titles = {title};
    if (!onlyVariable.empty()) graph.titles.push_back(PIGEDE(ModelObject::Variable, onlyVariable));
    graph.legendTitle = "Variable";
  } else {
    graph.titles = {(isSampled ? "Simulation of " : "Mean-Value FORM calc. for ") + subject.name,
                    subject.result.common().value(item::objectDescription).value_or(""), title,
                    stepText(subject.result, " = ", ", ")};
    if (isSampled) graph.texts = momentTexts(subject);
  }
  return showGraph(std::move(graph));
}

}  // namespace

Status RPPLDF(Form form, std::vector<std::string> distributions, const StoredResult& result,
              const std::string& abscissa) {
  const std::string object = result.common().value(item::objectName).value_or("");
  return showDistributions({.form = form, .name = object, .result = result, .abscissa = abscissa},
                           std::move(distributions));
}

Status RPPLRD(Form form, std::vector<std::string> distributions, const std::string& coordinate,
              const StoredResult& result) {
  const auto names = RPOBNM(result, RPNCOO(result));
  const auto& all = names ? names->coordinates : std::vector<std::string>();
  const auto place = std::ranges::find(all, coordinate);
  if (place == all.end())
    return refuseAt(Level::WarningInBox, "The result has no coordinate", coordinate);
  return showDistributions({.form = form,
                            .coordinate = static_cast<int>(place - all.begin()) + 1,
                            .name = coordinate,
                            .result = result},
                           std::move(distributions));
}

}  // namespace korvelt
