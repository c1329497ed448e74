// The program as a whole: its start and its end.
//
//   start          files the banners and callbacks of all modules (modules.h), reads the options,
//                  and leaves the rest to the environment (ui/session.h), which calls
//   KRVINX         to open the model (model.h), then the callbacks of what the person does, and
//   KRVCLS         before every orderly end.
#pragma once

#include <span>
#include <string_view>

#include "base/banners.h"

namespace korvelt {

inline constexpr Banner programBanner{
    "KORVELT", "Probabilistic Fatigue Analysis", "2.2-05", "", "", " 6-OCT-2010"};

// Runs the program with the arguments of its command line. The first part makes all ready for the
// start-up dialog.
void prepareProgram(std::span<const char* const> arguments);
[[noreturn]] void runProgram(std::span<const char* const> arguments);

// Closes the plots, the listing and the model, once. False when a plot or the model could not be
// closed as it should.
bool KRVCLS();

// The same for a program that must stop at once: the model stays as the last command left it.
void WINDUP();

// Files the callbacks that open the model and end the program.
void KRVAPI();

}  // namespace korvelt
