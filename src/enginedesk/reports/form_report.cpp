// Results of FORM and SORM: of each cut set, of a union of them, and of a global event.
#include <algorithm>
#include <cmath>

#include "base/number_fields.h"
#include "base/text.h"
#include "enginedesk/reports/event_texts.h"
#include "enginedesk/reports/point_table.h"
#include "enginedesk/reports/result_reports.h"
#include "enginedesk/reports/result_tables.h"

namespace korvelt {
namespace {

using Value = std::optional<double>;

std::string scientific(double value) { return exponentField(value, 12, 5); }

std::string headerOf(ReportPart what) {
  switch (what) {
    case ReportPart::Importance:
      return "IMPORTANCE FACTORS";
    case ReportPart::Sensitivity:
      return "PARAMETRIC SENSITIVITY";
    case ReportPart::Summary:
    case ReportPart::All:
      break;
  }
  return "FORM/SORM ANALYSIS";
}
std::vector<std::string> headersOf(ReportPart what) {
  std::vector<std::string> headers{headerOf(what)};
  if (what == ReportPart::Summary) headers.emplace_back("SUMMARY TABLE");
  return headers;
}

// By FORM and by SORM; the second one counts when there is one.
struct Orders {
  Value form, sorm;
  const Value& best() const { return sorm ? sorm : form; }
};

Orders read(const StoredPart& part, const ResultItem<double>& form,
            const ResultItem<double>& sorm) {
  return {part.value(form), part.value(sorm)};
}

// By a simulation that began with FORM.
struct Simulated {
  std::string_view method;
  Value probability, deviation, beta;
  int simulations = 0;
};

Simulated readSimulated(const StoredResult& result) {
  const auto method = static_cast<AnalysisMethod>(PIGEAT(result).method);
  const StoredPart part = result.ofMethod();
  const auto read = [&](std::string_view name, const ResultItem<double>& beta) {
    return Simulated{name, part.value(item::probability), deviationOfProbability(part),
                     part.value(beta), part.value(item::simulations).value_or(0)};
  };
  if (method == AnalysisMethod::AxisOrthogonalSimulation)
    return read("AXOR", item::betaAxisOrthogonal);
  if (method == AnalysisMethod::DesignPointSimulation) return read("DSPS", item::betaDesignPoint);
  return {};
}

// Sensitivities of several quantities of a part, one table after the other.
class Sensitivities {
 public:
  Sensitivities(const StoredPart& part, ReportPart what, const StoredResult& result)
      : part_(part),
        within_(what == ReportPart::Sensitivity ? Within::Alone : Within::Report),
        result_(result) {}

  void print(const ResultItem<double>& item, std::string_view column, std::string_view quantity,
             const Value& value) {
    if (!value || status != Status::Ok || PTPEND()) return;
    status = RPSENS(part_, within_, result_, {item, column, quantity, *value});
    if (within_ == Within::Alone) within_ = Within::Listing;
  }

  void printLogarithm(const Value& probability) {
    if (!probability || *probability <= 0 || !part_.has(item::sensitivityLogProbability)) return;
    print(item::sensitivityLogProbability, "dLg10/dPar", "Log10(Prob)", std::log10(*probability));
  }

  Status status = Status::Ok;

 private:
  const StoredPart& part_;
  Within within_;
  const StoredResult& result_;
};

bool wants(ReportPart what, ReportPart part) { return what == ReportPart::All || what == part; }

// ---- One cut set, or the global event, or in a process the union of all cut sets

class EventReport {
 public:
  EventReport(ReportPart what, const StoredResult& result, PartKey key, bool isOfUnion)
      : what_(what),
        result_(result),
        key_(key),
        isOfUnion_(isOfUnion),
        part_(result.part(key)),
        common_(result.common()),
        probability_(read(part_, item::probabilityForm, item::probabilitySorm)),
        beta_(read(part_, item::betaForm, item::betaSorm)),
        density_(read(part_, item::densityForm, item::densitySorm)),
        rate_(read(part_, item::crossingRateForm, item::crossingRateSorm)),
        simulated_(readSimulated(result)) {}

  Status print() {
    ReportTable table(
        {.name = "CUTTBL",
         .header = headersOf(what_),
         .fields = {{"Subevent", "Name of the subevent", FieldForm::Text, 12, 0, 0},
                    {"Definition", "Definition of the single event", FieldForm::Text, 40, 0, 13}},
         .width = 53,
         .isPart = isOfUnion_});
    if (isOfUnion_) {
      printNumber(table);
    } else if (what_ != ReportPart::Sensitivity) {
      table.space();
      RPHDOT(table, result_,
             {.of = isCutSet() ? HeadingSubject::Of::System : HeadingSubject::Of::Object});
      table.space(2);
    }
    if (!part_.exists()) {
      table.centred("No results have been calculated");
      table.space();
      return table.finish();
    }
    if (what_ == ReportPart::Summary || what_ == ReportPart::All) {
      printSummary(table);
      if (isCutSet()) printEvents(table);
    }
    if (const Status status = table.finish(); status != Status::Ok || PTPEND()) return status;
    return printDetails();
  }

 private:
  bool isGlobal() const { return key_.type == PartType::GlobalEvent; }
  bool isCutSet() const { return key_.type == PartType::CutSet; }
  // 1 one event, 2 or 3 an intersection; 0 a condition, which has no points of its own.
  int geometry() const { return part_.value(item::type).value_or(1); }
  int points() const {
    if (key_.type == PartType::Union) return 0;
    return part_.value(item::linearisations).value_or(std::min(geometry(), 1));
  }

  void printNumber(ReportTable& table) const {
    table.need(10);
    table.space(2);
    table.box({"Subevent number " + std::to_string(key_.first) +
               " in union: " + common_.value(item::objectName).value_or("")});
    table.space();
  }

  void printSummary(ReportTable& table) const {
    const auto line = [&](std::string_view method, std::string_view label, int width,
                          const Value& value, std::string (*written)(double)) {
      if (value)
        table.centred(std::string(method) + padded(" " + std::string(label), width) +
                      written(*value));
    };
    const auto both = [&](std::string_view label, int width, const Orders& value,
                          std::string (*written)(double)) {
      line("FORM", label, width, value.form, written);
      line("SORM", label, width, value.sorm, written);
    };
    const auto index = [](double value) { return fixedField(value, 8, 4); };
    both("Probability:", 28, probability_, scientific);
    line(simulated_.method, "Probability:", 28, simulated_.probability, scientific);
    line(simulated_.method, "Standard deviation:", 28, simulated_.deviation, scientific);
    table.space();
    both("Reliability index:", 32, beta_, index);
    line(simulated_.method, "Reliability index:", 32, simulated_.beta, index);
    if (simulated_.simulations > 0)
      table.centred(std::string(simulated_.method) + padded(" Simulations:", 32) +
                    integerField(simulated_.simulations, 8));
    both("d(Probability)   :", 28, density_, scientific);
    both(isGlobal() ? "Average Crossing Rate:" : "Crossing Rate    :", 28, rate_, scientific);
    table.space(isGlobal() ? 2 : 1);
  }

  void printEvents(ReportTable& table) const {
    if (geometry() >= 2) {
      table.space();
      table.centred(geometry() == 2 ? "U-space Geometry:   Small Intersection"
                                    : "U-space Geometry:   Large Intersection");
      table.space();
      table.centred("Number of linearization points:   " + std::to_string(points()));
    }
    if (geometry() >= 2 || isOfUnion_) {
      const std::vector<int> events = part_.values(item::eventNumbers);
      table.space(2);
      table.centred(events.size() < 2 ? "Description of subevent" : "Description of subevents");
      table.space();
      table.headings();
      for (const int event : events) {
        PTPCVA(1, common_.value(item::singleEventName, event).value_or(""));
        PTPCVA(2, definitionOfEvent(common_, event));
        if (!table.record()) return;
      }
    }
    table.space();
  }

  Status printDetails() const {
    const bool nested = hasGlobalEvent(result_);
    if (!nested || isGlobal()) {
      if (wants(what_, ReportPart::Importance)) {
        const Status status = RPIMPF(part_, Within::Report, result_);
        if (status != Status::Ok || PTPEND()) return status;
      }
      if (wants(what_, ReportPart::Sensitivity)) {
        Sensitivities tables(part_, what_, result_);
        tables.print(item::sensitivityProbability, "dProb/dPar", "Probability",
                     probability_.best());
        tables.print(item::sensitivityBeta, "dBeta/dPar", "Beta", beta_.best());
        tables.printLogarithm(probability_.best());
        tables.print(item::sensitivityDensity, "d(dP)/dPar", "Probability derivative",
                     density_.best());
        tables.print(item::sensitivityRate, "dRate/dPar", "Crossing Rate", rate_.best());
        if (tables.status != Status::Ok || PTPEND()) return tables.status;
      }
    }
    if (what_ != ReportPart::All) return Status::Ok;
    for (int point = 1; point <= points(); ++point) {
      PrintedPoint printed{.part = key_, .isOfUnion = isOfUnion_, .isOneOfSeveral = geometry() > 1};
      if (!isGlobal()) printed.part.second = point;  // that of a global event stands with it
      if (const Status status = RPLINP(result_, printed); status != Status::Ok || PTPEND())
        return status;
    }
    return Status::Ok;
  }

  const ReportPart what_;
  const StoredResult& result_;
  const PartKey key_;
  const bool isOfUnion_;
  const StoredPart part_, common_;
  const Orders probability_, beta_, density_, rate_;
  const Simulated simulated_;
};

// ---- A union

class UnionReport {
 public:
  UnionReport(ReportPart what, const StoredResult& result)
      : what_(what), result_(result), part_(result.part({.type = PartType::Union})) {}

  // How many cut sets follow.
  int cutSets() const { return part_.value(item::cutSets).value_or(0); }

  Status print() const {
    if (what_ == ReportPart::Summary || what_ == ReportPart::All) {
      if (const Status status = printBounds(); status != Status::Ok || PTPEND()) return status;
    }
    if (wants(what_, ReportPart::Importance)) {
      const Within within = what_ == ReportPart::All ? Within::Report : Within::Alone;
      if (const Status status = RPIMPF(part_, within, result_); status != Status::Ok || PTPEND())
        return status;
    }
    if (!wants(what_, ReportPart::Sensitivity)) return Status::Ok;
    // The larger probability and the smaller index belong together.
    Sensitivities tables(part_, what_, result_);
    const Value probability = part_.value(item::probabilityUpper);
    tables.print(item::sensitivityProbability, "dProb/dPar", "Probability", probability);
    if (part_.has(item::sensitivityBeta))
      tables.print(item::sensitivityBeta, "dBeta/dPar", "Beta", part_.value(item::betaLower));
    tables.printLogarithm(probability);
    return tables.status;
  }

 private:
  static constexpr std::size_t groups = 3;  // pairs of cut sets in a line

  Status printBounds() const {
    const std::vector<int> numbers = part_.values(item::cutSetNumbers);
    const std::size_t count = std::clamp<std::size_t>(numbers.size(), 1, groups);
    std::vector<PrintField> fields;
    for (int column = 0; fields.size() < 3 * count; column += 23) {
      fields.push_back({"Subi", "Subevent number i", FieldForm::Integer, 4, 0, column});
      fields.push_back({"Subj", "Subevent number j", FieldForm::Integer, 4, 0, column + 5});
      fields.push_back(
          {"Probability", "Intersection Probability", FieldForm::Exponent, 12, 5, column + 10});
    }
    ReportTable table({.name = "FOSTBL",
                       .header = headersOf(what_),
                       .fields = std::move(fields),
                       .width = 23 * static_cast<int>(count) - 1});
    table.space();
    RPHDOT(table, result_);
    table.space(2);
    if (!part_.exists()) {
      table.centred("No results have been calculated");
      table.space();
      return table.finish();
    }
    const auto bound = [&](std::string_view label, const ResultItem<double>& item, bool isIndex) {
      const Value value = part_.value(item);
      const std::string text = !value    ? "Undefined"
                               : isIndex ? fixedField(*value, 8, 4)
                                         : scientific(*value);
      constexpr std::size_t width = 39;
      table.centred(std::string(label) + std::string(width - label.size() - text.size(), ' ') +
                    text);
    };
    bound("Lower Probability:", item::probabilityLower, false);
    bound("Upper Probability:", item::probabilityUpper, false);
    bound("Lower Beta:", item::betaLower, true);
    bound("Upper Beta:", item::betaUpper, true);
    table.space(2);
    table.centred("Number of subevents:    " + std::to_string(cutSets()));
    table.space(2);
    table.centred("Subevent Intersection Probabilities:");
    table.space();
    table.headings();
    printPairs(table, numbers);
    return table.finish();
  }

  void printPairs(ReportTable& table, const std::vector<int>& numbers) const {
    const std::vector<double> probabilities = part_.values(item::cutSetCorrelations);
    std::size_t at = 0;  // lower triangle by rows
    for (std::size_t i = 0; i < numbers.size(); ++i) {
      for (std::size_t j = 0; j <= i && at < probabilities.size(); ++j, ++at) {
        const int field = 3 * static_cast<int>(j % groups) + 1;
        PTPIVA(field, numbers[i]);
        PTPIVA(field + 1, numbers[j]);
        PTPDVA(field + 2, probabilities[at]);
        const bool isLast = j == i || j % groups == groups - 1;
        if (isLast && !table.record()) return;
      }
    }
  }

  const ReportPart what_;
  const StoredResult& result_;
  const StoredPart part_;
};

}  // namespace

Status RPFSRS(ReportPart what, const StoredResult& result) {
  PTNEWP();
  const bool isConditional = hasCondition(result);
  const bool isNested = hasGlobalEvent(result);
  const bool isUnion = !isNested && !isConditional && isOfUnion(result).value_or(false);
  int cutSets = 1;
  if (isUnion) {
    const UnionReport report(what, result);
    const int type = PIGEAT(result).type;
    const bool isProcess = type == static_cast<int>(AnalysisType::CrossingRate) ||
                           type == static_cast<int>(AnalysisType::ProcessProbability);
    const Status status = isProcess
                              ? EventReport(what, result, {.type = PartType::Union}, false).print()
                              : report.print();
    if (status != Status::Ok || PTPEND()) return status;
    cutSets = report.cutSets();
  }
  if (isNested) {
    const Status status = EventReport(what, result, {.type = PartType::GlobalEvent}, false).print();
    if (status != Status::Ok || PTPEND() || what != ReportPart::All) return status;
  }
  for (int cutSet = 1; cutSet <= cutSets; ++cutSet) {
    const PartKey key{.type = PartType::CutSet, .first = cutSet};
    const Status status = EventReport(what, result, key, isUnion).print();
    if (status != Status::Ok || PTPEND()) return status;
  }
  return Status::Ok;
}

}  // namespace korvelt
