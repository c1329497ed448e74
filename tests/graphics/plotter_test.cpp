// The instructions for plotters.
#include <gtest/gtest.h>
#include <pty.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <sstream>
#include <thread>

#include "graphics/drivers/plotters.h"

namespace korvelt {
namespace {

// What is written for one action.
template <typename Action>
std::string written(Driver& driver, std::ostringstream& file, Action&& action) {
  EXPECT_TRUE(driver.flush());
  const std::size_t start = file.str().size();
  action();
  EXPECT_TRUE(driver.flush());
  return file.str().substr(start);
}

TEST(Hpgl2, WritesStepsInBase32) {
  std::ostringstream file;
  const std::unique_ptr<Driver> driver = openHpgl2({.file = &file});
  EXPECT_TRUE(file.str().empty());
  const auto at = [](double x, double y) { return PagePoint{x / 7200, y / 7200}; };
  driver->polyline(std::vector<PagePoint>{at(1.5, 0), at(0, 0)}, Pen());
  driver->colours(0, {});
  EXPECT_EQ(
      written(
          *driver, file,
          [&] {
            driver->polyline(std::vector<PagePoint>{at(100.5, 50.5), at(1000.5, -200.5)}, Pen());
          }),
      "PE7<GeCb__GW`Tn");
}

TEST(Hpgl2, ALabelHoldsNoInstructions) {
  std::ostringstream file;
  const std::unique_ptr<Driver> driver = openHpgl2({.file = &file});
  const PageText text{
      "A\x07SP0;\x1B\x7F\xC1"
      "B",
      {0.1, 0.1},
      {0.5, 0.1},
      {0.1, 0.14},
      0,
      0};
  const std::string label = written(*driver, file, [&] { driver->text(text, 1); });
  EXPECT_TRUE(label.ends_with("LBASP0;AB\x07")) << label;
}

TEST(PenPlotter, GoesFromPointToPoint) {
  std::ostringstream file;
  const std::unique_ptr<Driver> driver = openPenPlotter({.file = &file});
  const double unit = 1 / 7599.9999;
  driver->beginSegment();
  EXPECT_EQ(written(*driver, file,
                    [&] {
                      driver->polyline(std::vector<PagePoint>{{10 * unit, 20 * unit},
                                                              {30 * unit, 20 * unit},
                                                              {30 * unit, 10 * unit}},
                                       {.colour = 2, .type = 4});
                      driver->endSegment();
                    }),
            "SP2LT2,1.623PA10,20PDPR20,0,0,-10PU;");
}

// It changes pens at the edge of the sheet, and draws its markers itself.
TEST(PenPlotter, OlderOnesDoMoreByHand) {
  std::ostringstream file;
  const std::unique_ptr<Driver> driver = openHp7475({.file = &file});
  const double unit = 1 / 7720.9999;
  driver->beginSegment();
  EXPECT_EQ(written(*driver, file,
                    [&] {
                      driver->polyline(
                          std::vector<PagePoint>{{10 * unit, 20 * unit}, {30 * unit, 20 * unit}},
                          {.colour = 2, .type = 4});
                      driver->marker({200 * unit, 200 * unit}, MarkerType::Cross, 80 * unit, 2);
                      driver->endSegment();
                    }),
            "PA0,0SP2LT2,1.623PR10,20PDPR20,0LTPUPR130,140PDPR80,80PUPR-80,0PDPR80,-80PU;");
}

// What differs from model to model: how it is switched on and off, where pens are changed, where
// its origin lies, how the sheet comes out. ^ stands for the escape character, ! for the label's
// end.
TEST(PenPlotter, EachModelIsToldInItsOwnWay) {
  struct Model {
    std::unique_ptr<Driver> (*open)(const DeviceSetup&);
    double side;
    std::string_view file;
  };
  const Model models[] = {{openHp7470, 7649,
                           "^.(^.I30;;17:^.N;19;:^.M;0;10:DFDT!VS;"
                           "PA0,3820SP2LT2,1.623PR10,-3800PDPR20,0PU;SPPA0,0;^.)"},
                          {openHp7440, 7649,
                           "^.I30;;17:^.N;19;:^.M;0;10:DFDT!VS;"
                           "PA0,0SP2LT2,1.623PR10,20PDPR20,0PU;SPPA0,0;"},
                          {openHp7580, 6600,
                           "^.(^.I30;;17:^.N;19;:^.M;0;10:DFAP7CA5DT!VS;"
                           "SP2LT2,1.807PA-3289,-5409PDPR20,0PU;SPNR;^.)"}};
  for (const Model& model : models) {
    std::ostringstream file;
    const std::unique_ptr<Driver> driver = model.open({.file = &file});
    const auto at = [&](double x, double y) { return PagePoint{x / model.side, y / model.side}; };
    driver->beginSegment();
    driver->polyline(std::vector<PagePoint>{at(10.5, 20.5), at(30.5, 20.5)},
                     {.colour = 2, .type = 4});
    driver->endSegment();
    EXPECT_TRUE(driver->close());
    std::string text = file.str();
    std::ranges::replace(text, '\x1B', '^');
    std::ranges::replace(text, '\x07', '!');
    EXPECT_EQ(text, model.file);
  }
}

TEST(PenPlotter, OlderLettersStandElsewhere) {
  std::ostringstream file;
  const std::unique_ptr<Driver> driver = openHp7470({.file = &file});
  driver->text({"a_b [MPa]", {0.1, 0.1}, {0.5, 0.1}, {0.1, 0.14}, 0, 0}, 1);
  EXPECT_TRUE(driver->flush());
  EXPECT_TRUE(file.str().ends_with("LBa _b \\MPaA|\x07")) << file.str();
}

// A plotter at the other end of a line, which answers what it knows.
class ConnectedPlotter {
 public:
  using Answers = std::vector<std::pair<std::string, std::string>>;

  explicit ConnectedPlotter(Answers known) {
    termios raw{};
    cfmakeraw(&raw);
    char name[64];
    int line;
    EXPECT_EQ(openpty(&end_, &line, name, &raw, nullptr), 0);
    questions.open(name);
    answers.open(name);
    close(line);
    plotter_ = std::thread([this, known] {
      char c;
      for (std::string said; read(end_, &c, 1) == 1 && c != '\x04';) {
        said += c;
        for (const auto& [question, answer] : known) {
          if (!said.ends_with(question)) continue;
          EXPECT_EQ(write(end_, answer.data(), answer.size()), std::ssize(answer));
        }
      }
      close(end_);
    });
  }
  void hangUp() {
    questions << '\x04' << std::flush;
    plotter_.join();
  }

  std::ofstream questions;
  std::ifstream answers;

 private:
  int end_ = -1;
  std::thread plotter_;
};

TEST(PenPlotter, AsksOneThatIsConnected) {
  ConnectedPlotter plotter({{"OS;", "4\n"}, {"OD;", "2000,4000,1\n"}, {"OH;", "0,0,16000,8000\n"}});
  const std::unique_ptr<Driver> driver =
      openHp7475({.file = &plotter.questions, .answers = &plotter.answers});
  EXPECT_EQ(driver->sheet().width, 2);
  EXPECT_EQ(driver->locate(), (PagePoint{0.25, 0.5}));
  EXPECT_TRUE(driver->flush());
  plotter.hangUp();
  EXPECT_EQ(driver->locate(), std::nullopt);
  EXPECT_FALSE(driver->close());
}

TEST(Hpgl2, PavesAnAreaWithAPattern) {
  std::ostringstream file;
  const std::unique_ptr<Driver> driver = openHpgl2({.file = &file});
  const std::vector<PagePoint> corners{{0.1, 0.1}, {0.2, 0.1}, {0.2, 0.2}};
  const std::string area = written(*driver, file, [&] {
    driver->pave(corners, {2, {2, 0, 0, 300}});
  });
  EXPECT_NE(area.find("RF1,2,2,2,0,0,1;FT11,1PA"), area.npos) << area;
  EXPECT_TRUE(area.ends_with(";PM2FP"));
}

}  // namespace
}  // namespace korvelt
