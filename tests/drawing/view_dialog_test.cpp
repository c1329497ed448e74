// The commands that change the view, typed as a person types them.
#include "drawing/view_dialog.h"

#include "drawing/displays.h"
#include "drawing/session.h"
#include "drawing/view.h"
#include "graphics/drivers/devices.h"
#include "graphics/kernel/mapping.h"
#include "support/places.h"
#include "support/shown_picture.h"
#include "support/temporary_folder.h"
#include "ui/journal/journal.h"
#include "ui/line_session.h"

namespace korvelt {
namespace {

std::string refreshed;  // the action text of the last refresh

struct ViewCommands : LineSession {
  ViewCommands() {
    AIRGCB("PVVIEW", PVVIEW);
    AIRGCB("DISPLAY_REFRESH", [](std::string_view action) {
      refreshed = action;
      return Answer::Done;
    });
    PVINIT("", "", "");
    EXPECT_EQ(PVNDIS(DisplayType::View3D, "view"), Status::Ok);
    EXPECT_EQ(PVSDIS(DisplayType::View3D, "view"), Status::Ok);
    const std::string menus = readFile(projectFile("src/app/menutext/command_menus.txt"));
    const std::size_t begin = menus.find("  PullDownMenu \"View\"");
    std::string view = menus.substr(begin, menus.find("  MenuButton \"Exit\"", begin) - begin);
    const std::string_view condition = "IfFlag (\"LBmodel\",\"ZUNopen\")";
    view.erase(view.find(condition), condition.size());
    start("TEST:\nMenuBar {" + view + "PullDownMenu \"Window\" { RefCopy DialogBox ViewG } }\n" +
          readFile(projectFile("src/app/menutext/view.txt")));
  }

  static void expectTurned(SpacePoint axis, SpacePoint seen) {
    EXPECT_LT(length(GXTR3D(axis) - GXTR3D({}) - seen), 1E-6);
  }
};

TEST_F(ViewCommands, TurnTheViewAndRefreshTheDisplay) {
  type("VIEW POSITION 0 0 1");
  EXPECT_EQ(refreshed, "View+Refresh") << said();
  expectTurned({0, 0, 1}, {0, 0, 1});
  type("VIEW ROTATE Z-AXIS 90");
  expectTurned({1, 0, 0}, {0, 1, 0});
  type("VIEW ROTATE CLOCKWISE 90");  // it is the viewer who turns
  expectTurned({1, 0, 0}, {-1, 0, 0});
  type("VIEW ROTATE TO 0 0 -90");
  expectTurned({1, 0, 0}, {0, 1, 0});
}

TEST_F(ViewCommands, ZoomAndPan) {
  type("VIEW POSITION 0 0 1");
  type("VIEW XYZOOM IN 0.2 0.2 0.4 0.5");
  const SpacePoint middle = GXVP2W(GXTR3D({-0.4, -0.3, 0}));
  EXPECT_NEAR(middle.x, 0.5, 1E-6);
  EXPECT_NEAR(middle.y, 0.5, 1E-6);
  type("VIEW XYPAN 0.5 0.5 0.25 0.5");
  EXPECT_NEAR(GXVP2W(GXTR3D({-0.4, -0.3, 0})).x, 0.25, 1E-6);
  refreshed.clear();
  const TemporaryFolder folder;
  ASSERT_TRUE(QuJnlOpen("view.jnl", true));
  type("VIEW FRAME");
  EXPECT_EQ(refreshed, "View+Refresh");
  EXPECT_TRUE(readFile("view.jnl").ends_with("VIEW FRAME\n"));
}

TEST_F(ViewCommands, TellWhatToMarkAndMayBeGivenUp) {
  const TemporaryFolder folder;
  ASSERT_TRUE(QuJnlOpen("view.jnl", true));
  type("VIEW ZOOM IN");
  EXPECT_NE(said().find("There is no screen"), std::string::npos) << said();

  struct : ShownPicture {
    std::optional<PagePoint> locate(const std::optional<RubberBand>&) override {
      told = said();
      return {};
    }
    std::function<std::string()> said;
    std::string told;
  } screen;
  screen.said = [this] { return said(); };
  ASSERT_EQ(PVBDRW(), Status::Ok);
  ASSERT_EQ(PVEDRW(), Status::Ok);
  ASSERT_EQ(PVSDIS(DisplayType::View3D, "view"), Status::Ok);
  const std::string before = readFile("view.jnl");
  type("VIEW ZOOM IN");
  EXPECT_NE(screen.told.find("Mark point 1 of 2"), std::string::npos) << screen.told;
  EXPECT_EQ(readFile("view.jnl"), before);
}

}  // namespace
}  // namespace korvelt
