// For tests that need the settings of a model, but no model.
#pragma once

#include <gtest/gtest.h>

#include "database/directories.h"
#include "database/dynamic_arrays.h"
#include "database/id_dictionary.h"
#include "database/settings.h"
#include "database/standard_settings.h"

namespace korvelt {

// In a directory in memory; plots and listings are called "hull" and lie in the current folder.
inline void installStandardSettings() {
  DirectoryShape shape{"Input data", 144, 432, 0};
  EXPECT_EQ(DSDIRO(0, 1, DirectoryMode::Create, shape), Opening::Done);
  DEIDDF();
  dedydf();
  DADEFT();
  DASDIR(DSCDIR());
  EXPECT_EQ(DASTDS("", "hull", {}, 12), Status::Ok);
}

}  // namespace korvelt
