// For tests of the drawing library: a model's settings, and a screen that keeps its picture.
#pragma once

#include <gtest/gtest.h>

#include "database/directories.h"
#include "database/dynamic_arrays.h"
#include "database/id_dictionary.h"
#include "database/settings.h"
#include "database/standard_settings.h"
#include "drawing/displays.h"
#include "drawing/graph.h"
#include "drawing/session.h"
#include "graphics/drivers/devices.h"
#include "support/shown_messages.h"
#include "support/shown_picture.h"
#include "support/temporary_folder.h"

namespace korvelt {

class DrawingTest : public testing::Test {
 protected:
  DrawingTest() {
    VXDEVL();
    DirectoryShape shape{"Input data", 144, 432, 0};
    EXPECT_EQ(DSDIRO(0, 1, DirectoryMode::Create, shape), 0);
    DEIDDF();
    dedydf();
    DADEFT();
    DASDIR(DSCDIR());
    EXPECT_EQ(DASTDS(folder.path().string() + "/", "hull", {}, 12), 0);
    PVINIT("KORVELT", "2.2-05", "TALVO PROG VERS TIME");
    EXPECT_EQ(PVNDIS(DisplayType::Graph, name), 0);
  }

  // Draws a graph as the displays of the program do. `fill` stores its curves and options.
  template <typename Fill>
  int draw(Fill&& fill) {
    PVKCUR();
    if (PVIDIS(DisplayType::Graph, name) != 0 || PVGSET() != 0) return -1;
    if (const int status = PVBDRW()) return status;
    EXPECT_EQ(PVBDIS(DisplayType::Graph, name), 0);
    fill();
    const int status = PVDGRA();
    EXPECT_EQ(PVEDIS(), 0);
    EXPECT_EQ(PVEDRW(), 0);
    return status;
  }

  static constexpr std::string_view name = "GRAPH COMMON";
  const TemporaryFolder folder;
  ShownMessages messages;
  ShownPicture screen;
};

}  // namespace korvelt
