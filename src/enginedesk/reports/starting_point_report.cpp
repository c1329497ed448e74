// What analyses start from: points of the engineer, and parameter studies.
#include "base/listing/report_table.h"
#include "base/refusal.h"
#include "base/text.h"
#include "engine/objects/assignments.h"
#include "engine/objects/points.h"
#include "enginedesk/reports/definition_reports.h"

namespace korvelt {
namespace {

enum Column { Name = 1, Type, Coordinate, Value };

ReportLayout layoutOf(ModelObject kind) {
  const bool isEvent = kind == ModelObject::Event;
  const std::string what = isEvent ? "event" : "variable";
  return sideBySide(
      {.name = isEvent ? "STPEVE" : "STPVAR",
       .header = {"STARTING POINTS FORM-SORM"},
       .fields = {
           {isEvent ? "Event" : "Variable", "Name of the " + what, FieldForm::Text, 12},
           {"Type", "Type of " + what, FieldForm::Text, 12},
           isEvent ? PrintField{"Variable", "Variable assigned a start point", FieldForm::Text, 17}
                   : PrintField{"Coord", "Coordinate", FieldForm::Text, 5},
           {"Value", "Starting point value", FieldForm::Exponent, 16, 9}}});
}

bool readStart(ModelObject kind, const std::string& name, EventStart& start) {
  if (kind == ModelObject::Event) return PIFLSP(name, start) == Status::Ok;
  VariableStart values;
  if (PIFLVS(name, values) != Status::Ok) return false;
  for (const std::optional<double>& value : values)
    start.push_back({noRecord, static_cast<int>(start.size()) + 1, value});
  return true;
}

std::string labelOf(ModelObject kind, const EventStart& start, const EventStartEntry& entry) {
  if (kind == ModelObject::Event)
    return PIGEVC(InputValue(PDGENA(entry.variable), entry.coordinate));
  return start.size() > 1 ? std::to_string(entry.coordinate) : "";
}

Status printStarts(ModelObject kind, const std::vector<std::string>& names) {
  PTNEWP();
  ReportTable table(layoutOf(kind));
  table.explainFields();
  table.space(2);
  table.box({"Starting Points for FORM-SORM optimization"});
  table.space(2);
  table.headings();
  bool areRead = true;
  for (const std::string& name : names) {
    if (!table.goesOn()) break;
    EventStart start;
    if (!readStart(kind, name, start)) {
      const std::string what = kind == ModelObject::Event ? "event" : "variable";
      line("Error detected for", what, name);
      line("Print for this", what, "is skipped");
      MSGUSE(Level::Note);
      areRead = false;
      continue;
    }
    table.space();
    table.need(static_cast<int>(start.size()) + 2);
    PTPCVA(Name, name);
    PTPCVA(Type, CSEDIT(PIGETY(kind, name), Edit::Initial));
    for (const EventStartEntry& entry : start) {
      PTPCVA(Coordinate, labelOf(kind, start, entry));
      if (entry.value)
        PTPDVA(Value, *entry.value);
      else
        PTPFTX(Value, " Default");
      if (!table.record()) break;
    }
  }
  table.space();
  const Status status = table.finish();
  return areRead ? status : Status::Failed;
}

}  // namespace

Status RPSPVR(const std::vector<std::string>& variables) {
  return printStarts(ModelObject::Variable, variables);
}
Status RPSPEV(const std::vector<std::string>& events) {
  return printStarts(ModelObject::Event, events);
}

Status RPPSTD() {
  enum StudyColumn { Variable = 1, Parameter, Number, StudyValue };
  const std::vector<AssignedStudy> studies = activeStudies();
  if (studies.empty()) return refuseAt(Level::WarningInBox, "No parameter study defined");
  ReportTable table(
      {.name = "DEFPST",
       .header = {"DEFINITION OF PARAMETER STUDY"},
       .fields = {{"Variable", "Name of the variable", FieldForm::Text, 12, 0, 0},
                  {"Parameter", "Name of parameter if not a fixed variable", FieldForm::Text, 12, 0,
                   13},
                  {"Number", "Number of values specified", FieldForm::Integer, 6, 0, 26},
                  {"Value", "Values specified for parameter study", FieldForm::Exponent, 16, 9,
                   33}},
       .width = 49});
  table.explainFields();
  table.space(2);
  table.box({"Assigned parameter study"});
  table.space(2);
  table.headings();
  for (const AssignedStudy& study : studies) {
    PTPCVA(Variable, study.variable);
    PTPCVA(Parameter, study.inputName.empty() ? "Constant" : study.inputName);
    PTPIVA(Number, static_cast<int>(study.values.size()));
    for (const double value : study.values) {
      PTPDVA(StudyValue, value);
      if (!table.record()) break;
    }
  }
  table.space();
  return table.finish();
}

}  // namespace korvelt
