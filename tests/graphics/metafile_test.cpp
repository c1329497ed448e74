// The bytes of Computer Graphics Metafiles.
#include <gtest/gtest.h>

#include <sstream>

#include "graphics/drivers/metafile/driver.h"
#include "graphics/drivers/metafile/encoding.h"

namespace korvelt {
namespace {

std::string bytes(std::string_view hexadecimal) {
  std::istringstream in{std::string(hexadecimal)};
  std::string all;
  for (int byte; in >> std::hex >> byte;) all += static_cast<char>(byte);
  return all;
}

TEST(Metafile, BeginsWithItsPrecisionsAndDefaults) {
  std::ostringstream file;
  const std::unique_ptr<Driver> driver =
      openBinaryMetafile({.file = &file, .longMm = 290, .shortMm = 210});
  EXPECT_TRUE(driver->flush());
  std::string written = file.str();
  written.replace(9, 24, "Mon Jan 01 12:00:00 2024");
  EXPECT_EQ(written, bytes("00 00 00 3D 1C 43 47 4D 20 4D 6F 6E 20 4A 61 6E "
                           "20 30 31 20 31 32 3A 30 30 3A 30 30 20 32 30 32 "
                           "34 00 00 00 10 22 00 01 00 00 10 5B 1A 56 45 4C "
                           "4D 2D 46 3A 20 43 47 4D 20 64 72 69 76 65 72 20 "
                           "31 39 39 34 2D 30 36 00 00 00 10 62 00 01 00 00 "
                           "10 82 00 10 00 00 10 A6 00 01 00 10 00 10 00 00 "
                           "10 C2 00 10 00 00 10 E2 00 08 00 00 11 02 00 10 "
                           "00 00 11 22 7F FF 00 00 11 46 00 00 00 FF FF FF "
                           "00 00 11 66 00 01 FF FF 00 01 11 DF 00 2C 00 00 "
                           "01 42 00 00 01 60 00 00 01 47 00 00 01 4B 00 00 "
                           "01 66 00 00 01 41 00 00 01 59 00 00 01 5A 00 00 "
                           "01 4C 00 00 01 60 00 00 01 48 11 9F 00 4E 00 00 "
                           "30 46 00 01 00 10 00 10 00 00 20 82 00 00 00 00 "
                           "20 D0 00 00 00 00 00 00 00 00 00 1D 00 00 00 15 "
                           "00 00 00 00 51 62 00 02 00 00 52 62 00 02 00 00 "
                           "54 5A 00 00 FF FF FF 00 00 00 FF 00 00 00 FF 00 "
                           "00 00 FF 00 FF FF FF 00 FF FF FF 00 00 00 00 6C "
                           "0B 50 49 43 54 55 52 45 20 30 30 31 00 00 20 E3 "
                           "FF FF FF 00 00 00 20 26 00 01 41 20 00 00 00 00 "
                           "00 80"));
}

TEST(Metafile, HoldsWholeElementsUpToItsEnd) {
  std::ostringstream file;
  const std::unique_ptr<Driver> driver = openBinaryMetafile({.file = &file});
  EXPECT_TRUE(driver->flush());
  const std::size_t start = file.str().size();
  driver->polyline(std::vector<PagePoint>{{0.5, 0.5}, {1, 0.5}}, Pen());
  EXPECT_TRUE(driver->flush());
  EXPECT_EQ(file.str().substr(start),
            bytes("00 00 40 30 00 09 80 00 00 09 80 00 00 13 00 00 00 09 80 00"));

  driver->polyline(std::vector<PagePoint>(300, {0.3, 0.3}), {.colour = 2, .type = 4});
  driver->polygon(std::vector<PagePoint>(300, {0.3, 0.3}), 3);
  driver->marker({0.1, 0.1}, MarkerType::Circle, 0.01, 2);
  driver->text({"odd", {0.1, 0.1}, {0.3, 0.1}, {0.1, 0.14}, 0, 1}, 1);
  driver->newPage();
  EXPECT_TRUE(driver->close());

  const std::string all = file.str();
  const auto word = [&](std::size_t at) {
    return static_cast<unsigned char>(all[at]) << 8 | static_cast<unsigned char>(all[at + 1]);
  };
  constexpr int endMetafile = 0x0040;
  std::size_t at = 0;
  int header = 0;
  while (at + 2 <= all.size()) {
    header = word(at);
    at += 2;
    int length = header & 31;
    if (length == 31) length = word(at), at += 2;
    at += length + length % 2;
  }
  EXPECT_EQ(at, all.size());
  EXPECT_EQ(header, endMetafile);
}

TEST(Metafile, HasACharacterEncoding) {
  const auto write = characterEncoding().write;
  EXPECT_EQ(write(element::lineColour, {1000}), bytes("35 23 60 7F 48 0A"));
  EXPECT_EQ(write(element::lineColour, {-1000}), bytes("35 23 70 7F 48 0A"));
  EXPECT_EQ(write(element::lineColour, {16}), bytes("35 23 60 50 0A"));
  EXPECT_EQ(write(element::polyline, {PagePoint{0, 0}, PagePoint{1, 0}, PagePoint{1, 1}}),
            bytes("20 40 40 62 60 60 40 40 40 62 60 60 40 0A"));
  EXPECT_EQ(write(element::backgroundColour, {Rgb{255, 0, 0}}), bytes("32 26 64 64 64 64 0A"));
}

TEST(Metafile, HasAClearTextEncoding) {
  std::ostringstream file;
  const std::unique_ptr<Driver> driver = openClearTextMetafile({.file = &file});
  driver->text({"a\"b", {0, 0}, {0.2, 0}, {0, 0.04}, 0, 0}, 1);
  EXPECT_TRUE(driver->close());
  const std::string text = file.str();
  EXPECT_NE(text.find(" ;\n MF_Version\n         1\n ;\n MF_Desc\n"
                      "    \"VELM-F: CGM driver 1994-06\"\n ;\n VDC_Type\n    REAL\n ;\n"),
            text.npos);
  EXPECT_NE(text.find("\n BegMF_Defaults ;\n VDC_RealPrec\n"), text.npos);
  EXPECT_NE(text.find(" Text\n    (        0.0,        0.0)\n    FINAL\n    \"a\"\"b\"\n ;\n"),
            text.npos)
      << text;
  EXPECT_TRUE(text.ends_with(" End_MF\n ;\n"));
}

TEST(Metafile, PatternsStandInATable) {
  std::ostringstream file;
  const std::unique_ptr<Driver> driver = openClearTextMetafile({.file = &file});
  const std::vector<PagePoint> corners{{0, 0}, {0.5, 0}, {0.5, 0.5}};
  for (int i = 0; i < 2; ++i) driver->pave(corners, {5, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10}});
  EXPECT_TRUE(driver->flush());
  const std::string text = file.str(),
                    table =
                        " PatTable\n         1\n         5\n         2\n         0\n"
                        "         1       2       3       4       5       6       7       8\n"
                        "       9      10\n ;\n PatSize\n";
  const std::size_t at = text.find(table);
  ASSERT_NE(at, text.npos) << text;
  EXPECT_EQ(text.find("PatTable", at + table.size()), text.npos);
  EXPECT_NE(text.find("PAT\n", at), text.npos);
}

}  // namespace
}  // namespace korvelt
