#include "base/listing/page_writer.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "base/files.h"
#include "base/listing/print_devices.h"
#include "base/listing/tables.h"
#include "base/listing/title_page.h"
#include "base/options.h"
#include "support/shown_messages.h"
#include "support/temporary_folder.h"

using namespace korvelt;

namespace {

constexpr int unit = 20;

void openUnit() { ASSERT_EQ(UTOPEN(unit, "", "", "", FileMode::Scratch, FileForm::Formatted), 0); }

std::vector<std::string> written() {
  EXPECT_EQ(rewindUnit(unit), 0);
  std::vector<std::string> records;
  for (std::string record; readRecord(unit, record) == 0;) records.push_back(record);
  return records;
}

}  // namespace

TEST(PageWriter, FillsPages) {
  openUnit();
  ASSERT_EQ(UtCmdLine("KORVELT", "/PRINT-PAGESIZE=10 /PRINT-FORMFEED=FORTRAN"), 0);
  PTPDEF();
  INIUNI(unit);
  for (int i = 1; i <= 11; ++i) WRLINE(std::to_string(i));
  const auto records = written();
  ASSERT_EQ(records.size(), 13u);
  EXPECT_EQ(records[0], "1");
  EXPECT_EQ(records[10], " 10");
  EXPECT_EQ(records[11], "1");
}

TEST(PageWriter, CutsLongLinesAfterAWarning) {
  openUnit();
  PTPDEF();
  INIUNI(unit);
  TABHDG({"Heading"});
  WRLINE(std::string(200, 'x'));
  EXPECT_EQ(written(),
            (std::vector<std::string>{
                "\f", " Heading", "", "", "", "  ***WARNING*** FROM PRINT MODULE. ",
                " NEXT LINE HAS  200 CHARACTERS - TRUNCATED TO 132", ' ' + std::string(131, 'x')}));
}

TEST(PageWriter, WrongUseEndsTheProgram) {
  ShownMessages shown;
  PTPDEF();
  INIPAG(60, 131);
  MAIHDG({std::string(81, 'x')});
  testing::internal::CaptureStdout();
  EXPECT_THROW(MAIHDG({std::string(82, 'x')}), ProcessEnded);
  EXPECT_TRUE(testing::internal::GetCapturedStdout().starts_with(
      " ***** ILLEGAL USE OF \"TUVESK\" MODULE *****\n"
      "       SUBROUTINE: MAIHDG\n"
      "      MAIN HEADING LINE TOO LONG 82\n"));
}

TEST(PageWriter, ABrokenTableLeavesADump) {
  ShownMessages shown;
  const TemporaryFolder folder;
  PTINIT(unit);
  ASSERT_TRUE(PTDEFT("POINTS", Placement::Packed));
  PTDFLD({"Name", ""});
  ASSERT_EQ(PTTEND(), PrintStatus::Ok);
  EXPECT_THROW(PTGFPR(*printTable("POINTS"), 0, 1), ProcessEnded);
  ASSERT_EQ(UTOPEN(unit, "", "PTDUMP", ".DMP", FileMode::Read, FileForm::Formatted), 0);
  const auto lines = written();
  EXPECT_NE(std::ranges::find(lines, " Table POINTS, placement    1"), lines.end());
}

TEST(TitlePage, FramesTheProgramsName) {
  openUnit();
  ASSERT_EQ(
      UTTITL(unit, {"KORVELT", "Fatigue", "3.1-04", "A", "Notes", " 6-OCT-2010"}, TitlePage::Wide),
      0);
  const auto lines = written();
  ASSERT_GT(lines.size(), 50u);
  EXPECT_EQ(lines[0], "1");
  EXPECT_EQ(lines[19], std::string(26, ' ') + std::string(77, '*'));
  EXPECT_EQ(lines[23],
            "                          **       "
            "*    *   *****   ******   *     *  *******  *        *******      **");
  EXPECT_EQ(lines[32],
            "                          **"
            "                                 Fatigue                                 **");
  EXPECT_EQ(lines[43].substr(0, 36), "               Program id   : 3.1-04");
  EXPECT_EQ(lines[51], "                  Notes");
}

TEST(TitlePage, IsOneMessageOnTheStandardOutput) {
  ShownMessages shown;
  ASSERT_EQ(UTTITL(UTUNIT().output, {"KORVELT", "", "", "", "", ""}, TitlePage::ShortSmall), 0);
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_NE(shown[0].text.find("*    K O R V E L T     *\n"), std::string::npos);
}
