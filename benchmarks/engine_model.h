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
    require(DSDIRO(0, 1, DirectoryMode::Create, shape) == Opening::Done);
    DEIDDF();
    dedydf();
    DADEFT();
    PIDFTB();
    require(DSDIRU(0, 1) == Status::Ok && DEIDRG() == Status::Ok);
    DASDIR(DSCDIR());
    require(PIDFST() == Status::Ok && PILDFL() == Status::Ok);
  }
  ~EngineModel() { (void)DSDIRS(0, 1, CloseMode::Forget); }
};

}  // namespace korvelt
