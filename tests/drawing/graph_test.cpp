// Graphs, seen on the picture of the screen.
#include <cmath>
#include <limits>
#include <numeric>

#include "database/standard_settings.h"
#include "drawing/shown_graph.h"
#include "drawing_fixture.h"

namespace korvelt {
namespace {

using Values = std::vector<double>;
constexpr double none = std::numeric_limits<double>::quiet_NaN();
constexpr Rgb red{255, 0, 0};

// The box that a text takes: letters are half a cell high.
Rectangle boxOf(const PageText& text) {
  Rectangle box{{9, -9}, {9, -9}};
  for (const double along : {0.0, 1.0})
    for (const double up : {0.0, 0.5}) {
      const double x =
          text.start.x + along * (text.end.x - text.start.x) + up * (text.up.x - text.start.x);
      const double y =
          text.start.y + along * (text.end.y - text.start.y) + up * (text.up.y - text.start.y);
      box = {{std::min(box.x.low, x), std::max(box.x.high, x)},
             {std::min(box.y.low, y), std::max(box.y.high, y)}};
    }
  return box;
}

void expectTextsApart(const Picture& picture) {
  for (std::size_t i = 0; i < picture.texts.size(); ++i) {
    const Rectangle a = boxOf(picture.texts[i]);
    EXPECT_TRUE(a.x.low >= 0 && a.x.high <= 1 && a.y.low >= 0 && a.y.high <= 1)
        << picture.texts[i].characters << " goes off the page";
    for (std::size_t j = 0; j < i; ++j) {
      const Rectangle b = boxOf(picture.texts[j]);
      EXPECT_FALSE(a.x.low < b.x.high && b.x.low < a.x.high && a.y.low < b.y.high &&
                   b.y.low < a.y.high)
          << picture.texts[i].characters << " over " << picture.texts[j].characters;
    }
  }
}

class Graphs : public DrawingTest {
 protected:
  void add(const Values& x, const Values& y, std::string_view legend,
           CurveType type = CurveType::Points) {
    int curve = 0;
    EXPECT_TRUE(PVCUR2(x, y, legend, type, curve));
    setPVOCOL(curve, "RED");
  }
};

TEST_F(Graphs, APointLiesWhereItsLabelsAre) {
  ASSERT_EQ(draw([&] {
              setPVOTIT(5, "SN curve");
              setPVOATI(Axis::X, "Number of cycles");
              setPVOASP(Axis::X, Spacing::Logarithmic);
              setPVOPTX({"Parameter values", "M0      3.0000"});
              add({1E5, 1E7, 1E9}, {0, 30, 20}, "NS-D-SEA, Deterministic");
              setPVOTYP(1, CurveMarker::None);
            }),
            Status::Ok);
  // The title's baseline runs through the middle of the page, the label stands below the point.
  const PageText *sevens = screen.find("1E7"), *thirty = screen.find("30");
  ASSERT_TRUE(sevens && thirty && screen.find("SN curve") && screen.find("Number of cycles"));
  const auto lines = screen.shapes(Picture::Kind::Line, red);
  ASSERT_FALSE(lines.empty());
  const PagePoint point = lines[0].at(1);
  EXPECT_NEAR(point.x, (sevens->start.x + sevens->end.x) / 2, 1E-6);
  EXPECT_NEAR(point.y, (thirty->start.y + thirty->end.y) / 2, 1E-6);
  expectTextsApart(screen.picture);
}

TEST_F(Graphs, TextsNeverTouchAndLeaveRoomForTheCurves) {
  const auto curves = [&](int count, double scale, std::string_view legend) {
    return [=, this] {
      for (int line = 5; line <= 8; ++line) setPVOTIT(line, std::string(60, 'T'));
      for (int i = 0; i < count; ++i) add({0, scale}, {-scale, 3.3 * scale}, legend);
      setPVOPTX(std::vector<std::string>(7, std::string(26, 'P')));
    };
  };
  for (const double factor : {1.0, 1.7, 0.5, 4.0}) {
    set(drawingSettings.fontFactor, factor);
    for (const int count : {1, 7, 9, 20, 49})
      for (const double scale : {1E-7, 0.37, 123456.0, 9E18}) {
        ASSERT_EQ(draw(curves(count, scale, "A curve")), Status::Ok);
        expectTextsApart(screen.picture);
        double width = 0, height = 0;
        for (const auto& line : screen.shapes(Picture::Kind::Line, red)) {
          width = std::max(width, line.back().x - line.front().x);
          height = std::max(height, line.back().y - line.front().y);
        }
        EXPECT_TRUE(width > 0.25 && height > 0.25) << factor << ' ' << count << ' ' << scale;
      }
  }
  ASSERT_EQ(draw(curves(5, 1, std::string(60, 'L'))), Status::Ok);
  expectTextsApart(screen.picture);
}

TEST_F(Graphs, UnusableDataAreLeftOutWithAMessage) {
  struct Case {
    Values x, y;
    Spacing spacing;
    Status status;
    std::string_view message;
  };
  const Case cases[] = {
      {{}, {}, Spacing::Linear, Status::Failed, "The length of the X vector is 0"},
      {{1, 2, 3},
       {1, 2},
       Spacing::Linear,
       Status::Failed,
       "The length of the X and Y vector is not the same"},
      {{1, 2},
       {0, 1},
       Spacing::Logarithmic,
       Status::Failed,
       "One or more values on the Y axis is 0 or negative."},
      {{1, 2},
       {none, none},
       Spacing::Linear,
       Status::Failed,
       "There is no value to be drawn on the Y axis"},
      {{5}, {7}, Spacing::Linear, Status::Ok, "The X values are all identical."},
      {{1, 2, 3, 4}, {1, none, 1E30, 2}, Spacing::Linear, Status::Ok, ""},
      {{1, 2},
       {-1E300, 1E300},
       Spacing::Linear,
       Status::Failed,
       "There is no value to be drawn on the Y axis"},
  };
  for (const Case& c : cases) {
    messages.clear();
    EXPECT_EQ(draw([&] {
                setPVOASP(Axis::Y, c.spacing);
                add(c.x, c.y, "Odd");
              }),
              c.status);
    EXPECT_NE(messages.text().find(c.message), std::string::npos) << messages.text();
  }
  // The others are drawn.
  EXPECT_EQ(draw([&] {
              add({1, 2, 3}, {1, 2}, "Bad");
              add({1, 2, 3}, {1, 2, 3}, "Good");
            }),
            Status::Ok);
  EXPECT_TRUE(screen.find("Good") && !screen.find("Bad"));
}

TEST_F(Graphs, BarsOfAHistogramReachHalfWayToTheirNeighbours) {
  set(graphSettings.histogramFilling, GraphSettings::Filling::Solid);
  ASSERT_EQ(draw([&] { add({1, 2, 4, 8}, {1, 2, 3, 4}, "", CurveType::Histogram); }), Status::Ok);
  const auto bars = screen.shapes(Picture::Kind::Area, red);
  ASSERT_EQ(bars.size(), 4U);
  const double left = bars[0][0].x, unit = (bars[3][1].x - left) / 9.5;  // from 0.5 to 10
  const double ends[] = {1.5, 3, 6, 10};
  for (int i = 0; i < 4; ++i) EXPECT_NEAR(bars[i][1].x, left + (ends[i] - 0.5) * unit, 1E-9);
}

TEST_F(Graphs, ALogarithmicAxisShowsAHistogram) {
  EXPECT_EQ(draw([&] {
              setPVOASP(Axis::Y, Spacing::Logarithmic);
              add({1, 2, 4, 8}, {0.02, 1, 5000, 3}, "", CurveType::Histogram);
            }),
            Status::Ok);
  EXPECT_TRUE(screen.find("0.01") && screen.find("10000"));
}

TEST_F(Graphs, FixedLimitsStay) {
  set(xAxisSettings.isFixed, true);
  for (const auto& [low, high] : {std::pair(6, 2), std::pair(2, 6)}) {
    set(xAxisSettings.low, low);
    set(xAxisSettings.high, high);
    EXPECT_EQ(draw([&] { add({1, 9}, {1, 9}, ""); }), Status::Ok);
    EXPECT_TRUE(screen.find("2.0") && screen.find("6.0") && !screen.find("7.0"));
    EXPECT_EQ(messages.text(), "");
  }

  set(xAxisSettings.high, 2);  // equal limits
  EXPECT_EQ(draw([&] { add({1, 9}, {1, 9}, ""); }), Status::Ok);
  set(xAxisSettings.low, 0);
  set(xAxisSettings.scale, AxisSettings::Scale::Logarithmic);
  EXPECT_EQ(draw([&] { add({1, 9}, {1, 9}, ""); }), Status::Failed);
  EXPECT_NE(messages.text().find("The fixed limits on the X axis are not both positive."),
            std::string::npos);
}

TEST_F(Graphs, ProbabilitiesBeginAtZero) {
  for (const CurveLine line : {CurveLine::Blank, CurveLine::Solid}) {
    EXPECT_EQ(draw([&] {
                add({2020, 2040}, {1E-6, 0.01}, "Failure");
                add({2010, 2050}, {1E-6, 1E-6}, "");  // widens the graph, or is a target
                setPVOTYP(2, line);
              }),
              Status::Ok);
    for (const std::string& text : screen.texts()) EXPECT_FALSE(text.starts_with('-')) << text;
  }
}

TEST_F(Graphs, LimitsThatShowNothingAreRefused) {
  set(xAxisSettings.isFixed, true);
  set(xAxisSettings.low, 20);
  set(xAxisSettings.high, 30);
  EXPECT_EQ(draw([&] { add({1, 9}, {1, 9}, ""); }), Status::Failed);
  EXPECT_NE(messages.text().find("The X values lie between 1.0 and 9.0"), std::string::npos)
      << messages.text();
  messages.clear();
  EXPECT_EQ(draw([&] { add({1, 90}, {1, 9}, ""); }), Status::Ok);
  // Marks without a line are seen, and so are words in the legend.
  for (const auto& [x, marker] : {std::pair{25, CurveMarker::Plus}, {1, CurveMarker::None}})
    EXPECT_EQ(draw([&] {
                add({1.0 * x}, {1}, "Practically never");
                setPVOTYP(1, CurveLine::Blank);
                setPVOTYP(1, marker);
              }),
              Status::Ok);
  EXPECT_EQ(messages.text().find("nothing to see"), std::string::npos) << messages.text();

  set(xAxisSettings.isFixed, false);
  set(xAxisSettings.scale, AxisSettings::Scale::Logarithmic);
  EXPECT_EQ(draw([&] { add({5, 5}, {1, 9}, ""); }), Status::Ok);
  EXPECT_NE(messages.text().find("Using axis limits: 1.0 10.0"), std::string::npos)
      << messages.text();
}

// One value of 0 would leave out the whole curve. Beside a histogram the X axis is linear.
TEST_F(Graphs, FunctionsAreSeenOnLogarithmicAxes) {
  set(xAxisSettings.scale, AxisSettings::Scale::Logarithmic);
  set(yAxisSettings.scale, AxisSettings::Scale::Logarithmic);
  const ShownCurve function{.isOfFunction = true, .x = {-5, 1, 5}, .y = {0.1, 0, 1}};
  const ShownCurve histogram{.type = CurveType::Histogram, .x = {1}, .y = {1}, .width = 1};
  const auto isBelowZeroSeen = [&] { return screen.find("-5") || screen.find("-4"); };
  EXPECT_EQ(showGraph({.curves = {function}}), Status::Ok) << messages.text();
  EXPECT_FALSE(isBelowZeroSeen());
  EXPECT_EQ(showGraph({.curves = {histogram, function}}), Status::Ok) << messages.text();
  EXPECT_TRUE(isBelowZeroSeen());
}

TEST_F(Graphs, PiesHaveTheirLabels) {
  const std::vector<std::string> labels{"FP1-LogK", "FP1-Stress", "FP1-Miner", "Other"};
  const auto pies = [&](int count, const Values& values) {
    return [&, count] {
      int curve;
      for (int i = 0; i < count; ++i)
        EXPECT_TRUE(PVDPIE(values, labels, "Pie " + std::to_string(i + 1), curve));
    };
  };
  for (const int count : {1, 3, 6}) {
    ASSERT_EQ(draw(pies(count, {45.2, 30.8, 20, 4})), Status::Ok);
    EXPECT_TRUE(screen.find("FP1-Miner") && screen.find("45.2%") && screen.find("Pie 1"));
    expectTextsApart(screen.picture);
  }
  EXPECT_EQ(draw(pies(1, {0, 0, 0, 0})), Status::Ok);
  EXPECT_NE(messages.text().find("The pie segment sizes have no sum."), std::string::npos);
  // Without colours no segment is filled: they would run into each other.
  set(displaySettings.colour, false);
  EXPECT_EQ(draw(pies(1, {45.2, 30.8, 20, 4})), Status::Ok);
  EXPECT_TRUE(std::ranges::none_of(screen.picture.shapes,
                                   [](auto& s) { return s.kind == Picture::Kind::Area; }));
}

TEST_F(Graphs, SurfacesAndContoursAreDrawn) {
  Values x(6), y(5), z;
  std::iota(x.begin(), x.end(), 0);
  std::iota(y.begin(), y.end(), 0);
  for (const double b : y)
    for (const double a : x) z.push_back(a * b);
  for (const CurveType type : {CurveType::Surface, CurveType::Contour}) {
    ASSERT_EQ(draw([&] {
                int curve;
                EXPECT_TRUE(PVCUR3(x, y, z, "Z", type, curve));
                setPVOCOL(curve, "RED");
                setPVOTYP(curve, CurveMarker::None);
              }),
              Status::Ok);
    expectTextsApart(screen.picture);
    EXPECT_FALSE(screen.shapes(Picture::Kind::Line, red).empty());
  }
  // A contour of a * b = 100 passes through (5, 20).
  for (double& b : y) b *= 10;
  for (double& c : z) c *= 10;
  ASSERT_EQ(draw([&] {
              int curve;
              EXPECT_TRUE(PVCUR3(x, y, z, "Z", CurveType::Contour, curve));
              setPVOCOL(curve, "RED");
              setPVOTYP(curve, CurveMarker::None);
              setPVOCON({100, 105, 10});
            }),
            Status::Ok);
  const auto contours = screen.shapes(Picture::Kind::Line, red);
  ASSERT_EQ(contours.size(), 1U);
  const PageText* const twenty = screen.find("20");
  ASSERT_TRUE(twenty);
  const double height = (twenty->start.y + twenty->end.y) / 2;
  EXPECT_TRUE(std::abs(contours[0].front().y - height) < 1E-6 ||
              std::abs(contours[0].back().y - height) < 1E-6);

  // Where values are missing there are no lines, and levels without any value are told.
  for (std::size_t i = 0; i < z.size(); ++i)
    if (i % x.size() < 3) z[i] = 1E30;
  for (const double lowest : {50.0, 1000.0}) {
    ASSERT_EQ(draw([&] {
                int curve;
                EXPECT_TRUE(PVCUR3(x, y, z, "Z", CurveType::Contour, curve));
                setPVOCOL(curve, "RED");
                setPVOTYP(curve, CurveMarker::None);
                setPVOCON({lowest, lowest + 100, 10});
              }),
              Status::Ok);
    const auto lines = screen.shapes(Picture::Kind::Line, red);
    EXPECT_EQ(lines.empty(), lowest == 1000);
    const PageText* const three = screen.find("3.0");
    ASSERT_TRUE(three);
    for (const auto& line : lines)
      for (const PagePoint& point : line) EXPECT_GT(point.x, (three->start.x + three->end.x) / 2);
  }
  EXPECT_NE(messages.text().find("No value lies at one of the levels"), std::string::npos);

  // Nor do they have markers.
  for (const CurveType type : {CurveType::Surface, CurveType::Contour}) {
    const auto lines = [&](CurveMarker marker) {
      EXPECT_EQ(draw([&] {
                  int curve;
                  const Values field{5, 1E30, none, 1E30};
                  EXPECT_TRUE(PVCUR3(Values{0, 1}, Values{0, 1}, field, "", type, curve));
                  setPVOCOL(curve, "RED");
                  setPVOTYP(curve, marker);
                }),
                Status::Ok);
      return screen.shapes(Picture::Kind::Line, red).size();
    };
    EXPECT_EQ(lines(CurveMarker::Square), lines(CurveMarker::None) + 1);
  }
}

TEST_F(Graphs, TheStoreTellsWhenItIsFull) {
  EXPECT_EQ(draw([&] {
              int curve = 0, ident = newVector;
              EXPECT_FALSE(PVCUR2(Values(15000), Values(15000), "", CurveType::Points, curve));
              EXPECT_EQ(curve, 0);
              EXPECT_TRUE(PVSDAT(ident, Values(20000)));  // nothing of the curve has stayed
              EXPECT_TRUE(PVSDAT(ident, Values(3, 1)));   // in its place
              for (int i = 0; i < 49; ++i) add({1, 2}, {1, 2}, "");
              EXPECT_FALSE(PVCUR2(Values(1), Values(1), "", CurveType::Points, curve));
            }),
            Status::Ok);
}

}  // namespace
}  // namespace korvelt
