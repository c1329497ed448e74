#include "engine/results/queries.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "base/text.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"
#include "engine/basis/option_table.h"

namespace korvelt {
namespace {

// ---- Settings that are not just an option in the result's own numbering

constexpr std::string_view method = "CALMTD";

int sormSetting(int stored) {
  const auto kind = std::ranges::find(sormChoices, static_cast<SormMethod>(stored));
  return kind == std::end(sormChoices) ? 0 : static_cast<int>(kind - sormChoices) + 1;
}

constexpr int startFromLastStep = 2;  // added to where searches start

struct KnownSetting {
  const SettingHandle& setting;
  std::string_view stored;
  int (*translate)(int) = [](int value) { return value; };
};

constexpr KnownSetting knownSettings[] = {
    {analysisSettings.type, "ANATYP"},
    {analysisSettings.probability, method},
    {analysisSettings.firstPassage, method},
    {analysisSettings.crossingRate, method},
    {analysisSettings.distribution, method},
    {analysisSettings.process, method},
    {optionSettings.adjustedMonteCarlo, method},
    {optionSettings.adjustedDesignPoint, method},
    {analysisSettings.probabilitySorm, "SORMMT", sormSetting},
    {analysisSettings.firstPassageSorm, "SORMMT", sormSetting},
    {analysisSettings.crossingRateSorm, "SORMMT", sormSetting},
    {optionSettings.limitedTime, "TINTLM"},
    {optionSettings.start, "FSSTRT", [](int start) { return start % startFromLastStep + 1; }},
    {analysisSettings.studyStart, "FSSTRT",
     [](int start) { return start >= startFromLastStep ? 1 : 2; }},
    {analysisSettings.sensitiveTo, resultValue::sensitivityChoice},
    {analysisSettings.runsStudies, resultValue::studyVariable,
     [](int variable) { return variable != 0 ? 1 : 0; }},
    {firstStudy.count, resultValue::studyValues},
};

// ---- What methods are called, and where they store their values

constexpr auto ofCutSets = PartType::CutSet;  // or the union of several

struct MethodRow {
  AnalysisType type;
  AnalysisMethod method;
  std::string_view description;
  PartType part;
};

constexpr MethodRow methods[] = {
    {AnalysisType::Probability, AnalysisMethod::Form, "FORM", ofCutSets},
    {AnalysisType::Probability, AnalysisMethod::Sorm, "SORM", ofCutSets},
    {AnalysisType::Probability, AnalysisMethod::DirectionalSimulation, "Directional simulation",
     PartType::DirectionalSimulation},
    {AnalysisType::Probability, AnalysisMethod::AxisOrthogonalSimulation,
     "Axis Orthogonal simulation", PartType::AxisOrthogonalSimulation},
    {AnalysisType::Probability, AnalysisMethod::DesignPointSimulation, "Design point simulation",
     PartType::DesignPointSimulation},
    {AnalysisType::Probability, AnalysisMethod::MonteCarlo, "Monte Carlo simulation",
     PartType::MonteCarloProbability},
    {AnalysisType::CrossingRate, AnalysisMethod::Form, "FORM", ofCutSets},
    {AnalysisType::CrossingRate, AnalysisMethod::Sorm, "SORM", ofCutSets},
    {AnalysisType::Distribution, AnalysisMethod::MonteCarlo, "Monte Carlo simulation",
     PartType::MonteCarloDistribution},
    {AnalysisType::Distribution, AnalysisMethod::LatinHypercube, "Latin Hypercube simulation",
     PartType::LatinHypercube},
    {AnalysisType::Distribution, AnalysisMethod::MeanValueForm, "Mean Value FORM",
     PartType::MeanValueForm},
    {AnalysisType::ProcessDistribution, AnalysisMethod::MonteCarlo, "Monte Carlo simulation",
     PartType::ProcessDistribution},
    {AnalysisType::DeterministicRun, AnalysisMethod::MonteCarlo, "Monte Carlo simulation",
     PartType::CrackDetection},
    {AnalysisType::DeterministicRun, AnalysisMethod::LatinHypercube, "Latin Hypercube simulation",
     PartType::CrackDetection},
    {AnalysisType::DeterministicRun, AnalysisMethod::MeanValueForm, "Mean Value FORM",
     PartType::CrackDetection},
    {AnalysisType::Deterministic, AnalysisMethod{}, "Deterministic analysis",
     PartType::Deterministic},
    {AnalysisType::ProcessProbability, AnalysisMethod::Form, "FORM", ofCutSets},
    {AnalysisType::ProcessProbability, AnalysisMethod::Sorm, "SORM", ofCutSets},
};

const MethodRow* rowOf(TypeAndMethod what) {
  for (const MethodRow& row : methods)
    if (static_cast<int>(row.type) == what.type &&
        (row.type == AnalysisType::Deterministic || static_cast<int>(row.method) == what.method))
      return &row;
  return nullptr;
}

// The position from 1 of the value that is the wanted one but for rounding; 0: there is none.
int positionOf(double wanted, const std::vector<double>& values) {
  const auto nearest =
      std::ranges::min_element(values, {}, [&](double each) { return std::abs(each - wanted); });
  constexpr double rounding = 1e-10;
  if (nearest == values.end() || !(std::abs(*nearest - wanted) <= rounding * std::abs(wanted)))
    return 0;
  return static_cast<int>(nearest - values.begin()) + 1;
}

}  // namespace

TypeAndMethod PIGEAT(const StoredResult& result) {
  if (!result.exists()) return {};
  const int type = PIGEIR(result, analysisSettings.type);
  const bool hasMethod = type != static_cast<int>(AnalysisType::Deterministic);
  return {type, hasMethod ? PIGEIR(result, analysisSettings.probability) : 0};
}

int PIANCD(std::string_view name) {
  constexpr std::pair<std::string_view, int> codes[] = {
      {"ANPROB", 1},  {"ANCPRB", 7},  {"ANCRAT", 2},  {"ANDIST", 3}, {"ANDPCD", 4},
      {"ANPFRC", 5},  {"ANDTRM", 6},  {"AMFORM", 1},  {"AMSORM", 2}, {"AMDISI", 3},
      {"AMAXSI", 4},  {"AMMCSI", 6},  {"AMLHSI", 7},  {"AMMVFM", 8}, {"AMPFR1", 9},
      {"AMPFR2", 10}, {"AMPFR3", 11}, {"AMCRFM", 12}, {"AMDPSI", 5}};
  for (const auto& [code, number] : codes)
    if (code == name) return number;
  return 0;
}

int PIGEIR(const StoredResult& result, const SettingHandle& setting) {
  for (const KnownSetting& known : knownSettings) {
    if (&known.setting != &setting) continue;
    const std::optional<int> stored = RSIVAL(result, known.stored);
    return stored ? known.translate(*stored) : 0;
  }
  const OptionRow* option = optionOfSetting(setting);
  const std::optional<int> stored = option ? RSIVAL(result, option->name) : std::nullopt;
  return stored ? option->toSetting(*stored) : 0;
}

std::optional<bool> isOfUnion(const StoredResult& result) {
  const std::optional<int> stored = result.common().value(item::isUnion);
  if (!stored) return std::nullopt;
  return *stored == 1;
}

std::string_view RSIDNM(TypeAndMethod what) {
  const MethodRow* row = rowOf(what);
  return row ? row->description : std::string_view{};
}

StoredPart StoredResult::ofMethod(PartLevel level) const {
  const MethodRow* row = rowOf(PIGEAT(*this));
  if (!row) return {};
  const bool isProbability = row->type == AnalysisType::Probability ||
                             row->type == AnalysisType::CrossingRate ||
                             row->type == AnalysisType::ProcessProbability;
  PartType type = row->part;
  if (isProbability && hasGlobalEvent(*this)) {
    type = PartType::GlobalEvent;
  } else if (type == ofCutSets) {
    const std::optional<bool> ofUnion = isOfUnion(*this);
    if (!ofUnion) return {};
    if (*ofUnion) type = PartType::Union;
  }
  return part({.type = type, .level = level});
}

int RPNPST(const StoredResult& result) {
  const StoredPart common = result.common();
  const bool hasTwo =
      common.value(item::studyType).value_or(1) > 1 && common.has(item::secondStudyValues);
  return hasTwo ? 2 : 1;
}

int RPNPSS(const StoredResult& result) {
  const StoredPart common = result.common();
  const int first = common.count(item::studyValues);
  return RPNPST(result) == 2 ? first * common.count(item::secondStudyValues) : first;
}

int RPPSIX(const StoredResult& result, double first, double second) {
  const StoredPart common = result.common();
  const std::vector<double> values = common.values(item::studyValues);
  const int inner = positionOf(first, values);
  if (inner == 0 || RPNPST(result) == 1) return inner;
  const int outer = positionOf(second, common.values(item::secondStudyValues));
  return outer == 0 ? 0 : inner + static_cast<int>(values.size()) * (outer - 1);
}

std::vector<std::string> RPPSNM(const StoredResult& result) {
  const StoredPart common = result.common();
  std::vector<std::string> names = common.values(item::studyName);
  names.resize(1);
  if (RPNPST(result) == 2) names.push_back(common.value(item::secondStudyName).value_or(""));
  return names;
}

std::vector<double> RPPSVL(const StoredResult& result) {
  const StoredPart common = result.common();
  const std::vector<double> first = common.values(item::studyValues);
  if (result.step() < 1 || first.empty()) return {};
  const auto at = static_cast<std::size_t>(result.step() - 1);
  std::vector<double> values{first[at % first.size()]};
  if (RPNPST(result) == 2) {
    const std::vector<double> second = common.values(item::secondStudyValues);
    if (at / first.size() >= second.size()) return {};
    values.push_back(second[at / first.size()]);
  }
  return values;
}

std::string inputInWords(std::string_view variable, std::string_view input) {
  return input.empty() ? std::string(variable) : std::string(input).append(" of ").append(variable);
}

std::vector<double> sensitivityInputs(const StoredResult& result) {
  const StoredPart common = result.common();
  const std::vector<std::string> variables = common.values(item::sensitivityVariable);
  const std::vector<std::string> inputs = common.values(item::sensitivityParameter);
  std::vector<double> values = common.values(item::sensitivityParameterValue);
  values.resize(std::min({values.size(), variables.size(), inputs.size()}));
  const std::vector<std::string> studied = RPPSNM(result);
  const std::vector<double> now = RPPSVL(result);
  for (std::size_t i = 0; i < values.size(); ++i) {
    const auto study = std::ranges::find_if(studied, [&](const std::string& name) {
      return CsEqualNc(name, inputInWords(variables[i], inputs[i]));
    });
    const auto place = static_cast<std::size_t>(study - studied.begin());
    if (place < now.size()) values[i] = now[place];
  }
  return values;
}

std::optional<ObjectNames> RPOBNM(const StoredResult& result, int coordinates) {
  const StoredPart common = result.common();
  const std::optional<std::string> object = common.value(item::objectName);
  if (!object) return std::nullopt;
  constexpr std::size_t longestName = 12;
  const std::string analysed = object->substr(0, object->find(givenCondition));
  ObjectNames names{CSEDIT(analysed, Edit::Left).substr(0, longestName), {}};
  if (coordinates == 1) {
    names.coordinates = {*object};
    return names;
  }
  const std::string item = std::string(item::coordinatesOf) + names.object;
  const std::vector<std::string> found = common.values(ResultItem<std::string>{item});
  if (static_cast<int>(found.size()) < coordinates) return std::nullopt;
  for (int i = 0; i < coordinates; ++i)
    names.coordinates.push_back(names.object + '-' + CSEDIT(found[i], Edit::Left));
  return names;
}

}  // namespace korvelt
