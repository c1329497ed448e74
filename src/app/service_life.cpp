#include "app/service_life.h"

#include "app/common/table_trace.h"
#include "app/parameters/definitions.h"
#include "app/parameters/values.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "base/trace.h"
#include "ui/dialogs/dialog_callback.h"

namespace korvelt {
namespace {

constexpr std::string_view lifeBegin = "LifeBegin", lifeEnd = "LifeEnd";
constexpr ParameterDescription parameters[] = {
    {.name = lifeBegin, .description = "Start of the service life"},
    {.name = lifeEnd, .description = "End of the service life"}};

int fail(std::string_view routine, int code) {
  MSGSTS("KORVELT", routine, code, StatusWord::Error);
  return 1;
}

// These parameters have no record that could own their values: their definitions do.

int CMNSDV(std::string_view parameter, double& number) {
  KRVTRS(Trace::Call, "CMNSDV", "GET", noRecord, parameter, 0);
  const int value = SDVFND("", parameter, SDPFND("", parameter));
  if (value != noRecord) number = SDVVAL(value).value;
  KRVTRS(Trace::Exit, "CMNSDV", "GET", value, parameter, number, value == noRecord);
  return value == noRecord ? 1 : 0;
}

int setCMNSDV(std::string_view parameter, double number) {
  KRVTRS(Trace::Call, "CMNSDV", "PUT", noRecord, parameter, number);
  const int definition = SDPFND("", parameter);
  int value = SDVFND("", parameter, definition);
  if (value == noRecord) value = SDVNEW("", definition, definition);
  const int status = value == noRecord ? 1 : SDVVAL(value, number);
  KRVTRS(Trace::Exit, "CMNSDV", "PUT", value, parameter, number, status);
  return status;
}

int installServiceLife() {
  if (defineParameters("", parameters) != 0) return 1;
  ServiceLife life;
  if (CMNLIF(life) == 0) return 0;
  constexpr int dropped = -1;
  MSGUST(dropped);  // that a new model has no service life yet is no error
  const HiddenMessages quiet(1);
  return setServiceLife({});
}

}  // namespace

int CMNLIF(ServiceLife& life) {
  ServiceLife found;
  for (const auto& [parameter, number] :
       {std::pair(lifeBegin, &found.start), {lifeEnd, &found.end}}) {
    if (CMNSDV(parameter, *number) == 0) continue;
    MSGPUT("Cannot access the value of");
    MSGTXT(1, parameter);
    return fail("CMNLIF", -2);
  }
  life = found;
  return 0;
}

int setServiceLife(const ServiceLife& life) {
  if (!(life.start < life.end)) {
    MSGPUT("Start time:");
    MSGDBL(1, life.start, 6);
    MSGTXT(1, "must be smaller than end time:");
    MSGDBL(1, life.end, 6);
    return fail("CMNLIF", -1);
  }
  double before = 0;
  const bool hadStart = CMNSDV(lifeBegin, before) == 0;
  std::string_view failed;
  if (setCMNSDV(lifeBegin, life.start) != 0) {
    failed = lifeBegin;
  } else if (setCMNSDV(lifeEnd, life.end) != 0) {
    failed = lifeEnd;
    if (hadStart) (void)setCMNSDV(lifeBegin, before);
  }
  if (failed.empty()) return 0;
  MSGPUT("Cannot store the value of");
  MSGTXT(1, failed);
  return fail("CMNLIF", -2);
}

int CMNINI(ModelStatus status) {
  const Traced trace("CMNINI", status == ModelStatus::IsNew ? "NEW" : "OLD");
  const int failed = installServiceLife();
  if (failed) {
    MSGPUT("Initialisation of Common");
    MSGTXT(1, "(CMN) data failed");
    (void)fail("CMNINI", -1);
  }
  return failed;
}

int CMNDFX(std::string_view action) {
  return dialogCallback("CMNDFX", action, [](DialogCall& call) {
    if (!call.has("+CMN+Lif+")) return call.unknownAction();
    if (call.has("+Upd")) {
      ServiceLife life;
      if (CMNLIF(life) != 0) return 1;
      XSPREA("StrT", static_cast<float>(life.start));
      XSPREA("EndT", static_cast<float>(life.end));
      return 0;
    }
    float start = 0, end = 0;
    if (!call.get("StrT", "Start of service life", start) ||
        !call.get("EndT", "End of service life", end))
      return 1;
    if (setServiceLife({GRR2DP(start), GRR2DP(end)}) == 0) return 0;
    MSGPUT("Cannot change the service life");
    return 1;
  });
}

}  // namespace korvelt
