// A model in memory with the tables, settings and functions of the engine.
#pragma once

#include <cstdlib>

#include "database/directories.h"
#include "database/dynamic_arrays.h"
#include "database/id_dictionary.h"
#include "database/settings.h"
#include "engine/basis/options.h"
#include "engine/basis/schema.h"
#include "engine/functions/function_options.h"

namespace korvelt {

inline void require(bool done) {
  if (!done) std::abort();
}

struct EngineModel {
  EngineModel() {
    DirectoryShape shape{.title = "", .tables = 144, .fields = 432};
    require(DSDIRO(0, 1, DirectoryMode::Create, shape) == 0);
    DEIDDF();
    dedydf();
    DADEFT();
    PIDFTB();
    require(DSDIRU(0, 1) == 0 && DEIDRG() == 0);
    DASDIR(DSCDIR());
    require(PIDFST() == 0 && PILDFL() == 0);
  }
  ~EngineModel() { (void)DSDIRS(0, 1, CloseMode::Forget); }
};

}  // namespace korvelt
