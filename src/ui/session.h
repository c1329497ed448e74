// Start and end of the user interface environment. The program files its callbacks, then:
//
//   QuInit(name, description);   // options, the item tree, help
//   QuStart();                   // start-up dialog, start callback, input loop; never returns
//
// Every way out of the program goes through QuExit; what the application must close (its database)
// it closes in the callback of its exit item or in the routine given to atExit. Code: session.cpp
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/banners.h"
#include "base/call_registry.h"
#include "ui/items/containers.h"

namespace korvelt {

// `program` is its name and version; `description` the built-in text of menus and dialogs.
void QuInit(std::string_view program, std::string_view description);
[[noreturn]] void QuStart();

// Files a callback under the name that descriptions use.
void AIRGCB(std::string_view name, Callback callback);

// The tree of the running program and the top of its commands.
Root& rootItem();
Item& topItem();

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

// Commands come from a parent program.
bool isChildProcess();

// A wrong word ends the program: commands come from a file, a pipe or a parent program, or the
// option INTERFACE is LINE. Else a person at the terminal is told and asked again.
bool isStrict();

inline constexpr Banner environmentBanner{
    "QUORANB", "TALVO User Interface Environment", "3.3-15", "", "", " 6-OCT-2010"};

}  // namespace korvelt
