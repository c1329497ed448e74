// Start and end of the user interface environment. The program files its callbacks, then:
//
//   QuInit(name, description);   // options, the item tree, help
//   QuStart();                   // start-up dialog, start callback, input loop; never returns
//
// Every way out of the program goes through QuExit; what the application must close (its database)
// it closes in the callback of its exit item or in the routine given to atExit (activation/run.h).
// Code: session.cpp
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/banners.h"
#include "base/call_registry.h"
#include "base/hooks.h"
#include "ui/activation/run.h"

namespace korvelt {

// While it lives, warnings and errors are shown in a box as soon as there are windows: who starts
// the program from a desktop sees nothing else.
class EarlyProblems {
 public:
  EarlyProblems();
  ~EarlyProblems();
  EarlyProblems(const EarlyProblems&) = delete;

 private:
  const decltype(Hooks::showMessage) showMessage_;
};

// `program` is its name and version; `description` the built-in text of menus and dialogs.
void QuInit(std::string_view program, std::string_view description);
[[noreturn]] void QuStart();

// Files a callback under the name that descriptions use.
void AIRGCB(std::string_view name, Callback callback);

inline constexpr Banner environmentBanner{
    "QUORANB", "TALVO User Interface Environment", "3.3-15", "", "", " 6-OCT-2010"};

}  // namespace korvelt
