// What all parts of the environment may ask about the run, and the ways out of the program. The
// application sees this through session.h. Code: run.cpp
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "ui/items/root.h"

namespace korvelt {

// The name of the link to a parent program (base/process_link.h).
inline constexpr std::string_view parentLink = "Parent";

// Who gives the commands. Told by session.cpp at the start.
struct CommandSource {
  bool isParentProgram = false;
  bool isPerson = false;  // at a terminal or in windows
  bool isInWindows = false;
  // A wrong word ends the program. A person is told and asked again, unless the option INTERFACE is
  // LINE.
  bool isStrict = false;
};
void setCommandSource(const CommandSource& source);
void setRootItem(std::unique_ptr<Root> root);

// The tree of the running program and the top of its commands.
bool hasRootItem();
Root& rootItem();
Item& topItem();

bool isChildProcess();
bool isInWindows();
bool isStrict();
bool hasPerson();

// Whether the wish to stop, such as Ctrl-C, gives up all that follows and not just the present
// work: nobody is there who would go on.
bool stopsForGood();

// Whether a person types what comes now, and can correct it. While a command file is read nobody
// can.
bool isCorrectable();
void setCommandFileIsRead(bool isRead);

// A command was not carried out, or not all of it: a word or a callback refused it, it left out
// something that it names, a command file failed or was stopped, the input ended inside it. When
// the commands come from a file or a pipe, the exit code is 1 then.
void noteRefusedCommand();
int refusedCommands();  // so far

// Runs before every orderly end of the program, once, so that nothing the person did is lost. False
// when something could not be closed: the exit code is then 1.
void atExit(std::function<bool()> closeApplication);

// Ends the program: closes the application, the journal and the link to a parent program. The
// second activates the exit item first.
[[noreturn]] void QuExit(int code = 0);
[[noreturn]] void QuExitProgram(int code = 0);

// Closes only the journal and the link to a parent program. The emergency end (base/hooks.h) does
// this; the application adds what it has to let go of.
void QuShutdown();

}  // namespace korvelt
