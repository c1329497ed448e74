// What the program prints for an example, against the true values in its comments, and the files
// that it plots.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <regex>

#include "support/places.h"
#include "support/shell.h"
#include "support/temporary_folder.h"

namespace korvelt {
namespace {

std::string contentsOf(const std::string& example) {
  return readFile(projectFile("examples/" + example));
}

std::string outputOf(const std::string& example, const std::string& status = "NEW") {
  const std::string file = std::filesystem::canonical(projectFile("examples/" + example));
  const std::string command = "korvelt /NAME=example /STATUS=" + status +
                              " /FORCED-EXIT '/COMMAND-FILE=" + file + "' </dev/null 2>&1";
  const ShellResult result = runInShell(command);
  EXPECT_EQ(result.status, 0) << result.output;
  return result.output;
}

// Rows of numbers: a time, a probability, a reliability index, and perhaps an exact probability.
// With crack growth an L tells that the probability is that of a failure until then.
std::vector<std::vector<double>> rows(const std::string& text, const std::string& begin) {
  const std::regex row(
      begin + R"( *(\d{4}\.\d\d) +(?:L +)?(\d\.\d+E-\d+) +(\d\.\d+)(?: +(\d\.\d+E-\d+))?)");
  std::vector<std::vector<double>> found;
  for (std::sregex_iterator each(text.begin(), text.end(), row), end; each != end; ++each) {
    std::vector<double>& numbers = found.emplace_back();
    for (std::size_t i = 1; i < each->size(); ++i)
      if ((*each)[i].matched) numbers.push_back(std::stod((*each)[i]));
  }
  return found;
}

class Example : public testing::TestWithParam<std::string> {};

TEST_P(Example, PrintsTheFailureProbabilitiesOfItsComments) {
  const std::string example = contentsOf(GetParam());
  const auto expected = rows(example, "\n%");
  ASSERT_EQ(expected.size(), 5);
  std::smatch life;
  ASSERT_TRUE(std::regex_search(example, life, std::regex(R"((W1-..Life) is (\d+\.\d+) years)")));

  const TemporaryFolder folder;
  const std::string output = outputOf(GetParam());
  std::smatch value;
  ASSERT_TRUE(std::regex_search(output, value,
                                std::regex("Value of " + life[1].str() + R"(: (\d+\.\d+))")));
  EXPECT_NEAR(std::stod(value[1]) / std::stod(life[2]), 1, 1e-4);
  const auto printed = rows(output, "\n");
  ASSERT_EQ(printed.size(), expected.size()) << output;
  for (std::size_t i = 0; i < expected.size(); ++i) {
    EXPECT_EQ(printed[i][0], expected[i][0]);
    EXPECT_NEAR(printed[i][1] / expected[i][1], 1, 0.02);
    EXPECT_NEAR(printed[i][2], expected[i][2], 0.005);
  }
}

// ---- Plot files, which other programs open

bool succeeds(const std::string& command) { return std::system(command.c_str()) == 0; }

// How much of a picture in grey levels is not white.
std::ptrdiff_t inkOf(const std::string& file) {
  const std::string picture = readFile(file);
  return std::ranges::count_if(picture, [](char c) { return c != '\xFF'; });
}

TEST(PictureExample, IsPlottedInEveryFormat) {
  const TemporaryFolder folder;
  const std::string output = outputOf("pictures.cmd");
  for (const std::string file : {"sn.PS", "sn.HPG2", "sn.HP70", "sn.CGM"})
    EXPECT_NE(output.find(file), std::string::npos) << "no word of " << file;

  EXPECT_TRUE(succeeds("gs -q -dSAFER -dBATCH -dNOPAUSE -sDEVICE=pgm -r20 -o ps.pgm sn.PS"));
  EXPECT_GT(inkOf("ps.pgm"), 500);
  for (const std::string format : {"HPG2", "HP70"}) {
    EXPECT_TRUE(succeeds("hp2xx -m pcx -f " + format + ".pcx sn." + format + " 2> log"));
    EXPECT_NE(readFile("log").find("Unexpected event(s):  0"), std::string::npos);
    EXPECT_GT(readFile(format + ".pcx").size(), 2000U);
  }
  const std::string metafile = readFile("sn.CGM");
  EXPECT_GT(metafile.size(), 1000U);
  EXPECT_TRUE(metafile.ends_with(std::string_view("\0\x40", 2))) << "END METAFILE";
}

// What they show is tested in displays_test.cpp.
TEST(DisplaysExample, PlotsEveryDisplay) {
  const TemporaryFolder folder;
  ASSERT_TRUE(succeeds("makeframe '" + projectFile("examples/jacket.frame") + "' example"));
  const std::string output = outputOf("displays.cmd", "OLD"), example = contentsOf("displays.cmd");
  const std::regex plot("\nPLOT");
  const auto plots = std::distance(std::sregex_iterator(example.begin(), example.end(), plot), {});
  EXPECT_NE(readFile("displays.PS").find("%%Pages: " + std::to_string(plots)), std::string::npos)
      << output;
}

TEST(InspectionExample, PrintsTheReliabilitiesAndThePlanOfItsComments) {
  const std::string example = contentsOf("inspections.cmd");
  const TemporaryFolder folder;
  const std::string output = outputOf("inspections.cmd");
  const auto expected = rows(example, "\n%"), printed = rows(output, "\n");
  ASSERT_EQ(expected.size(), 6);
  ASSERT_EQ(printed.size(), expected.size()) << output;
  for (std::size_t i = 0; i < expected.size(); ++i) {
    EXPECT_EQ(printed[i][0], expected[i][0]);
    EXPECT_NEAR(printed[i][2], expected[i][2], 0.005);
  }
  EXPECT_NE(output.find("Inspection: I1 performed"), output.npos);

  const std::regex row(R"(\n(?:W1 +3\.000| {15}) +(\d\.\d{3}) (\d{4}\.\d\d) PODL-MPI-UW +Len)");
  const double times[] = {2038.37, 2048.35};
  std::sregex_iterator planned(output.begin(), output.end(), row);
  for (std::size_t i = 0; i < std::size(times); ++i, ++planned) {
    ASSERT_NE(planned, std::sregex_iterator()) << output;
    EXPECT_NEAR(std::stod((*planned)[1]), 3, 0.01);
    EXPECT_NEAR(std::stod((*planned)[2]), times[i], 0.1);
  }
  EXPECT_EQ(planned, std::sregex_iterator());
}

INSTANTIATE_TEST_SUITE_P(Fatigue, Example, testing::Values("sn-fatigue.cmd", "crack-growth.cmd"));

// All numbers that follow this text.
std::vector<double> numbersBehind(const std::string& text, const std::string& begin) {
  std::vector<double> found;
  const std::regex number(begin + R"((\d+\.\d+))");
  for (std::sregex_iterator each(text.begin(), text.end(), number), end; each != end; ++each)
    found.push_back(std::stod((*each)[1]));
  return found;
}

TEST(SeaExample, PrintsTheLivesOfItsComments) {
  const std::string example = contentsOf("sea-fatigue.cmd");
  const std::vector<double> lives = numbersBehind(example, "W1-SNLife is ");
  const std::vector<double> percent = numbersBehind(example, R"(years \(within )");
  ASSERT_EQ(lives.size(), 2);
  ASSERT_EQ(percent.size(), 2);
  const TemporaryFolder folder;
  const std::string output = outputOf("sea-fatigue.cmd");
  const std::vector<double> printed = numbersBehind(output, "Value of W1-SNLife: ");
  ASSERT_EQ(printed.size(), 2) << output;
  for (std::size_t i = 0; i < 2; ++i) EXPECT_NEAR(printed[i] / lives[i], 1, percent[i] / 100);
}

}  // namespace
}  // namespace korvelt
