// The bytes of PostScript files, which other programs read.
#include "graphics/drivers/postscript/driver.h"

#include <gtest/gtest.h>

#include <regex>
#include <sstream>

namespace korvelt {
namespace {

struct PostScript : testing::Test {
  std::string close() {
    EXPECT_TRUE(driver->close());
    return file.str();
  }
  std::ostringstream file;
  std::unique_ptr<Driver> driver = openPostScript({.file = &file});
};

TEST_F(PostScript, ALineStandsWhereThePageHasIt) {
  driver->beginSegment();
  driver->polyline(std::vector<PagePoint>{{0.1, 0.2}, {0.9, 0.2}}, Pen());
  driver->endSegment();
  const std::string text = close();
  EXPECT_TRUE(
      text.starts_with("%!PS-Adobe-2.0 EPSF-1.2\n%%Title: VELM-F PostScript file\n"
                       "%%Creator: TALVO(VELM-F)\n%%CreationDate: "));
  EXPECT_TRUE(text.find("/PgSta{/gpag save def 20 774 translate -90 rotate\n") != text.npos);
  EXPECT_TRUE(text.find("%%EndProlog\n%%Page: ? 1\nPgSta\n0 SlC 0 SlJ 2.613 SmL\n0 0 0 RGB\nLt1\n"
                        "1.5 SlW\n213.3 426.6 GpS\n1 1706.4 0 1 GpV\nPgEnd\n%%Trailer\n") !=
              text.npos);

  // What ghostscript finds drawn lies in the box that the file tells.
  std::smatch box;
  ASSERT_TRUE(std::regex_search(
      text, box, std::regex("%%BoundingBox: (\\d+) (\\d+) (\\d+) (\\d+)\n%%Pages: 1\n$")));
  EXPECT_LE(std::stoi(box[1]), 122.195106);
  EXPECT_LE(std::stoi(box[2]), 313.271990);
  EXPECT_GE(std::stoi(box[3]), 122.579996);
  EXPECT_GE(std::stoi(box[4]), 722.807978);
  EXPECT_GE(std::stoi(box[2]), 312);
}

TEST_F(PostScript, LongLinesComeInPieces) {
  std::vector<PagePoint> points;
  for (int i = 0; i < 250; ++i) points.push_back({i / 250.0, i % 2 / 2.0});
  driver->polyline(points, Pen());
  const std::string text = close();
  const std::string pages = text.substr(text.find("%%EndProlog"));
  std::vector<std::string> pieces;
  const std::regex piece("(\\d+) GpV");
  for (std::sregex_iterator i(pages.begin(), pages.end(), piece), end; i != end; ++i)
    pieces.push_back((*i)[1]);
  EXPECT_EQ(pieces, (std::vector<std::string>{"99", "99", "51"}));
}

TEST_F(PostScript, TextsHaveTheSizeOfTheirCells) {
  driver->text({"A[(\x07", {0.1, 0.1}, {0.3, 0.1}, {0.1, 0.14}, 0, 1}, 1);
  const std::string text = close();
  EXPECT_TRUE(text.find("/Helvetica /GfB 1 Cfont\n[146.3 0 0 58.52 0 0] 1 Sfont\n"
                        "(A\\306\\(\\007) 0 213.3 213.3 GtX\n") != text.npos)
      << text.substr(text.find("%%EndProlog"));
}

TEST_F(PostScript, WhatCannotBeDrawnWritesNothing) {
  EXPECT_TRUE(driver->flush());
  const std::size_t before = file.str().size();
  driver->text({"", {0.1, 0.1}, {0.1, 0.1}, {0.1, 0.1}, 0, 0}, 1);
  driver->text({"A", {0.1, 0.1}, {0.1, 0.1}, {0.1, 0.14}, 0.5, 0}, 1);
  EXPECT_TRUE(driver->flush());
  EXPECT_EQ(file.str().size(), before);
}

TEST(PostScriptGrey, ColoursBecomeGreyLevels) {
  std::ostringstream file;
  const std::unique_ptr<Driver> driver = openPostScript({.file = &file, .colour = false});
  driver->polyline(std::vector<PagePoint>{{0.1, 0.2}, {0.9, 0.2}}, {.colour = 2});
  EXPECT_TRUE(driver->close());
  EXPECT_TRUE(file.str().find("\n0.3 Gv\n") != std::string::npos);
  EXPECT_EQ(file.str().find("RGB"), std::string::npos);
}

TEST_F(PostScript, ToldOfAFailedWrite) {
  file.setstate(std::ios::badbit);
  EXPECT_FALSE(driver->close());
}

// Half a level for each channel, or 128 and the length of a run.
TEST_F(PostScript, PatternsAreDefinedOnceOnAPage) {
  const std::vector<PagePoint> corners{{0, 0}, {0.5, 0}, {0.5, 0.5}, {0, 0.5}};
  const FillPattern checks{2, {2, 0, 0, 2}};
  driver->pave(corners, checks);
  driver->pave(corners, checks);
  const std::string text = close();
  const std::string page = text.substr(text.find("SmL\n") + 4);
  const std::string area =
      "1066.5 0 GpS\n0 0 -1066.5 -1066.5 0 0 1066.5 3 GpP\nClP 267 0 1068 0 2 535 Fudf\n";
  EXPECT_TRUE(page.starts_with("0 <7f0000837f7f81810000> 4 UdP\n" + area + area)) << page;
}

}  // namespace
}  // namespace korvelt
