#include "base/trace.h"

#include <array>

#include "app/dialogs/common.h"
#include "base/text_list.h"
#include "ui/dialogs/dialog_callback.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// In the order of TraceChoice and TraceOutput.
constexpr std::array<std::string_view, 3> choices{"None", "All", "Selected"};
constexpr std::array<std::string_view, 3> outputs{"Standard Output", "Messages", "File"};

template <typename Choice>
std::string_view nameOf(const auto& names, Choice choice) {
  return names[static_cast<std::size_t>(choice)];
}

Status showRoutines() {
  const TraceSettings& trace = traceSettings();
  XSPTXT("Trace", nameOf(choices, trace.choice));
  if (trace.names.empty())
    XSUNDF("Routine");
  else
    XSPTVC("Routine", trace.names);
  return Status::Ok;
}

Status chooseRoutines(DialogCall& call) {
  std::string choice;
  if (!call.get("Trace", "Trace option", choice)) return Status::Failed;
  std::vector<std::string> names;
  if (choice == "Selected" && !call.get("Routine", "Routine specification", names))
    return Status::Failed;
  traceRoutines(static_cast<TraceChoice>(CsArrFind(choice, choices)), names);
  return Status::Ok;
}

Status showOutput() {
  const TraceSettings& trace = traceSettings();
  XSPTXT("Output", nameOf(outputs, trace.output));
  XSPTXT("FilNam", trace.file);
  return Status::Ok;
}

Status chooseOutput(DialogCall& call) {
  std::string output, file;
  if (!call.get("Output", "Debug output destination", output)) return Status::Failed;
  if (output == "File" && !call.get("FilNam", "Debug File name", file)) return Status::Failed;
  traceTo(static_cast<TraceOutput>(CsArrFind(output, outputs)), file);
  return Status::Ok;
}

}  // namespace

Answer CMNDBX(std::string_view action) {
  return dialogCallback("CMNDBX", action, [](DialogCall& call) {
    const bool isUpdate = call.has("+Upd");
    if (call.has("Dbg+CMN+Trc+")) return isUpdate ? showRoutines() : chooseRoutines(call);
    if (call.has("Dbg+CMN+Out+")) return isUpdate ? showOutput() : chooseOutput(call);
    return call.unknownAction();
  });
}

void CMNAPI() {
  AIRGCB("CMNDBX", CMNDBX);
  AIRGCB("CMNDFX", CMNDFX);
}

}  // namespace korvelt
