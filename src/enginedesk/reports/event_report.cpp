// The definitions of events.
#include "base/listing/report_table.h"
#include "base/text.h"
#include "engine/objects/events.h"
#include "enginedesk/reports/definition_reports.h"
#include "enginedesk/reports/named_objects.h"

namespace korvelt {
namespace {

enum Column { Type = 1, Subevent, Subtype, Contents };

class EventReport {
 public:
  EventReport()
      : table_({.name = "EVENT",
                .header = {"EVENT"},
                .fields = {{"Event-type", "Type of the event", FieldForm::Text, 12, 0, 0},
                           {"Subevent", "Name of the subevent", FieldForm::Text, 12, 0, 13},
                           {"Subtype", "Type of the subevent", FieldForm::Text, 12, 0, 26},
                           {"Contents", "Contents of a single event or the subevents",
                            FieldForm::Text, 40, 0, 39}},
                .width = 95}) {
    table_.explainFields();
    table_.space();
  }

  bool goesOn() const { return table_.goesOn(); }
  Status finish() {
    table_.space();
    return table_.finish();
  }

  void print(const std::string& name) {
    const std::string type = PIGETY(ModelObject::Event, name);
    std::vector<std::string> subevents;
    if (type != eventType::single && PIGESE(name, subevents) != Status::Ok) subevents.clear();
    table_.need(static_cast<int>(subevents.size()) + 12);
    table_.space();
    table_.objectBox("Event", PDGENA(PDFIRE(ModelObject::Event, name)),
                     PIGEDE(ModelObject::Event, name));
    table_.space();
    table_.headings();
    PTPCVA(Type, CSEDIT(type, Edit::Initial));
    if (type == eventType::single) {
      printSingle(name);
    } else if (type == eventType::conditioned && subevents.size() == 2) {
      PTPCVA(Contents, subevents[0] + " conditioned on " + subevents[1]);
      table_.record();
    } else {
      for (const std::string& each : subevents)
        if (!printSubevent(each)) return;
    }
    table_.space();
  }

 private:
  void printSingle(const std::string& name) {
    std::string contents;
    (void)PIEVTX(name, contents);
    PTPCVA(Contents, contents);
    if (!table_.record()) return;
    InputValue measured;
    if (PIGEMV(name, measured) != Status::Ok || measured.isNumber()) return;
    PTPCVA(Contents,
           "Measured variable: " + measured.variable +
               (measured.coordinate > 0 ? "-" + std::to_string(measured.coordinate) : ""));
    table_.record();
  }

  bool printSubevent(const std::string& name) {
    const std::string type = PIGETY(ModelObject::Event, name);
    std::string contents = "is not an event";
    std::vector<std::string> subevents;
    if (type == eventType::single)
      (void)PIEVTX(name, contents);
    else if (!type.empty() && PIGESE(name, subevents) == Status::Ok)
      contents = std::to_string(subevents.size()) + " sub-events";
    PTPCVA(Subevent, name);
    PTPCVA(Subtype, CSEDIT(type, Edit::Initial));
    PTPCVA(Contents, contents);
    return table_.record();
  }

  ReportTable table_;
};

}  // namespace

Status RPEVNT(const std::vector<std::string>& events) {
  PTNEWP();
  EventReport report;
  return printNamed(ModelObject::Event, events, "There is no event named:", report);
}

}  // namespace korvelt
