#include "app/program.h"

#include "app/menu_text.h"
#include "app/modules.h"
#include "base/end_process.h"
#include "base/files.h"
#include "base/hooks.h"
#include "base/listing/page_writer.h"
#include "base/messages.h"
#include "base/options.h"
#include "base/trace.h"
#include "database/model_file.h"
#include "platform/standard_streams.h"
#include "ui/activation/run.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/dialogs/message_output.h"
#include "ui/session.h"

namespace korvelt {
namespace {

void APPINI() {
  constexpr int starColumns = 5, highestLevel = 5;
  XSSPSW(1);
  MESSAG(UTUNIT().output, starColumns, highestLevel);
  MSGDSU(Level::Warning);
  PTPDEF();
  DSINIT();
  for (const Module& module : modules()) {
    if (module.banner) REGVRS(*module.banner);
    if (module.fileCallbacks) module.fileCallbacks();
  }
}

// The option may name a device that this program, or this computer, doesn't have.
void checkDevice(std::string_view option, std::string_view what, const GraphicsDevices& devices) {
  std::string name;
  if (!UTOPTT(option, name) || devices.find(name)) return;
  line("There is no", what, name + ". Choose one of these:");
  for (const GraphicsDevice& device : devices.list) line("    ", device.name);
  MSGUSE(Level::WarningInBox);
  noteRefusedCommand();
}

// A mistyped option would else be missed without a word.
void tellUselessOptions() {
  for (const std::string& each : uselessOptions()) {
    say(Level::WarningInBox, each.starts_with('/')
                                 ? "There is no option " + each + "."
                                 : each + " is no option: these are typed as in /NAME=beam.");
    noteRefusedCommand();
  }
}

void greet(const std::string& banner) {
  QuMsgAppend("\n " + banner + "\n\n");
  // Any of these options answers the questions that follow.
  const bool isAnswered = UtOptGiven("PREFIX") || UtOptGiven("NAME") || UtOptGiven("STATUS");
  if (!isStrict() && !isAnswered && !isInWindows())
    QuMsgAppend(
        " Which model do you want to work on? Enter takes the answer between the slashes,\n"
        " .. ends the program.\n\n");
  QuMsgEmit(MessageKind::Information);
}

}  // namespace

void prepareProgram(std::span<const char* const> arguments) {
  holdStandardStreams();
  endOnUncaughtExceptions();
  APPINI();
  const EarlyProblems problems;
  const std::string name =
      std::string(programBanner.program) + "  " + std::string(programBanner.version);
  if (UtCmdLine(name, commandLineText(arguments)) > 0) noteRefusedCommand();
  QuInit(name, menuText);
  checkDevice("DISPLAY-DEVICE", "screen device", hooks().displays);
  checkDevice("PLOT-FORMAT", "plot format", hooks().hardcopies);
  tellUselessOptions();
  startTrace();
  hooks().emergencyEnd = WINDUP;
  atExit(KRVCLS);
  greet(name + "  " + std::string(programBanner.title));
}

void runProgram(std::span<const char* const> arguments) {
  prepareProgram(arguments);
  QuStart();
}

}  // namespace korvelt
