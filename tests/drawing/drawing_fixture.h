// For tests of the drawing library: a model's settings, and a screen that keeps its picture.
#pragma once

#include <gtest/gtest.h>

#include "database/settings.h"
#include "drawing/displays.h"
#include "drawing/graph.h"
#include "drawing/graph_display.h"
#include "drawing/session.h"
#include "graphics/drivers/devices.h"
#include "support/shown_messages.h"
#include "support/shown_picture.h"
#include "support/standard_settings.h"
#include "support/temporary_folder.h"

namespace korvelt {

class DrawingTest : public testing::Test {
 protected:
  DrawingTest() {
    VXDEVL();
    installStandardSettings();
    PVINIT("KORVELT", "2.2-05", "TALVO PROG VERS TIME");
    EXPECT_EQ(PVNDIS(DisplayType::Graph, name), Status::Ok);
  }

  // Draws a graph. `fill` stores its curves and options.
  template <typename Fill>
  Status draw(Fill&& fill) {
    return drawGraph([&] {
      fill();
      return PVDGRA();
    });
  }

  static constexpr std::string_view name = "GRAPH COMMON";
  const TemporaryFolder folder;
  ShownMessages messages;
  ShownPicture screen;
};

}  // namespace korvelt
