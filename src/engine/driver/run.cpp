// What can be analysed: requests are checked here, and variables become events.
#include "engine/driver/run.h"

#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "base/warnings_once.h"
#include "engine/driver/course.h"
#include "engine/objects/events.h"
#include "engine/objects/life.h"
#include "engine/results/queries.h"

namespace korvelt {
namespace {

// The events that a run makes for itself. People read their descriptions in messages.
constexpr std::string_view ofVariable = "DDUMMYNAME_1";
constexpr std::string_view ofCondition = "DDUMMYNAME_2";
constexpr std::string_view conditioned = "DDUMMYNAME_3";

void deleteEvents(const std::vector<std::string>& names) {
  const HiddenMessages quiet(Hidden::Errors);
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

bool isProcess(AnalysisType type) {
  return type == AnalysisType::CrossingRate || type == AnalysisType::ProcessProbability;
}

// Whether a variable is analysed itself, and not an event that is made of it.
bool analysesVariables(AnalysisType type) {
  return type == AnalysisType::ProcessDistribution || type == AnalysisType::Deterministic;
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
  MSGUSE(Level::Warning);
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

  Status run(Indices& indices) {
    if (!isLegal() || !findObjects()) return Status::Failed;
    deleteEvents({std::string(ofVariable), std::string(ofCondition), std::string(conditioned)});
    if (!makeEvent() || !addCondition()) return Status::Failed;
    const RunTitle title{text_, {description_, conditionDescription_}};
    return DRPRDI(request_, title, PDFIRE(analysedKind_, analysed_), indices);
  }

 private:
  AnalysisType type() const { return request_.options.type; }
  const AnalysedObject& object() const { return request_.object; }
  bool isVariable() const { return object().kind == ModelObject::Variable; }

  // What only a fault of the program can bring here.
  bool isLegal() const {
    if (type() == AnalysisType::DeterministicRun) {
      say(Level::SevereError, "PIRUN called with illegal RUNTYP:", static_cast<int>(type()));
      return false;
    }
    const bool needsRelation =
        isVariable() && !analysesVariables(type()) && type() != AnalysisType::Distribution;
    if (needsRelation && isProcess(type()) && object().relation == "=") {
      say(Level::SevereError,
          {"Equality event (=) is not permitted in",
           type() == AnalysisType::CrossingRate ? "crossing rate calculation"
                                                : "first passage probability calculation"});
      return false;
    }
    if (needsRelation && !isOneOf(object().relation, isProcess(type()) ? "<>" : "<=>")) {
      say(Level::SevereError, "PIRUN called with illegal OBJEVE:", object().relation);
      return false;
    }
    const auto& condition = request_.condition;
    if (condition && condition->kind == ModelObject::Variable &&
        !isOneOf(condition->relation, "<=>")) {
      say(Level::SevereError, "PIRUN called with illegal CONEVE:", condition->relation);
      return false;
    }
    return true;
  }

  bool findObjects() {
    const auto exists = [](const AnalysedObject& each, std::string_view name) {
      if (PIEXOB(each.kind, name)) return true;
      say(Level::Warning, name, "does not exist");
      return false;
    };
    std::string name = object().name;
    if (isVariable()) {
      InputValue analysed;
      if (PIDCVP(NameFor::Coordinate, name, analysed) && !analysed.isNumber()) {
        name = analysed.variable;
        coordinate_ = analysed.coordinate;
      } else if (type() == AnalysisType::ProcessDistribution &&
                 !PIEXOB(ModelObject::Variable, name)) {
        line(name, "is not a variable with non-fixed");
        line("arguments");
        MSGUSE(Level::Warning);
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
        say(Level::Warning, condition.name, "is not a one-dimensional variable");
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
    if (!isVariable() || analysesVariables(type())) return true;
    std::string relation = "<";
    double limit = 0;
    if (type() != AnalysisType::Distribution) {
      if (!readLimit(object().limit, limit)) return false;
      relation = object().relation;
      text_ += ' ' + relation + ' ' + object().limit;
    }
    const int dimension = PIGEDM(PDFIRE(ModelObject::Variable, analysed_));
    if (dimension <= 1 || coordinate_ != InputValue::whole) {
      const InputValue variable(std::string_view(analysed_), coordinate_);
      if (PICRSE(ofVariable, text_, variable, relation, limit) != Status::Ok) return false;
    } else {
      if (request_.options.method == AnalysisMethod::MeanValueForm) {
        refuseAllCoordinates(dimension);
        return false;
      }
      for (int i = 1; i <= dimension; ++i) {
        const std::string name = unusedEventName("SE_" + std::to_string(i));
        if (PICRSE(name, "", InputValue(std::string_view(analysed_), i), relation, limit) !=
            Status::Ok)
          return false;
        made_.push_back(name);
      }
      if (PICRCE(EventType::Vector, ofVariable, text_, made_) != Status::Ok) return false;
    }
    analysed_ = ofVariable;
    analysedKind_ = ModelObject::Event;
    return true;
  }

  void refuseAllCoordinates(int dimension) const {
    std::string names;
    for (int i = 1; i <= dimension; ++i)
      names += ' ' + PIGEVC(InputValue(std::string_view(analysed_), i));
    say(Level::Warning, {"Mean Value FORM finds the distribution of one coordinate.",
                         "Those of " + analysed_ + " are:" + names});
  }

  bool addCondition() {
    if (!request_.condition) return true;
    const AnalysedObject& condition = *request_.condition;
    if (condition.kind == ModelObject::Variable) {
      double limit;
      if (!readLimit(condition.limit, limit)) return false;
      conditionText_ += ' ' + condition.relation + ' ' + condition.limit;
      if (PICRSE(ofCondition, conditionText_, conditionValue_, condition.relation, limit) !=
          Status::Ok)
        return false;
      conditionEvent_ = ofCondition;
    }
    text_.append(givenCondition).append(conditionText_);
    if (PICRCE(EventType::Conditioned, conditioned, text_, {analysed_, conditionEvent_}) !=
        Status::Ok)
      return false;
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

Status PIRUN(const AnalysisRequest& request) {
  const WarningsOnce once;  // the steps of a study mostly fail for one reason
  Indices indices;
  return RunRequest(request).run(indices);
}

Status findIndices(AnalysisRequest request, Indices& indices) {
  const WarningsOnce once;
  request.options.stored = false;
  return RunRequest(request).run(indices);
}

Status continueAnalysis() {
  const StoredPart common = currentResult().common();
  if (!common.exists()) return refuseNow("Cannot restart analysis. No results are stored.");
  return restartRun(
      {common.value(item::objectName).value_or(""), common.values(item::objectDescription)});
}

}  // namespace korvelt
