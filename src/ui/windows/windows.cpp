#include "ui/windows/windows.h"

#include "base/hooks.h"
#include "base/interrupt.h"
#include "base/text.h"
#include "ui/activation/run.h"
#include "ui/line/loop.h"
#include "ui/windows/actions.h"
#include "ui/windows/file_menu.h"
#include "ui/windows/interrupt_box.h"
#include "ui/windows/main_window.h"
#include "ui/windows/message_boxes.h"
#include "ui/windows/print_window.h"
#include "ui/windows/startup_window.h"

namespace korvelt {
namespace {

// Never deleted: the process can end inside a handler.
Desktop* opened = nullptr;
MainWindow* mainOne = nullptr;

}  // namespace

bool openWindows(std::string_view program, std::string& whyNot) {
  opened = openDesktop(whyNot);
  if (!opened) return false;
  addFileMenu(topItem());
  mainOne = new MainWindow(program);
  takeOverMessages([](std::string_view text) {
    mainOne->addText(text);
    tellWorkGoesOn();
  });
  installPrintWindow(*opened, program);
  installInterruptBox(*opened, mainOne->window());
  hooks().canvas = []() -> Canvas* { return &mainOne->canvas(); };
  return true;
}

void showWithoutWindows(std::string_view title, std::string_view error) {
  std::string whyNot;
  if (Desktop* const alone = openDesktop(whyNot))
    alone->messageBox(BoxIcon::Error, title, trimEnd(error));
}

Desktop& desktop() { return *opened; }
MainWindow& mainWindow() { return *mainOne; }

void runWindows() {
  catchEndRequests();
  desktop().endWhen(endRequested);
  desktop().onLost = [] {
    if (!isWorking()) QuExit(1);  // or the model stays as the last finished command left it
  };
  mainWindow().window().show(true);
  const StartupAnswer answer = askForModel();
  if (answer == StartupAnswer::Abandoned) QuExit();
  {
    const Work work("Press the Abort button to stop reading commands");
    startSession(answer);
  }
  refreshWindows();
  desktop().runUntil([] { return mainOne->endsProgram(); });
  QuExitProgram();
}

}  // namespace korvelt
