#include "enginedesk/reports/settings_rows.h"

#include <algorithm>
#include <initializer_list>
#include <string_view>

#include "base/numbers.h"
#include "base/text.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/number_texts.h"
#include "engine/basis/option_settings.h"
#include "engine/results/queries.h"

namespace korvelt {
namespace {

using Words = std::initializer_list<std::string_view>;

// The word for a choice that counts from 1; the last one stands for all higher numbers.
std::string_view word(int choice, Words words) {
  const int last = static_cast<int>(words.size());
  return words.begin()[std::clamp(choice, 1, last) - 1];
}
template <class T>
std::string_view word(const Setting<T>& choice, Words words) {
  return word(static_cast<int>(get(choice)), words);
}
std::string_view onOff(bool isOn) { return isOn ? "On" : "Off"; }

// "Max Iter:  40": the number stands in column 12 or behind a longer label.
std::string labelled(std::string_view label, std::string_view number) {
  std::string text(label);
  placeText(text, std::max(12, static_cast<int>(label.size()) + 2), number);
  return text;
}

class Rows {
 public:
  explicit Rows(const StoredResult& result)
      : result_(result), isOfResult_(result.exists()), what_(PIGEAT(result)) {}

  std::vector<SettingRow> all() {
    addBlank();
    addMethods();
    addFormSorm();
    addSimulations();
    addMeanValueForm();
    addOptions();
    addGradients();
    addIntermediateResults();
    return std::move(rows_);
  }

 private:
  void add(std::string_view method, std::string_view option, std::string_view value) {
    rows_.push_back({std::string(method), std::string(option), std::string(value)});
  }
  void addBlank() { rows_.emplace_back(); }
  void add(std::string_view label, const Setting<int>& setting) {
    add("", "", labelled(label, asText(get(setting))));
  }
  void add(std::string_view label, const Setting<double>& setting) {
    add("", "", labelled(label, RPFMRL(get(setting))));
  }

  // Whether a section belongs here.
  bool has(AnalysisType type) const { return !isOfResult_ || what_.type == static_cast<int>(type); }
  bool has(AnalysisType type, AnalysisMethod method) const {
    return has(type) && (!isOfResult_ || what_.method == static_cast<int>(method));
  }

  // What a result knows better than the settings: a run may have had options of its own.
  template <class T>
  int known(const Setting<T>& setting) const {
    return isOfResult_ ? PIGEIR(result_, setting) : static_cast<int>(get(setting));
  }

  void addMethods() {
    struct Row {
      AnalysisType type;
      std::string_view name;
      const Setting<AnalysisMethod>& method;
      const Setting<int>* sorm = nullptr;
      bool isOffered = true;
    };
    const bool hasProcesses = get(offeredAnalyses.continuousProcesses);
    const Row table[] = {
        {AnalysisType::Probability, "Probability", analysisSettings.probability,
         &analysisSettings.probabilitySorm},
        {AnalysisType::ProcessProbability, "First Passage Probab.", analysisSettings.firstPassage,
         &analysisSettings.firstPassageSorm, hasProcesses},
        {AnalysisType::CrossingRate, "Crossing Rate", analysisSettings.crossingRate,
         &analysisSettings.crossingRateSorm, hasProcesses},
        {AnalysisType::Distribution, "Distribution", analysisSettings.distribution}};
    std::string_view title = "Analysis Method";
    for (const Row& row : table) {
      if (!has(row.type) || !row.isOffered) continue;
      const int method = isOfResult_ ? what_.method : static_cast<int>(get(row.method));
      const bool isSorm = method == static_cast<int>(AnalysisMethod::Sorm) && row.sorm;
      add(title, row.name,
          isSorm ? word(known(*row.sorm), {"SORM Parabolic", "SORM Diagonal", "SORM Full Expansion",
                                           "SORM Asymptotic"})
                 : RSIDNM({static_cast<int>(row.type), method}));
      title = "";
    }
    addBlank();
  }

  void addFormSorm() {
    const auto method = static_cast<AnalysisMethod>(what_.method);
    const bool isCorrected = method == AnalysisMethod::AxisOrthogonalSimulation ||
                             method == AnalysisMethod::DesignPointSimulation;
    const bool usesForm =
        method == AnalysisMethod::Form || method == AnalysisMethod::Sorm || isCorrected;
    if (isOfResult_ && !usesForm) return;
    add("FORM-SORM", "Inactive Constraints", onOff(get(optionSettings.linearisesInactive)));
    if (!isCorrected) add("", "Bounds", onOff(get(optionSettings.unionBounds)));
    add("", "Multinormal", get(optionSettings.crudeMultinormal) ? "Crude" : "SQP");
    if (!isCorrected) {
      add("", "Sensitivity",
          get(optionSettings.sensitivities) != 1
              ? "Asymptotic"
              : word(optionSettings.sensitivityDifferences, {"FORM - One Way", "FORM - Two Way"}));
    }
    add("", "Initial Start Point", word(optionSettings.start, {"Default point", "Assigned point"}));
    add("", "Par-Stu Start Point",
        word(analysisSettings.studyStart,
             {"Previous solution if poss.", "Same as initial start point"}));
    addOptimiser();
  }

  // A nested analysis searches on several levels, of which one is shown.
  void addOptimiser() {
    const SearchSettings* search = &searchSettings.plain;
    if (get(search->method) == SearchMethod::ByLevel) {
      const int level = get(analysisSettings.nestedLevel);
      const SearchSettings* const levels[] = {&searchSettings.global, &searchSettings.system,
                                              &searchSettings.generated};
      if (level < 1 || level > 3) return addBlank();
      search = levels[level - 1];
    }
    switch (get(search->method)) {
      case SearchMethod::Sqp:
        addSqp(*search);
        break;
      case SearchMethod::Sqpal:
        addSqpal(*search);
        break;
      case SearchMethod::Rfcir:
        addRfcir(*search);
        break;
      case SearchMethod::ResponseSurface:
        addSurface(*search);
        break;
      default:
        break;
    }
    addBlank();
  }

  void addSqp(const SearchSettings& of) {
    add("", "Optimization", "SQP");
    add("Max Iter:", of.sqpIterations);
    add("Max Steps:", of.sqpTrials);
    add("Conv Crit:", of.sqpAccuracy);
  }
  void addSqpal(const SearchSettings& of) {
    add("", "Optimization", "SQPAL");
    add("", "", word(of.sqpalUpdate, {"BFGS", "STEEPEST DESCENT"}));
    add("Max Iter:", of.sqpalIterations);
    add("Max Functions:", of.sqpalTrials);
    add("Free step:", of.sqpalStepLimit);
    add("Max step:", of.sqpalMaxStep);
    add("Conv Crit:", of.sqpalAccuracy);
    add("", "", word(of.sqpalViolationTest, {"ON-DEFAULT", "ON-VALUE", "OFF"}));
    add("CV Test Value:", of.sqpalViolation);
    add("Best Point:", of.sqpalBestPoint);
  }
  void addRfcir(const SearchSettings& of) {
    add("", "Optimization", "RFCIR");
    add("", "", word(of.rfcirMethod, {"RF", "CIRCLE"}));
    add("Max Iter:", of.rfcirIterations);
    add("Conv Crit:", of.rfcirAccuracy);
    add("Red Fact:", of.rfcirReduction);
  }
  void addSurface(const SearchSettings& of) {
    add("", "Optimization", "RSM");
    add("", "RSMMethod", word(of.surfaceTerms, {"LINEAR", "LINQUADIAG", "LINQUA", "QUADRATIC"}));
    add("", "Consider:", word(of.surfaceContribution, {"LASTPOINT", "RADIUSCONTR"}));
    add("Max Iter:", of.surfaceIterations);
    add("Conv Crit:", of.surfaceAccuracy);
    add("Contr. Range:", of.surfaceRange);
    add("", "Incrementation:", word(of.surfaceIncrements, {"ONEWAY", "TWOWAY"}));
    add("Initial increment:", of.surfaceFirstIncrement);
    add("Reduction Factor:", of.surfaceReduction);
    add("Minimum increment:", of.surfaceSmallestIncrement);
    add("Zeroing limit:", of.surfaceZeroLimit);
  }

  // When a simulation stops.
  void addCriterion(std::string_view method, int criterion, const std::string& value) {
    add(method, criterion == 0 ? "Stop Criteria:" : "",
        std::string(stopCriteria[criterion]) + value);
  }
  void addStop(std::string_view method, const Setting<int>& samples) {
    addCriterion(method, 0, std::to_string(known(samples)));
  }
  void addStop(std::string_view method, const StopSettings& rule) {
    addStop(method, rule.maxSamples);
    const double time = get(rule.maxSeconds), limit = get(rule.variation);
    addCriterion("", 1, time > 0 ? asText(time) : "Unlimited");
    addCriterion("", 2, limit > 0 ? "< " + asText(limit) : "No requirement");
  }

  void addSimulations() {
    const auto speed = [](const Setting<int>& setting) {
      return word(setting, {"Risky and Fast", "Medium Safe", "Safe and Slow"});
    };
    using Type = AnalysisType;
    using Method = AnalysisMethod;
    if (has(Type::Probability, Method::DirectionalSimulation)) {
      add("Directional Simulation", "Method",
          word(optionSettings.directions,
               {"Default", "Random Direction", "Orthogonal 1", "Orthogonal 2", "Orthogonal 3"}));
      add("", "Search", speed(optionSettings.directionalSearch));
      addStop("", optionSettings.directional);
      addBlank();
    }
    if (has(Type::Probability, Method::AxisOrthogonalSimulation)) {
      add("Axis Orthogonal Sim", "Density",
          word(optionSettings.axisOrthogonalDensity, {"Standard Normal", "Conditioned"}));
      add("", "Search", speed(optionSettings.axisOrthogonalSearch));
      addStop("", optionSettings.axisOrthogonal);
      addBlank();
    }
    if (has(Type::Probability, Method::MonteCarlo)) {
      addStop(word(optionSettings.adjustedMonteCarlo,
                   {"Monte Carlo Sim (Prob)", "Adjusted Monte Carlo Sim (Prob)"}),
              optionSettings.monteCarlo);
      addBlank();
    }
    if (has(Type::Probability, Method::DesignPointSimulation)) {
      addStop(word(optionSettings.adjustedDesignPoint,
                   {"Design Point Sim, Standard Normal", "Design Point Sim, User Defined"}),
              optionSettings.designPoint);
      addBlank();
    }
    if (has(Type::Distribution, Method::MonteCarlo)) {
      addStop("Monte Carlo Sim (Distr)", optionSettings.monteCarloSamples);
      addBlank();
    }
    if (has(Type::Distribution, Method::LatinHypercube)) {
      addStop("Latin Hypercube Sim", optionSettings.latinHypercubeSamples);
      addBlank();
    }
  }

  void addMeanValueForm() {
    if (!has(AnalysisType::Distribution, AnalysisMethod::MeanValueForm)) return;
    add("Mean Value FORM", "Number of Points", asText(get(optionSettings.meanValuePoints)));
    add("", "Gradient", word(optionSettings.meanValueGradients, {"One", "Three"}));
    add("", "Lower Probability", RPFMRL(get(optionSettings.meanValueFrom)));
    add("", "Upper Probability", RPFMRL(get(optionSettings.meanValueTo)));
    addBlank();
  }

  std::string parameterStudy() const {
    if (isOfResult_ && hasStudy(result_))
      return result_.common().value(item::studyName).value_or("");
    if (!get(analysisSettings.runsStudies)) return "Off";
    const std::string study = isOfResult_ ? "" : get(firstStudy.text);
    return study.empty() ? "Not assigned" : study;
  }

  void addOptions() {
    add("Analysis Option", "Parameter Study", parameterStudy());
    add("", "Importance Factors", onOff(known(optionSettings.importanceFactors) != 0));
    add("", "Sensitivity", word(known(analysisSettings.sensitiveTo), {"None", "Selected", "All"}));
    if (!isOfResult_) {
      add("", "Seeds", word(optionSettings.seedOption, {"Random", "Specified", "Default"}));
      if (get(optionSettings.seedOption) == OptionSettings::Seeds::FromTheClock) return;
    } else if (what_.method < static_cast<int>(AnalysisMethod::DirectionalSimulation) ||
               what_.method > static_cast<int>(AnalysisMethod::LatinHypercube)) {
      return;
    }
    for (int i = 0; i < 3; ++i) {
      std::string text = "Seed " + std::to_string(i + 1) + ":";
      placeText(text, 10, asText(known(optionSettings.seeds[i])));
      add("", isOfResult_ && i == 0 ? "Seeds" : "", text);
    }
  }

  void addGradients() {
    struct Level {
      std::string_view gradients, steps;
      const SearchSettings& of;
    };
    constexpr Level levels[] = {
        {"Gradients", "Differentiation", searchSettings.plain},
        {"Glob. lev. Gradients", "Glob. lev. Diff.", searchSettings.global},
        {"Syst. lev. Gradients", "Syst. lev. Diff.", searchSettings.system},
        {"Gener. Distr. Gradients", "Gdis. lev. Diff.", searchSettings.generated}};
    for (const auto& [gradients, steps, of] : levels) {
      int method = get(of.gradient);
      constexpr int oneWay = 2;
      if (method < 1 || method > 3) method = oneWay;
      add("", gradients,
          word(method, {"Analytical", "One Way Incrementation", "Two Way Incrementation"}));
      add("", steps, "Uspace Increments");
      add("Gradients:", of.normalStep);
      add("Hessians:", of.hessianStep);
      add("", "", "Parameter Increments");
      add("Relative:", of.relativeStep);
      add("Absolute:", of.absoluteStep);
      add("Limit:", of.relativeLimit);
    }
  }

  void addIntermediateResults() {
    struct Level {
      std::string_view label;
      const Setting<int>& setting;
    };
    constexpr Level levels[] = {{"General    : ", searchSettings.plain.printLevel},
                                {"Global calc: ", searchSettings.global.printLevel},
                                {"System calc: ", searchSettings.system.printLevel},
                                {"Gener. Dist: ", searchSettings.generated.printLevel}};
    std::string_view title = "Intermediate results";
    for (const Level& level : levels) {
      const auto text = word(known(level.setting), {"None", "Low", "Medium", "Excessive"});
      add("", title, std::string(level.label) + std::string(text));
      title = "";
    }
    add("", "",
        get(optionSettings.onScreen) ? "Shown during calculation" : "Not shown during calculation");
    addBlank();
  }

  const StoredResult& result_;
  const bool isOfResult_;
  const TypeAndMethod what_;
  std::vector<SettingRow> rows_;
};

}  // namespace

std::vector<SettingRow> settingRows(const StoredResult& result) { return Rows(result).all(); }

}  // namespace korvelt
