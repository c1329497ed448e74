#include "enginedesk/reports/point_table.h"

#include "base/listing/report_table.h"
#include "base/text.h"
#include "distributions/standard_normal.h"
#include "engine/basis/analysis_settings.h"
#include "engine/results/queries.h"
#include "enginedesk/reports/event_texts.h"

namespace korvelt {
namespace {

constexpr std::string_view generatedType = "GeneratedDis";

// A large value of a load brings the event nearer, a small one of a resistance.
std::string_view markerOf(double probability) {
  if (probability > 0.99) return " +++";
  if (probability > 0.9) return " ++";
  if (probability > 0.5) return " +";
  if (probability < 0.01) return " ---";
  if (probability < 0.1) return " --";
  if (probability < 0.5) return " -";
  return "";
}

class PointTable {
 public:
  PointTable(const StoredResult& result, const PrintedPoint& point)
      : result_(result),
        point_(point),
        part_(result.part(point.part)),
        common_(result.common()),
        showsV_(get(presentationSettings.showsV)),
        showsAuxiliaries_(get(presentationSettings.showsAuxiliaries)),
        table_(layout()) {}

  Status print() {
    table_.need(10);
    table_.space(2);
    table_.centred(title());
    table_.space();
    if (point_.isOneOfSeveral) printEvents();
    table_.headings();

    std::vector<int> generated;
    std::size_t first = 1;  // the values of the variables stand one after the other
    for (const int variable : part_.values(item::variableNumbers)) {
      if (!table_.goesOn()) break;
      const auto type = common_.value(item::variableType, variable).value_or("");
      if (type == generatedType) generated.push_back(variable);
      const int dimension = common_.value(item::variableDimension, variable).value_or(1);
      constexpr std::string_view alwaysShown = "Auxil-UVarTm";
      if (isShown(variable) || type == alwaysShown) printVariable(part_, variable, first);
      first += static_cast<std::size_t>(dimension);
    }
    for (const int variable : generated) printGenerated(variable);
    return table_.finish();
  }

 private:
  ReportLayout layout() const {
    std::vector<PrintField> fields{
        {"Variable", "Variable name", FieldForm::Text, 12, 0, 0},
        {"Type", "Variable type", FieldForm::Text, 12, 0, 13},
        {" Value", "Linearization point", FieldForm::Exponent, 16, 9, 26}};
    int column = 43;
    if (showsV_) {
      fields.push_back({"V-space", "Corresponding V-space point", FieldForm::Fixed, 8, 4, column});
      column += 9;
    }
    fields.push_back({"Prob", "Corresponding probability: DistributionFunction(Value)",
                      FieldForm::Fixed, 8, 6, column});
    fields.push_back({" ", "(+) if a load variable, (-) if a resistance variable", FieldForm::Text,
                      4, 0, column + 9});
    return {.name = "LINTBL",
            .header = {"FORM/SORM ANALYSIS"},
            .fields = std::move(fields),
            .width = showsV_ ? 65 : 56,
            .isPart = true};
  }

  std::string title() const {
    const bool nested = hasGlobalEvent(result_);
    std::string text = !nested ? "Linearization point"
                       : point_.part.type == PartType::GlobalEvent
                           ? "Global linearization point"
                           : "Conditional linearization point";
    const std::string event =
        common_.value(nested ? item::probabilityEventName : item::objectName).value_or("");
    if (point_.isOfUnion || point_.isOneOfSeveral)
      text += " number " + std::to_string(std::max(point_.part.second, 1));
    if (point_.isOfUnion) text += " of subevent number " + std::to_string(point_.part.first);
    return point_.isOfUnion || point_.isOneOfSeveral ? text + " of " + event : text;
  }

  void printEvents() {
    std::string line;
    placeText(line, 12, "Subevent      Definition");
    table_.line(line);
    line.clear();
    placeText(line, 12, std::string(12, '-') + "  " + std::string(40, '-'));
    table_.line(line);
    const std::vector<int> events = part_.values(item::eventNumbers);
    const std::vector<int> points = part_.values(item::type);  // at which they were linearised
    for (std::size_t i = 0; i < std::min(events.size(), points.size()); ++i) {
      line.clear();
      placeText(line, 12, common_.value(item::singleEventName, events[i]).value_or(""));
      placeText(line, 25, definitionOfEvent(common_, events[i]));
      if (points[i] < point_.part.second) line += "   Linearized above";
      table_.line(line);
    }
    table_.space();
  }

  bool isShown(int variable) const {
    return showsAuxiliaries_ || common_.value(item::madeByEngine, variable).value_or(0) != 1;
  }

  // `first` is where its values begin, from 1.
  void printVariable(const StoredPart& part, int variable, std::size_t first) {
    PTPCVA(1, common_.value(item::variableName, variable).value_or(""));
    PTPCVA(2, common_.value(item::variableType, variable).value_or(""));
    const int dimension = common_.value(item::variableDimension, variable).value_or(1);
    const int firstV = common_.value(item::firstV, variable).value_or(0);
    for (int i = 0; i < dimension && table_.goesOn(); ++i) {
      const auto value = part.value(item::pointX, static_cast<int>(first) + i);
      if (!value) break;
      PTPDVA(3, *value);
      const auto v = firstV > 0 ? part.value(item::pointV, firstV + i) : std::nullopt;
      if (v) {
        int field = 4;
        if (showsV_) PTPDVA(field++, *v);
        const double probability = normalProbability(*v);
        PTPDVA(field++, probability);
        PTPCVA(field, markerOf(probability));
      }
      table_.record();
    }
  }

  void printGenerated(int generated) {
    if (!table_.goesOn()) return;
    PTPFTX(1,
           "Linearization of Generated Distribution: " +
               common_.value(item::variableName, generated).value_or(""),
           TextRoom::RestOfLine);
    table_.record();
    PartKey key = point_.part;
    key.type = PartType::GeneratedDistribution;
    key.object = common_.value(item::generatedNumber, generated).value_or(0);
    const StoredPart part = result_.part(key);
    for (const int variable : part.values(item::variableNumbers)) {
      const int first = common_.value(item::firstZ, variable).value_or(0);
      if (isShown(variable) && first > 0)
        printVariable(part, variable, static_cast<std::size_t>(first));
    }
  }

  const StoredResult& result_;
  const PrintedPoint& point_;
  const StoredPart part_, common_;
  const bool showsV_, showsAuxiliaries_;
  ReportTable table_;
};

}  // namespace

Status RPLINP(const StoredResult& result, const PrintedPoint& point) {
  return PointTable(result, point).print();
}

}  // namespace korvelt
