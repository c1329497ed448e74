// A model in memory with the tables and settings of the engine, for tests of its routines.
#pragma once

#include <gtest/gtest.h>

#include "database/directories.h"
#include "database/dynamic_arrays.h"
#include "database/id_dictionary.h"
#include "database/settings.h"
#include "engine/basis/options.h"
#include "engine/basis/schema.h"
#include "support/shown_messages.h"

namespace korvelt {

class EngineTest : public testing::Test {
 protected:
  // `defineTables` adds those of another module.
  explicit EngineTest(void (*defineTables)() = [] {}) {
    DirectoryShape shape{.title = "", .tables = 144, .fields = 432};
    EXPECT_EQ(DSDIRO(0, 1, DirectoryMode::Create, shape), Opening::Done);
    DEIDDF();
    dedydf();
    DADEFT();
    PIDFTB();
    defineTables();
    EXPECT_EQ(DSDIRU(0, 1), Status::Ok);
    EXPECT_EQ(DEIDRG(), Status::Ok);
    DASDIR(DSCDIR());
    EXPECT_EQ(PIDFST(), Status::Ok);
  }
  ~EngineTest() override { EXPECT_EQ(DSDIRS(0, 1, CloseMode::Forget), Status::Ok); }

  ShownMessages shown;
};

}  // namespace korvelt
