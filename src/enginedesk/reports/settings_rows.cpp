#include "enginedesk/reports/settings_rows.h"

#include <algorithm>
#include <initializer_list>
#include <string_view>

#include "base/numbers.h"
#include "base/text.h"
#include "database/settings.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/number_texts.h"
#include "engine/results/queries.h"

namespace korvelt {
namespace {

using Words = std::initializer_list<std::string_view>;

// The word for a choice that counts from 1; the last one stands for all higher numbers.
std::string_view word(int choice, Words words) {
  const int last = static_cast<int>(words.size());
  return words.begin()[std::clamp(choice, 1, last) - 1];
}
std::string_view onOff(std::string_view setting) { return DAGEIC(setting) == 0 ? "Off" : "On"; }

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
  void addInteger(std::string_view label, std::string_view setting) {
    add("", "", labelled(label, asText(DAGEIC(setting))));
  }
  void addNumber(std::string_view label, std::string_view setting) {
    add("", "", labelled(label, RPFMRL(DAGEDC(setting))));
  }

  // Whether a section belongs here.
  bool has(AnalysisType type) const { return !isOfResult_ || what_.type == static_cast<int>(type); }
  bool has(AnalysisType type, AnalysisMethod method) const {
    return has(type) && (!isOfResult_ || what_.method == static_cast<int>(method));
  }

  // What a result knows better than the settings: a run may have had options of its own.
  int count(std::string_view setting) const {
    return isOfResult_ ? PIGEIR(result_, setting) : DAGEIC(setting);
  }

  void addMethods() {
    struct Row {
      AnalysisType type;
      std::string_view name, method, sorm;
      bool isProcess = false;
    };
    const Row table[] = {
        {AnalysisType::Probability, "Probability", "CAL MET PROB", "CAL MET PRSO"},
        {AnalysisType::ProcessProbability, "First Passage Probab.", "CAL MET CPRB", "CAL MET CPSO",
         true},
        {AnalysisType::CrossingRate, "Crossing Rate", "CAL MET CRAT", "CAL MET CRSO", true},
        {AnalysisType::Distribution, "Distribution", "CAL MET DIST", ""}};
    std::string_view title = "Analysis Method";
    for (const Row& row : table) {
      if (!has(row.type) || (row.isProcess && DAGEIC("AppState CProcess") == 0)) continue;
      const int method = isOfResult_ ? what_.method : DAGEIC(row.method);
      const bool isSorm = method == static_cast<int>(AnalysisMethod::Sorm) && !row.sorm.empty();
      add(title, row.name,
          isSorm ? word(count(row.sorm), {"SORM Parabolic", "SORM Diagonal", "SORM Full Expansion",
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
    add("FORM-SORM", "Inactive Constraints", onOff("FOSO CONSTR"));
    if (!isCorrected) add("", "Bounds", onOff("FOSO BOUNDS"));
    add("", "Multinormal", DAGEIC("FOSO MULTI N") == 1 ? "Crude" : "SQP");
    if (!isCorrected) {
      add("", "Sensitivity",
          DAGEIC("FOSO SENS") != 1
              ? "Asymptotic"
              : word(DAGEIC("FOSO SENS FO"), {"FORM - One Way", "FORM - Two Way"}));
    }
    add("", "Initial Start Point",
        word(DAGEIC("FOSO STAR PT"), {"Default point", "Assigned point"}));
    add("", "Par-Stu Start Point",
        word(get(analysisSettings.studyStart),
             {"Previous solution if poss.", "Same as initial start point"}));
    addOptimiser();
  }

  // The fifth choice leaves it to the levels of a nested analysis, of which one is shown.
  void addOptimiser() {
    constexpr int byLevel = 5;
    int optimiser = DAGEIC("FOSO OPT MET");
    std::string key = "FOSO O";
    if (optimiser == byLevel) {
      const int level = get(analysisSettings.nestedLevel);
      if (level < 1 || level > 3) return addBlank();
      const std::string_view name = word(level, {"GLB", "SYS", "GDS"});
      optimiser = DAGEIC("FOSO " + std::string(name) + "OPT MT");
      key = "FOSO " + std::string(name);
    }
    switch (optimiser) {
      case 1:
        addSqp(key + "SQP ");
        break;
      case 2:
        addSqpal(key + "NLP ");
        break;
      case 3:
        addRfcir(key + "RFC ");
        break;
      case 4:
        addSurface(key + "RSM ");
        break;
      default:
        break;
    }
    addBlank();
  }

  void addSqp(const std::string& key) {
    add("", "Optimization", "SQP");
    addInteger("Max Iter:", key + "MI");
    addInteger("Max Steps:", key + "MS");
    addNumber("Conv Crit:", key + "CC");
  }
  void addSqpal(const std::string& key) {
    add("", "Optimization", "SQPAL");
    add("", "", word(DAGEIC(key + "MT"), {"BFGS", "STEEPEST DESCENT"}));
    addInteger("Max Iter:", key + "MI");
    addInteger("Max Functions:", key + "MF");
    addInteger("Free step:", key + "SO");
    addNumber("Max step:", key + "MS");
    addNumber("Conv Crit:", key + "CC");
    add("", "", word(DAGEIC(key + "CV"), {"ON-DEFAULT", "ON-VALUE", "OFF"}));
    addNumber("CV Test Value:", key + "CT");
    addInteger("Best Point:", key + "BP");
  }
  void addRfcir(const std::string& key) {
    add("", "Optimization", "RFCIR");
    add("", "", word(DAGEIC(key + "MT"), {"RF", "CIRCLE"}));
    addInteger("Max Iter:", key + "MI");
    addNumber("Conv Crit:", key + "CC");
    addNumber("Red Fact:", key + "CT");
  }
  void addSurface(const std::string& key) {
    add("", "Optimization", "RSM");
    add("", "RSMMethod", word(DAGEIC(key + "MT"), {"LINEAR", "LINQUADIAG", "LINQUA", "QUADRATIC"}));
    add("", "Consider:", word(DAGEIC(key + "PI"), {"LASTPOINT", "RADIUSCONTR"}));
    addInteger("Max Iter:", key + "MI");
    addNumber("Conv Crit:", key + "CC");
    addNumber("Contr. Range:", key + "RC");
    add("", "Incrementation:", word(DAGEIC(key + "OT"), {"ONEWAY", "TWOWAY"}));
    addNumber("Initial increment:", key + "IX");
    addNumber("Reduction Factor:", key + "RF");
    addNumber("Minimum increment:", key + "MX");
    addNumber("Zeroing limit:", key + "ZL");
  }

  // When a simulation stops.
  void addCriterion(std::string_view method, int criterion, const std::string& value) {
    add(method, criterion == 0 ? "Stop Criteria:" : "",
        std::string(stopCriteria[criterion]) + value);
  }
  void addStop(std::string_view method, std::string_view samples) {
    addCriterion(method, 0, std::to_string(count(samples)));
  }
  void addStop(std::string_view method, std::string_view samples, std::string_view seconds,
               std::string_view variation) {
    addStop(method, samples);
    const double time = DAGEDC(seconds), limit = DAGEDC(variation);
    addCriterion("", 1, time > 0 ? asText(time) : "Unlimited");
    addCriterion("", 2, limit > 0 ? "< " + asText(limit) : "No requirement");
  }

  void addSimulations() {
    const auto speed = [](std::string_view setting) {
      return word(DAGEIC(setting), {"Risky and Fast", "Medium Safe", "Safe and Slow"});
    };
    using Type = AnalysisType;
    using Method = AnalysisMethod;
    if (has(Type::Probability, Method::DirectionalSimulation)) {
      add("Directional Simulation", "Method",
          word(DAGEIC("PROB SIM DIM"),
               {"Default", "Random Direction", "Orthogonal 1", "Orthogonal 2", "Orthogonal 3"}));
      add("", "Search", speed("PROB SIM DIS"));
      addStop("", "PROB SIM DIN", "PROB SIM DIT", "PROB SIM DIC");
      addBlank();
    }
    if (has(Type::Probability, Method::AxisOrthogonalSimulation)) {
      add("Axis Orthogonal Sim", "Density",
          word(DAGEIC("PROB SIM AOD"), {"Standard Normal", "Conditioned"}));
      add("", "Search", speed("PROB SIM AOS"));
      addStop("", "PROB SIM AON", "PROB SIM AOT", "PROB SIM AOC");
      addBlank();
    }
    if (has(Type::Probability, Method::MonteCarlo)) {
      addStop(
          word(DAGEIC("CAL MET MC"), {"Monte Carlo Sim (Prob)", "Adjusted Monte Carlo Sim (Prob)"}),
          "PROB SIM MCA", "PROB SIM MCT", "PROB SIM MCC");
      addBlank();
    }
    if (has(Type::Probability, Method::DesignPointSimulation)) {
      addStop(word(DAGEIC("CAL MET DP"),
                   {"Design Point Sim, Standard Normal", "Design Point Sim, User Defined"}),
              "PROB SIM DPSN", "PROB SIM DPST", "PROB SIM DPSC");
      addBlank();
    }
    if (has(Type::Distribution, Method::MonteCarlo)) {
      addStop("Monte Carlo Sim (Distr)", "DIST SIM MCA");
      addBlank();
    }
    if (has(Type::Distribution, Method::LatinHypercube)) {
      addStop("Latin Hypercube Sim", "DIST SIM LHS");
      addBlank();
    }
  }

  void addMeanValueForm() {
    if (!has(AnalysisType::Distribution, AnalysisMethod::MeanValueForm)) return;
    add("Mean Value FORM", "Number of Points", asText(DAGEIC("MV FORM NPT")));
    add("", "Gradient", word(DAGEIC("MV FORM GRAD"), {"One", "Three"}));
    add("", "Lower Probability", RPFMRL(DAGEDC("MV FORM LOW")));
    add("", "Upper Probability", RPFMRL(DAGEDC("MV FORM UPP")));
    addBlank();
  }

  std::string parameterStudy() const {
    if (isOfResult_ && PIGEIR(result_, "CAL PAR STUD") == 1)
      return result_.common().value(item::studyName).value_or("");
    if (!get(analysisSettings.runsStudies)) return "Off";
    const std::string study = isOfResult_ ? "" : get(firstStudy.text);
    return study.empty() ? "Not assigned" : study;
  }

  void addOptions() {
    add("Analysis Option", "Parameter Study", parameterStudy());
    add("", "Importance Factors", count("CAL IMP FACT") == 0 ? "Off" : "On");
    add("", "Sensitivity", word(count("CAL PAR SENS"), {"None", "Selected", "All"}));
    constexpr int random = 1;
    if (!isOfResult_) {
      const int seeds = DAGEIC("CAL SEEDS OP");
      add("", "Seeds", word(seeds, {"Random", "Specified", "Default"}));
      if (seeds == random) return;
    } else if (what_.method < static_cast<int>(AnalysisMethod::DirectionalSimulation) ||
               what_.method > static_cast<int>(AnalysisMethod::LatinHypercube)) {
      return;
    }
    for (const char* number : {"1", "2", "3"}) {
      const bool isTitled = isOfResult_ && *number == '1';
      std::string text = "Seed " + std::string(number) + ":";
      placeText(text, 10, asText(count("CAL SEED " + std::string(number))));
      add("", isTitled ? "Seeds" : "", text);
    }
  }

  void addGradients() {
    struct Level {
      std::string_view gradients, steps, prefix;
    };
    constexpr Level levels[] = {{"Gradients", "Differentiation", ""},
                                {"Glob. lev. Gradients", "Glob. lev. Diff.", "GLB"},
                                {"Syst. lev. Gradients", "Syst. lev. Diff.", "SYS"},
                                {"Gener. Distr. Gradients", "Gdis. lev. Diff.", "GDS"}};
    for (const Level& level : levels) {
      const std::string prefix(level.prefix), key = "CAL DIFF " + prefix;
      int method = DAGEIC(prefix + "GRADIENT CAL");
      constexpr int oneWay = 2;
      if (method < 1 || method > 3) method = oneWay;
      add("", level.gradients,
          word(method, {"Analytical", "One Way Incrementation", "Two Way Incrementation"}));
      add("", level.steps, "Uspace Increments");
      addNumber("Gradients:", key + "US1");
      addNumber("Hessians:", key + "US2");
      add("", "", "Parameter Increments");
      addNumber("Relative:", key + "PIR");
      addNumber("Absolute:", key + "PIA");
      addNumber("Limit:", key + "PIL");
    }
  }

  void addIntermediateResults() {
    struct Level {
      std::string_view label, setting;
    };
    constexpr Level levels[] = {{"General    : ", "CAL INTM RES"},
                                {"Global calc: ", "CAL GLBINTM RS"},
                                {"System calc: ", "CAL SYSINTM RS"},
                                {"Gener. Dist: ", "CAL GDSINTM RS"}};
    std::string_view title = "Intermediate results";
    for (const Level& level : levels) {
      const auto text = word(count(level.setting), {"None", "Low", "Medium", "Excessive"});
      add("", title, std::string(level.label) + std::string(text));
      title = "";
    }
    add("", "",
        DAGEIC("SHO INTM RES") == 1 ? "Shown during calculation" : "Not shown during calculation");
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
