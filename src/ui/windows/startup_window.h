// The dialog that every run begins with, in a window. Code: startup_window.cpp
#pragma once

#include "ui/line/startup_input.h"

namespace korvelt {

// Waits until the model is open or the person gives up. The options PREFIX, NAME and STATUS answer
// the dialog; it is shown when they don't lead to a model.
StartupAnswer askForModel();

}  // namespace korvelt
