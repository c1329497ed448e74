#include "ui/dialogs/dialog_values.h"

#include <gtest/gtest.h>

#include "base/value_buffers.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

TEST(DialogValues, KeepTheirType) {
  const ShownMessages shown;
  XSPTXT("Name", "P1  ");
  XSPINT("Count", 7);
  XSPLOG("On", true);
  XSPDVC("Years", std::vector<double>{5, 30});
  std::string text;
  int number = -5;
  bool on = false;
  std::vector<double> years;
  EXPECT_TRUE(XSGTXT("Name", text));
  EXPECT_EQ(text, "P1");
  EXPECT_TRUE(XSGLOG("On", on));
  EXPECT_TRUE(on);
  EXPECT_TRUE(XSGDVC("Years", years));
  EXPECT_EQ(years, (std::vector<double>{5, 30}));
  EXPECT_EQ(XSGNVL("Years"), 2);

  EXPECT_TRUE(XSGINT("count", number).isMissing());  // Idents are exact
  EXPECT_TRUE(shown.empty());
  EXPECT_EQ(XSGINT("Name", number).reason, ValueRead::Reason::OtherType);
  EXPECT_EQ(number, -5);
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_EQ(shown[0].kind, MessageKind::Error);
  EXPECT_FALSE(shown[0].box);
}

TEST(DialogValues, UndefinedIsSilentUnlessAskedFor) {
  const ShownMessages shown;
  int number;
  XSPINT("Life", 5);
  XSUNDF("Life");
  EXPECT_TRUE(XSGINT("Life", number).isMissing());
  EXPECT_TRUE(XSTEST(Inquiry::Ident, "Life"));
  EXPECT_EQ(XSGVAL("Life"), -1);
  EXPECT_EQ(XSGVAL("Other"), 0);
  XSPVAL("Life", 0);
  EXPECT_EQ(XSGVAL("Life"), 0);
  EXPECT_TRUE(shown.empty());
  XSSPSW(2);
  EXPECT_TRUE(XSGINT("Life", number).isMissing());
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_NE(shown[0].text.find("Cannot find any data with key: Life"), std::string::npos);
  XSCLRB();
  EXPECT_FALSE(XSTEST(Inquiry::Ident, "Life"));
}

TEST(DialogValues, LeaveTheSelectedBufferAlone) {
  BfSelBuf("SDPAR");
  XSPINT("Count", 1);
  EXPECT_EQ(BfFindKey("Count"), nullptr);
}

TEST(DialogValues, TheLastRequestForAFlagCounts) {
  std::vector<std::string> names;
  XSPTVC("SetAppFlag", std::vector<std::string>{"Open", "Ready"});
  XSSETF("open");
  EXPECT_EQ(XSGNVL("SetAppFlag"), 2);
  XSCLRF("OPEN");
  XSCLRF("Ready ");
  EXPECT_EQ(XSGNVL("SetAppFlag"), 0);
  EXPECT_TRUE(XSGTVC("ClrAppFlag", names));
  EXPECT_EQ(names, (std::vector<std::string>{"OPEN", "Ready"}));
  XSSETF("  ");
  EXPECT_EQ(XSGNVL("SetAppFlag"), 0);
}

TEST(DialogValues, ActionTextsTellTheirKind) {
  EXPECT_TRUE(XSTEST(Inquiry::Acc, "Run+SNM+Fai+Acc "));
  EXPECT_FALSE(XSTEST(Inquiry::Acc, "Run+SNM+Fai+Upd"));
  EXPECT_TRUE(XSTEST(Inquiry::Fil, "Points+Fil"));
  EXPECT_FALSE(XSTEST(Inquiry::Acc, "cc"));
}

TEST(DialogValues, AreTextsForItems) {
  struct Case {
    ValueType type;
    std::string given;
    bool isValid;
    std::string read;
  };
  using enum ValueType;
  for (const Case& each : {Case{Integer, "12", true, "12"},
                           {Integer, "2.5", false, ""},
                           {Real, "0.1", true, "0.1"},
                           {Double, "1234567.125", true, "1234567.125"},
                           {Double, "x", false, ""},
                           {Name, "P-1", true, "P-1"},
                           {Name, "a b", false, ""},
                           {Filename, "", true, " "},
                           {Text, "a  b", true, "a  b"}}) {
    XSCLRB();
    EXPECT_EQ(bool(QuAiPutValFromText("Value", each.type, each.given)), each.isValid) << each.given;
    std::string text;
    EXPECT_EQ(QuAiGetValAsText("Value", each.type, text).isMissing(), !each.isValid) << each.given;
    EXPECT_EQ(text, each.read);
  }
  XSPTXT("Name", " a b ");
  std::string text;
  EXPECT_EQ(QuAiGetValAsText("Name", Name, text).reason, ValueRead::Reason::NotValid);
  EXPECT_EQ(text, "a b");
}

TEST(DialogValues, VectorsAreTextsForItems) {
  Strings texts;
  EXPECT_EQ(QuAiPutVecFromText("Years", ValueType::Integer, {"1", "x"}).reason,
            ValueRead::Reason::NotValid);
  EXPECT_FALSE(XSTEST(Inquiry::Ident, "Years"));
  EXPECT_TRUE(QuAiPutVecFromText("Years", ValueType::Integer, {"1", "20"}));
  EXPECT_TRUE(QuAiGetVecAsText("Years", ValueType::Integer, texts));
  EXPECT_EQ(texts, (Strings{"1", "20"}));
  EXPECT_TRUE(QuAiPutVecFromText("Years", ValueType::Integer, {" "}));
  EXPECT_TRUE(QuAiGetVecAsText("Years", ValueType::Integer, texts).isMissing());
  EXPECT_TRUE(XSTEST(Inquiry::Ident, "Years"));
}

}  // namespace
}  // namespace korvelt
