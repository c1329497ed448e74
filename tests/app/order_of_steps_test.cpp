// A study has the same results in whatever order its steps are made.
#include <gtest/gtest.h>

#include <map>
#include <regex>
#include <sstream>
#include <string>

#include "support/shell.h"
#include "support/temporary_folder.h"

namespace korvelt {
namespace {

// @ is the name of the weld. It is repaired at @A and @B, and gets numbers of its own at @B.
const std::map<std::string, std::string> steps = {
    {"weld", R"(CREATE FATIGUE-POINT @ 'x' PLATE 900 25
ASSIGN STRESS-RANGE @ WEIBULL-AB 2 1 0.16
ASSIGN UNCERTAINTY VALUE @-lnA STDV 0.2
ASSIGN TARGET-RELIABILITY @ LIFETIME-RELIABILITY 3.7
)"},
    {"curve", "ASSIGN SN-CURVE @ OLD\n"},
    {"sum", R"(ASSIGN MINER-SUM-CRITICAL @ 0.9
ASSIGN UNCERTAINTY VALUE @-MinerSum COV 0.3
)"},
    {"growth", "ASSIGN CRACK-GROWTH-MODEL @ 0 PARIS-1DIM 3 -29 NO-THRESHOLD\n"},
    {"shape", R"(ASSIGN GEOMETRY-FUNCTION @ PLATE-SURFACE-1D DEPTH 0.15 20 0.2 0.6
ASSIGN MODEL-FACTOR GEOMETRY-FUNCTION @ 1.1
ASSIGN UNCERTAINTY VALUE @-a0 NONE
)"},
    {"toe", "ASSIGN WELD-EFFECT @ PD6493 30 0.5\n"},
    {"calibration", "RUN CALIBRATION-CRACK-GROWTH @ ( ONLY @-lnC-Mean )\n"},
    {"repairs", R"(CREATE INSPECTION @A 'x' @ 2026 NOT-OBSERVED NOT-OBSERVED
CREATE INSPECTION @B 'x' @ 2040 NOT-OBSERVED NOT-OBSERVED
ASSIGN REPAIR @A GRIND 3
ASSIGN REPAIR @B GRIND 3
)"},
    {"own", R"(ASSIGN SN-CURVE @B NEW
ASSIGN CRACK-GROWTH-MODEL @B 0 PARIS-1DIM 3 -30 NO-THRESHOLD
ASSIGN GEOMETRY-FUNCTION @B PLATE-SURFACE-1D DEPTH 0.2 15 0.2 0.7
ASSIGN UNCERTAINTY VALUE @B-a0 NONE
)"},
    {"other-values", R"(ASSIGN SN-CURVE @ NEW
ASSIGN CRACK-GROWTH-MODEL @ 0 PARIS-1DIM 3 -28 60
ASSIGN GEOMETRY-FUNCTION @ DATA-FIT DEPTH 0.3 10 1 ( ONLY 0.1 1 20 2 )
)"}};

constexpr const char* orders[] = {
    "weld curve sum growth shape toe calibration repairs own",  // as in the guide
    "weld repairs own curve sum growth shape toe calibration",
    "weld growth shape toe repairs curve sum own calibration",
    "weld other-values repairs curve sum growth shape toe calibration own",
    "weld curve growth shape calibration repairs sum toe calibration own",
};

constexpr const char* questions = R"(RUN SN-ANALYSIS FAILURE-PROBABILITY @A
RUN CRACK-GROWTH-ANALYSIS FAILURE-PROBABILITY @A
RUN PLAN-INSPECTION @ 2026 @P 'x'
% answers of @
PRINT SN-ANALYSIS FAILURE-PROBABILITY @A
PRINT CRACK-GROWTH-ANALYSIS FAILURE-PROBABILITY @A
PRINT PLAN-INSPECTION @P CHRONOLOGICAL
PRINT INSPECTION ( ONLY @A @B )
)";

std::string linesOnlyIn(const std::string& text, const std::string& other) {
  std::string found;
  std::istringstream lines(text);
  for (std::string line; std::getline(lines, line);)
    if (other.find(line) == other.npos) found += line + "\n";
  return found;
}

TEST(OrderOfSteps, ChangesNoResult) {
  const TemporaryFolder folder;
  std::string commands = R"(DEFINE SERVICE-LIFE 2020 2045
DEFINE CUTOFF-PD6493 0.15
DEFINE SN-ANALYSIS FAILURE-PROBABILITY NUMBER-OF-TIME-STEPS 1
DEFINE CRACK-GROWTH-ANALYSIS FAILURE-PROBABILITY NUMBER-OF-TIME-STEPS 1
CREATE SN-CURVE OLD STOCHASTIC 'x' 3 12.2 0.2 7 DEFAULT-TAIL
CREATE SN-CURVE NEW STOCHASTIC 'x' 3 12.5 0.2 7 DEFAULT-TAIL
)";
  // Each order has a weld and a command file of its own, which ends at a refused command.
  const auto weld = [](std::size_t order) { return "W" + std::to_string(order + 1); };
  for (std::size_t i = 0; i < std::size(orders); ++i) {
    std::string study;
    std::istringstream names(orders[i]);
    for (std::string name; names >> name;) study += steps.at(name);
    writeFile(weld(i) + ".cmd", std::regex_replace(study + questions, std::regex("@"), weld(i)));
    commands += "@" + weld(i) + ".cmd\n";
  }
  writeFile("all.cmd", commands + "EXIT\n");
  const std::string output =
      runInShell("korvelt /NAME=orders /STATUS=NEW /INTERFACE=LINE <all.cmd 2>&1").output;
  ASSERT_NE(output.find("% answers of " + weld(0)), output.npos) << output;

  const auto answers = [&](std::size_t order) {
    std::size_t begin = output.find("% answers of " + weld(order));
    if (begin == output.npos)  // then it is told why
      begin = output.rfind(" **** ", output.find(" of " + weld(order) + ".cmd"));
    if (begin == output.npos) return std::string();
    const std::string found = output.substr(begin, output.find(".cmd", begin) - begin);
    return std::regex_replace(found, std::regex(weld(order)), "@");
  };
  const std::string expected = answers(0);
  for (std::size_t i = 1; i < std::size(orders); ++i) {
    const std::string found = answers(i);
    EXPECT_TRUE(found == expected) << orders[i] << "\n"
                                   << linesOnlyIn(found, expected) << "instead of\n"
                                   << linesOnlyIn(expected, found);
  }
}

}  // namespace
}  // namespace korvelt
