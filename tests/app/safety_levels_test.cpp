// Safety levels of uncertain numbers. The menus don't offer their dialogs; here they do.
#include <gtest/gtest.h>

#include <regex>

#include "app/menu_text.h"
#include "support/shell.h"
#include "support/temporary_folder.h"

namespace korvelt {
namespace {

TEST(SafetyLevels, AreAssignedAndPrinted) {
  const TemporaryFolder folder;
  writeFile("menus.txt",
            std::regex_replace(std::string(menuText), std::regex(R"(SDVSaf(.*) IfState "NotUsed")"),
                               "SDVSaf$1"));
  writeFile("typed.cmd", R"(
CREATE FATIGUE-POINT W1 '' PLATE 400 25
ASSIGN UNCERTAINTY VALUE W1-Thick STDV 2
ASSIGN UNCERTAINTY SAFETY-LEVEL ( ONLY W1-Thick W1-Width ) FACTOR 0.9
ASSIGN UNCERTAINTY SAFETY-LEVEL W1-MinerSum MARGIN -0.2
ASSIGN UNCERTAINTY SAFETY-LEVEL W1-Thick FRACTILE 0.05
PRINT UNCERTAINTY SAFETY-LEVEL ( ONLY W1-Thick W1-Width W1-MinerSum )
EXIT
)");
  const auto [output, status] =
      runInShell("korvelt /NAME=safe /STATUS=NEW /MENUFILE=menus.txt <typed.cmd 2>&1");
  EXPECT_EQ(status, 0) << output;
  for (const std::string row :
       {"W1-Thick +2.50000E\\+01 +2.17103E\\+01 Fractile at probability: 5.0E-02",
        "W1-Width +4.00000E\\+02 +3.60000E\\+02 Factor: 0.9",
        "W1-MinerSum +1.00000E\\+00 +8.00000E-01 Margin: -0.2"})
    EXPECT_TRUE(std::regex_search(output, std::regex(row))) << row << output;
}

}  // namespace
}  // namespace korvelt
