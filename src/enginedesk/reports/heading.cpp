#include "enginedesk/reports/heading.h"

#include <algorithm>
#include <cmath>

#include "base/number_fields.h"
#include "base/numbers.h"
#include "base/text.h"
#include "database/standard_settings.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/finding.h"
#include "engine/results/queries.h"

namespace korvelt {
namespace {

class Heading {
 public:
  Heading(const StoredResult& result, const HeadingSubject& subject)
      : result_(result),
        subject_(subject),
        type_(static_cast<AnalysisType>(PIGEAT(result).type)),
        isNested_(hasGlobalEvent(result)),
        common_(result.common()) {
    switch (type_) {
      case AnalysisType::ProcessProbability:
        colon_ = 30;
        break;
      case AnalysisType::Deterministic:
        colon_ = 27;
        break;
      default:
        break;
    }
    if (subject.of == HeadingSubject::Of::Generated) colon_ = 18;
  }

  std::vector<std::string> lines() {
    const std::size_t titles = addTitles();
    addResult();
    addObject();
    if (type_ != AnalysisType::Deterministic) add("Analysis method", RSIDNM(PIGEAT(result_)));
    if (result_.step() > 0 && hasStudy(result_)) addStep();
    centreTitles(titles);
    return std::move(lines_);
  }

 private:
  using Of = HeadingSubject::Of;

  void add(std::string_view label, std::string_view value) {
    std::string& line = lines_.emplace_back(label);
    placeText(line, colon_, ":");
    placeText(line, colon_ + 2, value);
  }
  void addBelow(std::string_view value) {
    if (!value.empty()) placeText(lines_.emplace_back(), colon_ + 2, value);
  }

  std::size_t addTitles() {
    for (const Setting<std::string>& setting : titleSettings.ofUser)
      if (std::string title = get(setting); !title.empty()) lines_.push_back(std::move(title));
    const std::size_t titles = lines_.size();
    if (titles > 0) lines_.emplace_back(ReportTable::divider);
    return titles;
  }

  void centreTitles(std::size_t titles) {
    std::size_t longest = 0;
    for (const std::string& line : lines_) longest = std::max(longest, line.size());
    for (std::size_t i = 0; i < titles; ++i)
      lines_[i] = CSEDIT(lines_[i], Edit::Centre, static_cast<int>(longest));
  }

  void addResult() {
    const std::string& name = result_.name();
    if (CsEqualNc(name, PIGEDT(analysisSettings.result))) return;
    add("Result name", name);
    addBelow(PIGEDE(ModelObject::Result, name));
  }

  std::string_view labelOfObject() const {
    if (subject_.of == Of::Generated) return "Fractile of";
    const bool isInner = subject_.of == Of::System && isNested_;
    switch (type_) {
      case AnalysisType::Probability:
        return "Probability of";
      case AnalysisType::CrossingRate:
        return isInner ? "Probability of" : "Crossing Rate of";
      case AnalysisType::Distribution:
      case AnalysisType::ProcessDistribution:
        return "Distribution of";
      case AnalysisType::DeterministicRun:
        return "Initial crack";
      case AnalysisType::Deterministic:
        return "Deterministic analysis of";
      case AnalysisType::ProcessProbability:
        return isInner ? "Probability of" : "First Passage Probability of";
    }
    return {};
  }

  std::string nameOfObject() const {
    if (!subject_.text.empty()) return subject_.text + condition();
    if (!isNested_ || subject_.of == Of::Object)
      return common_.value(item::objectName).value_or("");
    if (subject_.of == Of::System) return common_.value(item::probabilityEventName).value_or("");
    const int variable = common_.value(item::generatedVariables, subject_.generated).value_or(0);
    return common_.value(item::variableName, variable).value_or("");
  }

  // " given S < 120"
  std::string condition() const {
    const std::string object = common_.value(item::objectName).value_or("");
    const std::size_t at = object.find(givenCondition);
    return at == std::string::npos ? "" : object.substr(at);
  }

  void addObject() {
    add(labelOfObject(), nameOfObject());
    if (subject_.of != Of::Generated || !isNested_)
      for (const std::string& line : common_.values(item::objectDescription)) addBelow(line);
    if (isNested_ && subject_.of != Of::Object)
      lines_.emplace_back("Conditioned on global linearization point");
  }

  void addStep() {
    const std::vector<std::string> names = RPPSNM(result_);
    const std::vector<double> values = RPPSVL(result_);
    for (std::size_t i = 0; i < std::min(names.size(), values.size()); ++i)
      add(i == 0 ? "Parameter study" : "", names[i] + " = " + asText(values[i]));
  }

  const StoredResult& result_;
  const HeadingSubject& subject_;
  const AnalysisType type_;
  const bool isNested_;
  const StoredPart common_;
  int colon_ = 18;
  std::vector<std::string> lines_;
};

bool isSimulated(const StoredResult& result) {
  const int method = PIGEAT(result).method;
  return method == static_cast<int>(AnalysisMethod::DirectionalSimulation) ||
         method == static_cast<int>(AnalysisMethod::MonteCarlo) ||
         method == static_cast<int>(AnalysisMethod::LatinHypercube);
}

using Words = std::pair<std::string_view, std::string_view>;

template <std::size_t n>
std::string_view wordFor(std::string_view name, const Words (&table)[n]) {
  for (const auto& [part, word] : table)
    if (CsFindNc(part, name) != std::string_view::npos) return word;
  return {};
}

std::string confidenceBound(std::string_view name) {
  const double level = get(presentationSettings.confidence);
  const bool isWhole = std::abs(level - std::round(level)) <= 1e-4;
  const bool isLower = name.ends_with("-Lo");
  return std::string(isLower ? "Lower " : "Upper ") +
         (isWhole ? integerField(std::lround(level), 4) : fixedField(level, 4, 1)) +
         "% confidence bound for";
}

}  // namespace

void RPHDOT(ReportTable& table, const StoredResult& result, const HeadingSubject& subject) {
  table.box(Heading(result, subject).lines());
}

std::string RPPSLB(const StoredResult& result, StudiedItem kind, std::string_view name) {
  if (kind == StudiedItem::Importance) {
    constexpr std::string_view group = "ImpGroup-";
    const bool isGroup = CsEqualNc(name.substr(0, group.size()), group);
    return "Importance factor for " +
           (isGroup ? "Group number " + std::string(name.substr(group.size())) : std::string(name));
  }
  constexpr Words quantities[] = {{"BETA", "Reliability index"},
                                  {"PROBABILITY", "Probability"},
                                  {"CRORAT", "Crossing Rate"},
                                  {"CORR", "Correction"},
                                  {"LOG10P", "Log10(Probability)"},
                                  {"LOGP", "Log10(Probability)"},
                                  {"PROB", "Probability"},
                                  {"MEAN", "Mean"},
                                  {"STANDARD-DEV", "Standard Deviation"},
                                  {"SKEWNESS", "Skewness"},
                                  {"KURTOSIS", "Kurtosis"}};
  constexpr Words qualifiers[] = {{"-LOWER", "Lower bound of"},
                                  {"-UPPER", "Upper bound of"},
                                  {"COV-", "Coefficient of Variation of"},
                                  {"STDV-", "Standard deviation of"}};
  std::string quantity(wordFor(name, quantities));
  if (quantity.empty()) quantity = name;
  const bool isBound = CsFindNc("CONF-", name) != std::string_view::npos;
  const bool isEstimated = !isBound && isSimulated(result);
  const std::string prefix =
      isBound ? confidenceBound(name) : std::string(wordFor(name, qualifiers));
  if (!prefix.empty()) return prefix + (isEstimated ? " estimated " : " ") + quantity;
  std::string label = isEstimated ? "Estimated " + quantity : quantity;
  if (CsFindNc("-FORM", name) != std::string_view::npos) label += " (FORM)";
  if (CsFindNc("-SORM", name) != std::string_view::npos) label += " (SORM)";
  return label;
}

}  // namespace korvelt
