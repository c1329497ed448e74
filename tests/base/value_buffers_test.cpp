#include "base/value_buffers.h"

#include <gtest/gtest.h>

#include "base/messages.h"

using namespace korvelt;

namespace {

// The message and the recorded code that the last call left.
std::string failure() {
  const std::string text = MSGGET().value_or("none") + " " + std::to_string(MSGGST().code);
  MSGCLR();
  MSGRST();
  return text;
}

}  // namespace

TEST(ValueBuffers, KeepValuesByTypeAndKey) {
  EXPECT_TRUE(BfPutInt("Count", 3));
  EXPECT_TRUE(BfPutTxt("Name", "Joint 7"));
  EXPECT_TRUE(BfPutDvc("Depth", std::vector{1.5, 2.5, 3.5}));
  EXPECT_EQ(BfGetType("count"), "INT");

  int count = 0;
  EXPECT_TRUE(BfGetInt("COUNT", count));
  EXPECT_EQ(count, 3);
  EXPECT_TRUE(BfPutInt("count", 4));
  EXPECT_EQ(BfEntries().size(), 3u);

  EXPECT_FALSE(BfPutDbl("Count", 1));
  EXPECT_EQ(failure(), "Key: Count contains INT data, not DBL data -2");
  double depth = 7;
  EXPECT_FALSE(BfGetDbl("Depth", depth));
  EXPECT_EQ(failure(), "Key: Depth contains DVC data, not DBL data -2");
  EXPECT_FALSE(BfGetDbl("Width", depth));
  EXPECT_EQ(failure(), "Cannot find any data with key: Width -1");
  EXPECT_EQ(depth, 7);

  BfDelVal("NAME");
  BfDelVal("NAME");
  EXPECT_EQ(BfFindKey("Name"), nullptr);
  EXPECT_EQ(failure(), "none 0");
}

TEST(ValueBuffers, GiveRangesOfVectors) {
  ASSERT_TRUE(BfPutIvc("I", std::vector{1, 2, 3, 4, 5}));
  ASSERT_TRUE(BfPutInt("Single", 9));
  std::vector<int> values;
  const auto get = [&](const char* key, int first, int most) {
    EXPECT_TRUE(BfGetIvc(key, values, first, most));
    return values;
  };
  EXPECT_EQ(get("I", 0, 0), (std::vector{1, 2, 3, 4, 5}));
  EXPECT_EQ(get("I", 3, 0), (std::vector{4, 5}));
  EXPECT_EQ(get("I", 1, 2), (std::vector{2, 3}));
  EXPECT_EQ(get("I", 9, 2), std::vector<int>{});
  EXPECT_EQ(get("Single", 0, 0), std::vector{9});
  EXPECT_EQ(get("Single", 1, 0), std::vector<int>{});

  int value = 0;
  EXPECT_TRUE(BfGetIv1("I", 4, value));
  EXPECT_EQ(value, 5);
  EXPECT_FALSE(BfGetIv1("I", 5, value));
  EXPECT_EQ(failure(), "Illegal index: 5 for IVC Key: I -3");
  std::vector<std::string> texts;
  EXPECT_FALSE(BfGetTvc("I", texts));
  EXPECT_EQ(failure(), "Key: I contains IVC data, not TVC or TXT data -2");
}

TEST(ValueBuffers, EmptyAndGrowVectors) {
  EXPECT_TRUE(BfPutIvc("I", {}));
  EXPECT_EQ(BfFindKey("I"), nullptr);
  EXPECT_TRUE(BfAppIvc("I", std::vector{1}));
  const auto& held = std::get<std::vector<int>>(BfFindKey("I")->value);
  EXPECT_TRUE(BfAppIvc("I", held));  // its own values
  EXPECT_EQ(BfGetNvl("I"), 2);
  EXPECT_TRUE(BfPutIvc("I", {}));
  EXPECT_EQ(BfGetType("I"), "IVC");
  EXPECT_EQ(BfGetNvl("I"), 0);

  EXPECT_TRUE(BfPutTvc("T", std::vector<std::string>{"ab", "", "abcd"}));
  EXPECT_EQ(BfGetTln("T"), 4);
}

TEST(ValueBuffers, AreSelectedByName) {
  ASSERT_TRUE(BfPutInt("A", 1));
  BfSelBuf("Quoran");
  BfSetCase(true);
  ASSERT_TRUE(BfPutInt("A", 2));
  ASSERT_TRUE(BfPutInt("a", 3));
  EXPECT_EQ(BfEntries().size(), 2u);
  // Keys that have become equal: the first holds, the second comes back after it.
  BfSetCase(false);
  EXPECT_EQ(std::get<int>(BfFindKey("a")->value), 2);
  BfDelVal("a");
  EXPECT_EQ(std::get<int>(BfFindKey("a")->value), 3);
  BfClrBuf();
  EXPECT_TRUE(BfEntries().empty());

  BfSelBuf("default");
  EXPECT_EQ(std::get<int>(BfFindKey("a")->value), 1);
}

TEST(ValueBuffers, AreWrittenAsDataAndAsListing) {
  ASSERT_TRUE(BfPutInt("I", 3));
  ASSERT_TRUE(BfPutRea("Real key", 0.1f));
  ASSERT_TRUE(BfPutDvc("D", std::vector{1.0, 0.1}));
  ASSERT_TRUE(BfPutTxt("T", "say \"no\""));
  ASSERT_TRUE(BfPutTvc("V", std::vector<std::string>{"a b"}));

  testing::internal::CaptureStdout();
  EXPECT_TRUE(BfBufWrite());
  const std::string data = testing::internal::GetCapturedStdout();
  EXPECT_EQ(data.substr(data.find("%\n", data.find("Written")) + 2),
            " INT I 3\n"
            " REA \"Real key\" 0.1000000015\n"
            " DVC D     2\n     1\n     0.1\n"
            " TXT T \"say \"\"no\"\"\"\n"
            " TVC V     1\n     \"a b\"\n"
            "% End of data\n");

  testing::internal::CaptureStdout();
  EXPECT_TRUE(BfBufDump());
  EXPECT_EQ(testing::internal::GetCapturedStdout(),
            "  I :\n      3\n  Real key :\n      0.1000000015\n  D :\n      1\n      0.1\n"
            "  T :\n      say \"no\"\n  V :\n      a b\n");

  EXPECT_FALSE(BfBufWrite("/no/such/folder/file"));
  EXPECT_EQ(failure(), "Cannot open /no/such/folder/file for write access. -11");
  EXPECT_FALSE(BfBufDump("/no/such/folder/file"));
  EXPECT_EQ(failure(), "Cannot dump buffer contents. -11");
}
