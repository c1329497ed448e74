// What each module of the program brings along. modules.cpp lists them all once; starting the
// program and opening a model walk that list. A new module is one line there.
#pragma once

#include <span>

#include "app/common/model_status.h"
#include "base/banners.h"
#include "base/status.h"

namespace korvelt {

struct Module {
  const Banner* banner = nullptr;

  // Models that only the engine works on have its data too.
  bool isOfEngine = false;

  // Files the module's dialog callbacks with AIRGCB, once, at the start.
  void (*fileCallbacks)() = nullptr;

  // Defines the module's tables; runs at every opening and accepts what the model has already.
  void (*defineTables)() = nullptr;

  // Installs settings, defaults and whatever else a model must hold; runs when all tables are
  // there. A status other than Ok refuses the model; a message has said why.
  Status (*installDefaults)(ModelStatus) = nullptr;
};

std::span<const Module> modules();

}  // namespace korvelt
