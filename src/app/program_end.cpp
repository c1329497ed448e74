#include <utility>

#include "app/model.h"
#include "app/program.h"
#include "base/end_process.h"
#include "base/files.h"
#include "base/listing/devices.h"
#include "base/messages.h"
#include "base/trace.h"
#include "database/model_file.h"
#include "drawing/session.h"
#include "ui/dialogs/dialog_callback.h"
#include "ui/session.h"

namespace korvelt {
namespace {

struct End {
  bool begun = false;
  bool isSound = true;  // the model, the listing and the plots are complete
};
End end;

Answer KRVCLX(std::string_view action) {
  return dialogCallback("KRVCLX", action, [](DialogCall& call) {
    if (!call.has("Exit+Acc")) return call.unknownAction();
    KRVCLS();
    return Status::Ok;
  });
}

bool closeModel() {
  const bool listingIsComplete = PTCFIL() == PrintStatus::Ok;  // which tells when it isn't
  const std::string lastSave = timeOfLastSave();
  if (DSDBFS(0, CloseMode::SaveAll) == Status::Ok) {
    say(Level::Information, {"", "Database file closed"});
    return listingIsComplete;
  }
  say(Level::Information, "");
  say(Level::Warning,
      {"Cannot close database file properly", "All that was done since " + lastSave + " is lost."});
  return false;
}

}  // namespace

void KRVAPI() {
  AIRGCB("KRVCLX", KRVCLX);
  AIRGCB("KRVINX", KRVINX);
}

bool KRVCLS() {
  const Traced trace("KRVCLS");
  if (std::exchange(end.begun, true)) return end.isSound;
  PVEXIT();
  end.isSound = !modelIsOpen() || closeModel();
  say(Level::Information, {"", "Exit from " + std::string(modelKind().program.program), ""});
  UTSTOP();
  return end.isSound;
}

void WINDUP() {
  static bool running = false;
  const auto write = [](std::string_view line) { writeRecord(UTUNIT().output, line); };
  if (std::exchange(running, true)) {
    write(" ***** Error when saving files.");
    write("       Programming error: Recursive call to WINDUP");
    write("       Program terminated by \"KORVELT:WINDUP\"");
    WALK();
    UTEXIT(1);
  }
  QuShutdown();
  if (!std::exchange(end.begun, true)) {
    (void)PTCFIL();
    PVEXIT();
    abandonFiles();
  }
  write(" ----- Files saved by \"KORVELT:WINDUP\"");
}

}  // namespace korvelt
