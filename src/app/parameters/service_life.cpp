#include "app/parameters/service_life.h"

#include "app/common/table_trace.h"
#include "app/parameters/definitions.h"
#include "app/parameters/values.h"
#include "base/messages.h"
#include "base/trace.h"
#include "engine/objects/assignments.h"

namespace korvelt {
namespace {

constexpr ParameterDescription parameters[] = {
    {.name = lifeBegin, .description = "Start of the service life"},
    {.name = lifeEnd, .description = "End of the service life"}};

// These parameters have no record that could own their values: their definitions do.

int CMNSDV(std::string_view parameter, double& number) {
  KRVTRS(Trace::Call, "CMNSDV", "GET", noRecord, parameter, 0);
  const int value = serviceLifeValue(parameter), status = value == noRecord ? 1 : 0;
  if (status == 0) number = SDVVAL(value).value;
  KRVTRS(Trace::Exit, "CMNSDV", "GET", value, parameter, number, status);
  return status;
}

int setCMNSDV(std::string_view parameter, double number) {
  KRVTRS(Trace::Call, "CMNSDV", "PUT", noRecord, parameter, number);
  const int definition = SDPFND("", parameter);
  int value = SDVFND("", parameter, definition);
  if (value == noRecord) value = SDVNEW("", definition, definition);
  const int status = value == noRecord ? 1 : setSDVVAL(value, number);
  KRVTRS(Trace::Exit, "CMNSDV", "PUT", value, parameter, number, status);
  return status;
}

int installServiceLife() {
  if (defineParameters("", parameters) != 0) return 1;
  const HiddenMessages quiet(1);
  ServiceLife life;
  if (CMNLIF(life) != 0) {
    constexpr int dropped = -1;
    MSGUST(dropped);  // that a new model has no service life yet is no error
    if (setCMNLIF({}) != 0) return 1;
  }
  // A model from before there were analyses has no variables for it.
  for (const std::string_view parameter : {lifeBegin, lifeEnd}) {
    const int value = serviceLifeValue(parameter);
    if (SDVTXT(value, ValueText::EngineVariable).empty() && SDVVAR(value) != 0) return 1;
  }
  // Analyses derive by the end of the service life, which is in years.
  constexpr double increment = 0.01;
  const std::string end = SDVTXT(serviceLifeValue(lifeEnd), ValueText::EngineVariable);
  std::optional<double> before;
  if (PIGEPI(end, 1, IncrementFor::Sensitivity, before) != Status::Ok) return 1;
  return before || PIASPI(end, 1, increment) == Status::Ok ? 0 : 1;
}

}  // namespace

int serviceLifeValue(std::string_view parameter) {
  return SDVFND("", parameter, SDPFND("", parameter));
}

int CMNLIF(ServiceLife& life) {
  ServiceLife found;
  for (const auto& [parameter, number] :
       {std::pair(lifeBegin, &found.start), {lifeEnd, &found.end}}) {
    if (CMNSDV(parameter, *number) == 0) continue;
    line("Cannot access the value of", parameter);
    return failed("CMNLIF");
  }
  life = found;
  return 0;
}

int setCMNLIF(const ServiceLife& life) {
  if (!(life.start < life.end)) {
    line("Start time:", life.start, "must be smaller than end time:", life.end);
    return failed("CMNLIF");
  }
  double before = 0;
  const bool hadStart = CMNSDV(lifeBegin, before) == 0;
  if (setCMNSDV(lifeBegin, life.start) != 0) {
    line("Cannot store the value of", lifeBegin);
    return failed("CMNLIF");
  }
  if (setCMNSDV(lifeEnd, life.end) != 0) {
    if (hadStart) (void)setCMNSDV(lifeBegin, before);
    line("Cannot store the value of", lifeEnd);
    return failed("CMNLIF");
  }
  return 0;
}

int CMNINI(ModelStatus status) {
  const Traced trace("CMNINI", status == ModelStatus::IsNew ? "NEW" : "OLD");
  if (installServiceLife() == 0) return 0;
  line("Initialisation of Common (CMN) data failed");
  return failed("CMNINI");
}

}  // namespace korvelt
