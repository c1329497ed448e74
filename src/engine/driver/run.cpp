// What can be analysed: requests are checked here, and variables become events.
#include "engine/driver/run.h"

#include "base/messages.h"
#include "base/text.h"
#include "base/warnings_once.h"
#include "database/settings.h"
#include "engine/driver/course.h"
#include "engine/objects/events.h"
#include "engine/objects/life.h"
#include "engine/results/queries.h"

namespace korvelt {
namespace {

constexpr int refused = 1;

// The events that a run makes for itself. People read in their messages what stands in the setting
// of the same name.
constexpr std::string_view ofVariable = "DDUMMYNAME_1";
constexpr std::string_view ofCondition = "DDUMMYNAME_2";
constexpr std::string_view conditioned = "DDUMMYNAME_3";

void deleteEvents(const std::vector<std::string>& names) {
  const HiddenMessages quiet(4);
  std::vector<std::string> existing;
  for (const std::string& name : names)
    if (PIEXOB(ModelObject::Event, name)) existing.push_back(name);
  if (!existing.empty()) PIDEOB(ModelObject::Event, existing);
}

// An event of the user may have the name already.
std::string unusedEventName(std::string name) {
  while (PIEXOB(ModelObject::Event, name)) name += '_';
  return name;
}

bool isOneOf(std::string_view relation, std::string_view allowed) {
  return relation.size() == 1 && allowed.find(relation) != std::string_view::npos;
}

bool isProcess(RunType run) {
  return run == RunType::CrossingRate || run == RunType::ProcessProbability;
}

// Whether a variable is analysed itself, and not an event that is made of it.
bool analysesVariables(RunType run) {
  return run == RunType::ProcessDistribution || run == RunType::Deterministic;
}

// The number on the right side of an event.
bool readLimit(std::string_view text, double& number) {
  InputValue value;
  const bool isKnown = PIDCVP(NameFor::Coordinate, text, value);
  if (isKnown && value.isNumber()) {
    number = value.number;
    return true;
  }
  line("Illegal specification of right hand side:", text);
  if (isKnown) line("The right hand side of an event must be numerical");
  MSGUSE(2);
  return false;
}

class RunRequest {
 public:
  explicit RunRequest(const AnalysisRequest& request) : request_(request) {}
  ~RunRequest() {
    made_.insert(made_.end(),
                 {std::string(ofVariable), std::string(ofCondition), std::string(conditioned)});
    deleteEvents(made_);
  }
  RunRequest(const RunRequest&) = delete;
  RunRequest& operator=(const RunRequest&) = delete;

  int run() {
    if (!isLegal() || !findObjects()) return refused;
    deleteEvents({std::string(ofVariable), std::string(ofCondition), std::string(conditioned)});
    if (!makeEvent() || !addCondition()) return refused;

    DACHTC("XCOMP NAME", text_);
    DACHTC("XCOMP DESC 1", description_);
    DACHTC("XCOMP DESC 2", conditionDescription_);
    return DRPRDI(request_, text_, PDFIRE(analysedKind_, analysed_));
  }

 private:
  const AnalysedObject& object() const { return request_.object; }
  bool isVariable() const { return object().kind == ModelObject::Variable; }

  // What only a fault of the program can bring here.
  bool isLegal() const {
    if (request_.run > RunType::Deterministic) {
      line("PIRUN called with illegal RUNTYP:", static_cast<int>(request_.run));
      MSGUSE(5);
      return false;
    }
    const bool needsRelation =
        isVariable() && !analysesVariables(request_.run) && request_.run != RunType::Distribution;
    if (needsRelation && isProcess(request_.run) && object().relation == "=") {
      say(5, {"Equality event (=) is not permitted in",
              request_.run == RunType::CrossingRate ? "crossing rate calculation"
                                                    : "first passage probability calculation"});
      return false;
    }
    if (needsRelation && !isOneOf(object().relation, isProcess(request_.run) ? "<>" : "<=>")) {
      line("PIRUN called with illegal OBJEVE:", object().relation);
      MSGUSE(5);
      return false;
    }
    const auto& condition = request_.condition;
    if (condition && condition->kind == ModelObject::Variable &&
        !isOneOf(condition->relation, "<=>")) {
      line("PIRUN called with illegal CONEVE:", condition->relation);
      MSGUSE(5);
      return false;
    }
    return true;
  }

  bool findObjects() {
    const auto exists = [](const AnalysedObject& each, std::string_view name) {
      if (PIEXOB(each.kind, name)) return true;
      line(name, "does not exist");
      MSGUSE(2);
      return false;
    };
    std::string name = object().name;
    if (isVariable()) {
      InputValue analysed;
      if (PIDCVP(NameFor::Coordinate, name, analysed) && !analysed.isNumber()) {
        name = analysed.variable;
        coordinate_ = analysed.coordinate;
      } else if (request_.run == RunType::ProcessDistribution &&
                 !PIEXOB(ModelObject::Variable, name)) {
        line(name, "is not a variable with non-fixed");
        line("arguments");
        MSGUSE(2);
        return false;
      }
    }
    if (!exists(object(), name)) return false;
    analysed_ = name;
    analysedKind_ = object().kind;
    text_ = object().name;
    description_ = PIGEDE(object().kind, name);

    if (!request_.condition) return true;
    const AnalysedObject& condition = *request_.condition;
    conditionText_ = conditionEvent_ = condition.name;
    std::string conditionName = condition.name;
    if (condition.kind == ModelObject::Variable) {
      if (!PIDCVP(NameFor::Coordinate, condition.name, conditionValue_) ||
          conditionValue_.isNumber()) {
        line(condition.name, "is not a one-dimensional variable");
        MSGUSE(2);
        return false;
      }
      conditionName = conditionValue_.variable;
    }
    if (!exists(condition, conditionName)) return false;
    conditionDescription_ = PIGEDE(condition.kind, conditionName);
    return true;
  }

  // A variable compared with a number becomes an event. The distribution of one is that of the
  // limit state of the event that it is below 0.
  bool makeEvent() {
    if (!isVariable() || analysesVariables(request_.run)) return true;
    std::string relation = "<";
    double limit = 0;
    if (request_.run != RunType::Distribution) {
      if (!readLimit(object().limit, limit)) return false;
      relation = object().relation;
      text_ += ' ' + relation + ' ' + object().limit;
    }
    const int dimension = PIGEDM(PDFIRE(ModelObject::Variable, analysed_));
    if (dimension <= 1 || coordinate_ != InputValue::whole) {
      const InputValue variable(std::string_view(analysed_), coordinate_);
      if (PICRSE(ofVariable, description_, variable, relation, limit) != Status::Ok) return false;
    } else {
      for (int i = 1; i <= dimension; ++i) {
        const std::string name = unusedEventName("SE_" + std::to_string(i));
        if (PICRSE(name, "", InputValue(std::string_view(analysed_), i), relation, limit) !=
            Status::Ok)
          return false;
        made_.push_back(name);
      }
      if (PICRCE(EventType::Vector, ofVariable, "", made_) != Status::Ok) return false;
    }
    DACHTC(ofVariable, text_);
    analysed_ = ofVariable;
    analysedKind_ = ModelObject::Event;
    return true;
  }

  bool addCondition() {
    if (!request_.condition) return true;
    const AnalysedObject& condition = *request_.condition;
    if (condition.kind == ModelObject::Variable) {
      double limit;
      if (!readLimit(condition.limit, limit)) return false;
      if (PICRSE(ofCondition, conditionDescription_, conditionValue_, condition.relation, limit) !=
          Status::Ok)
        return false;
      conditionText_ += ' ' + condition.relation + ' ' + condition.limit;
      DACHTC(ofCondition, conditionText_);
      conditionEvent_ = ofCondition;
    }
    if (PICRCE(EventType::Conditioned, conditioned, "", {analysed_, conditionEvent_}) != Status::Ok)
      return false;
    text_.append(givenCondition).append(conditionText_);
    DACHTC(conditioned, text_);
    analysed_ = conditioned;
    analysedKind_ = ModelObject::Event;
    return true;
  }

  const AnalysisRequest& request_;
  std::string analysed_;                // the name of what is analysed in the end
  int coordinate_ = InputValue::whole;  // where only one of a variable is analysed
  ModelObject analysedKind_ = ModelObject::Event;
  std::string text_, description_;  // how people know it
  std::string conditionEvent_, conditionText_, conditionDescription_;
  InputValue conditionValue_;
  std::vector<std::string> made_;  // events of coordinates
};

}  // namespace

int PIRUN(const AnalysisRequest& request) {
  const WarningsOnce once;  // the steps of a study mostly fail for one reason
  return RunRequest(request).run();
}

int continueAnalysis() {
  const StoredPart common = currentResult().common();
  if (!common.exists()) {
    say(2, {"Cannot restart analysis. No results are stored."});
    return refused;
  }
  const std::string object = common.value(item::objectName).value_or("");
  DACHTC("XCOMP NAME", object);
  DACHTC("XCOMP DESC 1", common.value(item::objectDescription, 1).value_or(""));
  DACHTC("XCOMP DESC 2", common.value(item::objectDescription, 2).value_or(""));
  return restartRun(object);
}

}  // namespace korvelt
