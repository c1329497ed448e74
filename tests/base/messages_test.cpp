#include "base/messages.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "support/shown_messages.h"

using namespace korvelt;

namespace {

std::string show(Level level) {
  ShownMessages shown;
  MSGUSE(level);
  return shown.empty() ? "nothing" : shown[0].text;
}

std::vector<std::string> takeLines() {
  std::vector<std::string> lines;
  while (const auto line = MSGGET()) lines.push_back(*line);
  return lines;
}

}  // namespace

TEST(Messages, ContinuesLongTexts) {
  const std::string text = std::string(100, 'a') + std::string(100, 'b');
  MSGPUT(text);
  const auto lines = takeLines();
  ASSERT_EQ(lines.size(), 3u);
  EXPECT_EQ(lines[0], text.substr(0, 78) + " &");
  EXPECT_EQ(lines[1], "& " + text.substr(78, 76) + " &");
  EXPECT_EQ(lines[2], "& " + text.substr(154));

  MSGPUT(std::string(80, 'x'));
  EXPECT_EQ(takeLines().size(), 1u);
  MSGPUT(std::string(81, 'x'));
  EXPECT_EQ(takeLines().size(), 2u);
  MSGPUT(std::string(77, 'x') + "\xC3\xB8yen/hull");  // a letter of two bytes stays whole
  EXPECT_EQ(takeLines(),
            (std::vector<std::string>{std::string(77, 'x') + " &", "& \xC3\xB8yen/hull"}));

  // Between words, where there are any.
  const std::string path(90, 'p');
  MSGPUT("The file " + path +
         " does not hold the result of an analysis that could go on from there");
  EXPECT_EQ(takeLines(), (std::vector<std::string>{
                             "The file", path.substr(0, 78) + " &",
                             "& " + path.substr(78) +
                                 " does not hold the result of an analysis that could go on",
                             "from there"}));
}

TEST(Messages, AppendsAndBreaksAtBlanks) {
  MSGTXT(3, "");  // starts the message, but adds no blanks
  MSGTXT(0, "Name");
  MSGTXT(1, "is");
  MSGINT(2, -7);
  MSGDBL(1, 1.0 / 3, 4);
  MSGREA(1, 2.5f);
  EXPECT_EQ(takeLines(), std::vector<std::string>{"Name is  -7 0.3333 2.5"});

  MSGPUT(std::string(60, 'x'));
  MSGTXT(1, "twelve char and more");  // column 73 is the last: 12 fit
  MSGTXT(1, std::string(70, 'y'));    // one word moves whole
  EXPECT_EQ(takeLines(), (std::vector<std::string>{std::string(60, 'x') + " twelve char",
                                                   "and more", std::string(70, 'y')}));
}

TEST(Messages, AFullBufferStartsAgain) {
  testing::internal::CaptureStdout();
  for (int i = 1; i <= 10001; ++i) MSGPUT("line " + std::to_string(i));
  EXPECT_NE(testing::internal::GetCapturedStdout().find("TOO MANY LINES IN BUFFER:    10000"),
            std::string::npos);
  EXPECT_EQ(takeLines(), std::vector<std::string>{"line 10001"});
}

TEST(Messages, ControlNoTerminal) {
  testing::internal::CaptureStdout();
  MSGPUT("Point \x1B[2J");
  MSGUSE(Level::Information);
  hooks().showPrintLine("\x1B[2J");
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "      Point  [2J\n [2J\n");
}

TEST(Messages, TheLevelDecidesStarsKindAndBox) {
  MSGDSU(Level::Warning);
  const struct {
    Level level;
    MessageKind kind;
    bool box;
    std::string front;
  } cases[] = {
      {Level::Information, MessageKind::Information, false, "      "},
      {Level::Note, MessageKind::Information, false, "    * "},
      {Level::Warning, MessageKind::Warning, false, "   ** "},
      {Level::SevereError, MessageKind::Error, false, "***** "},
      {Level::Usual, MessageKind::Warning, false, "   ** "},
      {Level::WarningInBox, MessageKind::Warning, true, "   ** "},
      {Level::SevereErrorInBox, MessageKind::Error, true, "***** "},
      {Level::Question, MessageKind::Question, true, "      "},
  };
  for (const auto& expected : cases) {
    SCOPED_TRACE(static_cast<int>(expected.level));
    ShownMessages shown;
    MSGPUT("First");
    MSGPUT("");
    MSGPUT("third");
    MSGUSE(expected.level);
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_EQ(shown[0].text, expected.front + "First\n\n      third\n");
    EXPECT_EQ(shown[0].kind, expected.kind);
    EXPECT_EQ(shown[0].box, expected.box);
  }
}

TEST(Messages, HiddenLevelsNest) {
  const auto shows = [](Level level) { return MSGPUT("x"), show(level) != "nothing"; };
  {
    HiddenMessages outer(Hidden::StrongWarnings);
    {
      HiddenMessages inner(Hidden::Errors);
      EXPECT_FALSE(shows(Level::Error));
    }
    EXPECT_FALSE(shows(Level::StrongWarning));
    EXPECT_TRUE(shows(Level::Error));
  }
  EXPECT_TRUE(shows(Level::StrongWarning));

  testing::internal::CaptureStdout();
  MSGLVL(MessageLevels::On, Hidden::StrongWarnings);
  EXPECT_NE(testing::internal::GetCapturedStdout().find("ILLEGAL \"ON: CALL. LEVEL="),
            std::string::npos);
}

TEST(Messages, AppearOnceOnTheRightStream) {
  testing::internal::CaptureStdout();
  testing::internal::CaptureStderr();
  MESSAG(6, 5, 5);
  MSGPUT("A warning");
  MSGUSE(Level::Warning);
  MSGPUT("An error");
  MSGUSE(Level::Error);
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "   ** A warning\n");
  EXPECT_EQ(testing::internal::GetCapturedStderr(), " **** An error\n");
}

TEST(Messages, AreCopiedToTheLogUnit) {
  ASSERT_EQ(UTOPEN(14, "", "", "", FileMode::Scratch, FileForm::Formatted), 0);
  MESSAG(14, 5, 5);
  testing::internal::CaptureStdout();
  MSGPUT("First");
  MSGPUT("");
  MSGPUT("third");
  MSGUSE(Level::Information);
  testing::internal::GetCapturedStdout();
  ASSERT_EQ(rewindUnit(14), 0);
  std::vector<std::string> records(3);
  for (std::string& record : records) EXPECT_EQ(readRecord(14, record), 0);
  EXPECT_EQ(records, (std::vector<std::string>{"       First", " ", "       third"}));
  std::string more;
  EXPECT_NE(readRecord(14, more), 0);
}

TEST(Messages, HaveLinesOfTextsAndNumbers) {
  const std::string none, name = "LnC";
  line("Start time:", 1995.125, "must be smaller than end time:", 20.5f);
  line(name, none, "has", std::size_t{3}, "values, not", -1);
  line(7);
  EXPECT_EQ(takeLines(),
            (std::vector<std::string>{"Start time: 1995.125 must be smaller than end time: 20.5",
                                      "LnC has 3 values, not -1", "7"}));
}

TEST(Messages, FillTemplates) {
  const std::string name = "LnC";
  line("Costs $$$");  // is no field of the next line
  fill("Beta = $$.$$ and $$$ for $$$$ in $$$$", 2.5, 7L, name, "FORM");
  EXPECT_EQ(takeLines(),
            (std::vector<std::string>{"Costs $$$", "Beta =  2.50 and   7 for LnC  in FORM"}));

  const auto filled = [](std::string_view text, auto... fill) {
    MSGPUT(text);
    (fill(), ...);
    return *MSGGET();
  };
  EXPECT_EQ(filled(
                "Beta = $$$.$$$ at $$$$.$$", [] { MSGFDB(3.5); }, [] { MSGFRE(20); }),
            "Beta =   3.500 at   20.00");
  EXPECT_EQ(filled("Created Variable : $$$$$$ !", [] { MSGFTX("LnC"); }),
            "Created Variable : LnC    !");
  EXPECT_EQ(filled(
                "$$$$ $$$$", [] { MSGFTX("too long"); }, [] { MSGFIN(123456); }),
            "**** ****");
  EXPECT_EQ(filled("$$$$$$$$$$E$$$|", [] { MSGFDB(12345.6); }), "     1.235E+04|");
  EXPECT_EQ(filled(
                "$$$$F$$|FIT $$$$|", [] { MSGFDB(1.25); }, [] { MSGFDB(2.5); }),
            "   1.25|FIT ****|");

  // Fields are filled over several lines, and only in lines that belong to the message.
  MSGPUT("old $$$");
  MSGPUT("old $$$");
  MSGCLR();
  MSGPUT("$$");
  testing::internal::CaptureStdout();
  MSGFIN(1);
  MSGFIN(2);
  testing::internal::GetCapturedStdout();
  EXPECT_EQ(takeLines(), std::vector<std::string>{" 1 2"});
}

TEST(Messages, AFieldBeforeAFullStopIsFatal) {
  ShownMessages shown;
  MSGPUT("Beta = $$.$$.");
  testing::internal::CaptureStdout();
  EXPECT_THROW(MSGFDB(1), ProcessEnded);
  testing::internal::GetCapturedStdout();
}

TEST(Messages, TheStatusDecidesHowLoud) {
  const struct {
    StatusWord status;
    BoxFor boxFor;
    MessageKind kind;
    bool box;
  } cases[] = {
      {StatusWord::Error, BoxFor::Errors, MessageKind::Error, true},
      {StatusWord::Error, BoxFor::Nothing, MessageKind::Error, false},
      {StatusWord::Warning, BoxFor::Warnings, MessageKind::Warning, true},
      {StatusWord::Warning, BoxFor::Errors, MessageKind::Warning, false},
      {StatusWord::Ok, BoxFor::All, MessageKind::Information, true},
      {StatusWord::Ok, BoxFor::Warnings, MessageKind::Information, false},
  };
  for (const auto& expected : cases) {
    ShownMessages shown;
    MSGSTS("MODULE", "ROUTINE", 1, expected.status);
    EXPECT_EQ(MSGERR(), expected.status == StatusWord::Error);
    EXPECT_TRUE(MSGCOD());
    MSGPUT("x");
    MSGUST(expected.boxFor);
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_EQ(shown[0].kind, expected.kind);
    EXPECT_EQ(shown[0].box, expected.box);
    EXPECT_EQ(MSGGST().status, StatusWord::Ok);
    EXPECT_FALSE(MSGCOD());
  }
  ShownMessages shown;
  MSGSTS("MODULE", "ROUTINE", 5, StatusWord::Error);
  MSGPUT("x");
  MSGUST(BoxFor::Dropped);
  EXPECT_TRUE(shown.empty());
  EXPECT_FALSE(MSGGET());

  MSGSOP(true);
  MSGSTS("DATABUF", "BfPutInt", 5, StatusWord::Error);
  EXPECT_EQ(MSGGET(), "ERROR (status 5) set by BfPutInt in DATABUF");
}

TEST(Messages, ASystemErrorClosesWhatIsOpenAndEndsTheProgram) {
  ShownMessages shown;
  bool closed = false;
  hooks().emergencyEnd = [&] { closed = true; };
  MSGLVL(MessageLevels::Off, Hidden::All);
  MSGPUT("Work area too small");
  testing::internal::CaptureStdout();
  try {
    MSGSYS("DMADDT");
    FAIL();
  } catch (const ProcessEnded& end) {
    EXPECT_EQ(end.code, 1);
  }
  testing::internal::GetCapturedStdout();
  EXPECT_TRUE(closed);
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_EQ(shown[0].text,
            "***** SYSTEM ERROR IN ROUTINE: DMADDT *****\n      Work area too small\n\n");
}
