#include "app/parameters/service_life.h"

#include "app/common/table_trace.h"
#include "app/parameters/definitions.h"
#include "app/parameters/values.h"
#include "base/messages.h"
#include "base/refusal.h"
#include "base/trace.h"
#include "engine/objects/assignments.h"

namespace korvelt {
namespace {

constexpr ParameterDescription parameters[] = {
    {.name = lifeBegin, .description = "Start of the service life"},
    {.name = lifeEnd, .description = "End of the service life"}};

// These parameters have no record that could own their values: their definitions do.

Status CMNSDV(std::string_view parameter, double& number) {
  KRVTRS(Trace::Call, "CMNSDV", "GET", noRecord, parameter, 0);
  const int value = serviceLifeValue(parameter);
  const Status status = value == noRecord ? Status::Failed : Status::Ok;
  if (status == Status::Ok) number = SDVVAL(value).value;
  KRVTRS(Trace::Exit, "CMNSDV", "GET", value, parameter, number, status);
  return status;
}

Status setCMNSDV(std::string_view parameter, double number) {
  KRVTRS(Trace::Call, "CMNSDV", "PUT", noRecord, parameter, number);
  const int definition = SDPFND("", parameter);
  int value = SDVFND("", parameter, definition);
  if (value == noRecord) value = SDVNEW("", definition, definition);
  const Status status = value == noRecord ? Status::Failed : setSDVVAL(value, number);
  KRVTRS(Trace::Exit, "CMNSDV", "PUT", value, parameter, number, status);
  return status;
}

Status installServiceLife() {
  if (defineParameters("", parameters) != Status::Ok) return Status::Failed;
  const HiddenMessages quiet(Hidden::Notes);
  ServiceLife life;
  if (CMNLIF(life) != Status::Ok) {
    MSGUST(BoxFor::Dropped);  // that a new model has no service life yet is no error
    if (setCMNLIF({}) != Status::Ok) return Status::Failed;
  }
  // A model from before there were analyses has no variables for it.
  for (const std::string_view parameter : {lifeBegin, lifeEnd}) {
    const int value = serviceLifeValue(parameter);
    if (SDVTXT(value, ValueText::EngineVariable).empty() && SDVVAR(value) != Status::Ok)
      return Status::Failed;
  }
  // Analyses derive by the end of the service life, which is in years.
  constexpr double increment = 0.01;
  const std::string end = SDVTXT(serviceLifeValue(lifeEnd), ValueText::EngineVariable);
  std::optional<double> before;
  if (PIGEPI(end, 1, IncrementFor::Sensitivity, before) != Status::Ok) return Status::Failed;
  return before ? Status::Ok : PIASPI(end, 1, increment);
}

}  // namespace

int serviceLifeValue(std::string_view parameter) {
  return SDVFND("", parameter, SDPFND("", parameter));
}

Status CMNLIF(ServiceLife& life) {
  ServiceLife found;
  for (const auto& [parameter, number] :
       {std::pair(lifeBegin, &found.start), {lifeEnd, &found.end}}) {
    if (CMNSDV(parameter, *number) != Status::Ok)
      return failed("CMNLIF", "Cannot access the value of", parameter);
  }
  life = found;
  return Status::Ok;
}

Status setCMNLIF(const ServiceLife& life) {
  if (!(life.start < life.end))
    return failed("CMNLIF", "Start time:", life.start, "must be smaller than end time:", life.end);
  double before = 0;
  const bool hadStart = CMNSDV(lifeBegin, before) == Status::Ok;
  if (setCMNSDV(lifeBegin, life.start) != Status::Ok)
    return failed("CMNLIF", "Cannot store the value of", lifeBegin);
  if (setCMNSDV(lifeEnd, life.end) != Status::Ok) {
    if (hadStart) (void)setCMNSDV(lifeBegin, before);
    return failed("CMNLIF", "Cannot store the value of", lifeEnd);
  }
  return Status::Ok;
}

Status CMNINI(ModelStatus status) {
  const Traced trace("CMNINI", status == ModelStatus::IsNew ? "NEW" : "OLD");
  if (installServiceLife() == Status::Ok) return Status::Ok;
  return failed("CMNINI", "Initialisation of Common (CMN) data failed");
}

}  // namespace korvelt
