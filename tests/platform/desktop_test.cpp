// Windows without a screen: what the program sets can be read again, and paper shows what a picture
// or a text has. tests/app/desktop_test.cpp has a person who uses them.
#include "platform/desktop.h"

#include <gtest/gtest.h>
#include <stdlib.h>

#include <clocale>
#include <fstream>
#include <stdexcept>
#include <string>

#include "platform/processes.h"
#include "support/temporary_folder.h"

namespace korvelt {
namespace {

class Windows : public testing::Test {
 protected:
  Windows() {
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    setenv("LC_ALL", "de_DE.UTF-8", 1);
    std::string whyNot;
    desktop = openDesktop(whyNot);
    if (!desktop) throw std::runtime_error(whyNot);
    window = &desktop->newWindow(nullptr);
  }

  Control& add(ControlKind kind, std::string_view text = "") {
    Control& control = window->add(kind);
    control.on = [this](ControlEvent) { ++events; };
    control.setText(text);
    control.show(true, true);
    return control;
  }

  Desktop* desktop;
  Window* window;
  int events = 0;
};

TEST(WithoutScreen, WindowsAreRefusedWithTheReason) {
  struct Case {
    const char *display, *reason;
  };
  for (const Case& c :
       {Case{"", "DISPLAY is not set"}, Case{":987", "screen :987 doesn't answer"}}) {
    setenv("DISPLAY", c.display, 1);
    std::string whyNot;
    EXPECT_FALSE(openDesktop(whyNot));
    EXPECT_NE(whyNot.find(c.reason), std::string::npos) << whyNot;
  }
}

TEST_F(Windows, KeepWhatTheProgramSets) {
  EXPECT_STREQ(std::setlocale(LC_NUMERIC, nullptr), "C");
  for (const ControlKind kind : {ControlKind::Label, ControlKind::Button, ControlKind::Check,
                                 ControlKind::Field, ControlKind::Lines, ControlKind::Pane}) {
    Control& control = add(kind, "A & <b>B</b> \xC3\x98");
    EXPECT_EQ(control.text(), "A & <b>B</b> \xC3\x98");
  }
  Control& pane = add(ControlKind::Pane, "one\n");
  pane.append("two\n");
  EXPECT_EQ(pane.text(), "one\ntwo\n");

  const std::vector<std::string> entries(2000, "entry");
  const std::vector<int> one{1500}, several{0, 2, 1999};
  for (const ControlKind kind : {ControlKind::Choice, ControlKind::List, ControlKind::MultiList}) {
    Control& control = add(kind);
    control.setEntries(entries);
    control.select(one);
    EXPECT_EQ(control.selected(), one);
    control.select({});
    EXPECT_EQ(control.selected(), std::vector<int>{});
    if (kind != ControlKind::MultiList) continue;
    control.select(several);
    EXPECT_EQ(control.selected(), several);
  }
  EXPECT_EQ(events, 0);  // nobody has done anything
}

TEST_F(Windows, StayOnTheScreen) {
  const ScreenBox screen = desktop->screen();
  window->place({screen.width - 10, -50, 200, 100});
  window->show(true);
  const ScreenBox box = window->box();
  EXPECT_GE(box.y, screen.y);
  EXPECT_LE(box.x + 200, screen.x + screen.width);
  EXPECT_EQ(box.width, 200);
}

// How many pixels of a page differ from white.
int inkOn(const std::string& pdf) {
  const std::string commands[] = {
      "gs",   "-q", "-dSAFER",  "-dBATCH", "-dNOPAUSE", "-sDEVICE=pgmraw",
      "-r30", "-o", "page.pgm", pdf};
  if (run(commands, Wait::UntilEnd).exitCode != 0) return -1;
  std::ifstream file("page.pgm", std::ios::binary);
  std::string type, line;
  int width = 0, height = 0, white = 0, ink = 0;
  std::getline(file, type);
  std::getline(file, line);  // a comment
  file >> width >> height >> white;
  file.get();
  for (int i = 0; i < width * height; ++i) ink += file.get() != white;
  return ink;
}

TEST_F(Windows, PaperShowsPicturesAndTexts) {
  const TemporaryFolder folder;
  Picture picture;
  picture.points = {{0, 0}, {1, 0}, {1, 0.5}, {0, 0.5}};
  picture.shapes = {{Picture::Kind::Area, {0, 0, 0}, 1, 10, 0, 4}};
  desktop->printInto("picture.pdf");
  ASSERT_TRUE(desktop->print("Half a page", picture));
  const double shorterSide = 30 * 190 / 25.4;  // pixels, between the margins
  EXPECT_NEAR(inkOn("picture.pdf"), shorterSide * shorterSide / 2,
              0.05 * shorterSide * shorterSide);

  desktop->printInto("text.pdf");
  ASSERT_TRUE(desktop->print("Text", "Line 1\nLine 2\n"));
  EXPECT_GT(inkOn("text.pdf"), 20);
  desktop->printInto("missing/text.pdf");
  EXPECT_FALSE(desktop->print("Text", "Line 1\n"));
}

}  // namespace
}  // namespace korvelt
