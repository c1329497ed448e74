#include "base/call_registry.h"

#include <gtest/gtest.h>

#include <string>

#include "base/banners.h"

namespace korvelt {
namespace {

std::string lastAction;

Answer accept(std::string_view action) {
  lastAction = action;
  return Answer::Refused;
}
Answer refuse(std::string_view) { return Answer::EndProgram; }

TEST(CallRegistry, CallsByNameInAnyCase) {
  EXPECT_EQ(CbCallByName("FileMenuCbk", "Accept"), std::nullopt);
  EXPECT_TRUE(CbRegister("FileMenuCbk", accept));
  EXPECT_FALSE(CbRegister("", accept));
  EXPECT_EQ(CbCallByName("FILEMENUCBK", "Accept"), Answer::Refused);
  EXPECT_EQ(lastAction, "Accept");
  CbRegister("filemenucbk", refuse);
  EXPECT_EQ(CbAddress("FileMenuCbk"), refuse);
}

TEST(Banners, AreNumberedAsFiled) {
  REGVRS(callBanner);
  REGVRS(textBanner);
  EXPECT_EQ(GETBAN(1).program, "TXTLIB");
  EXPECT_EQ(GETBAN(2).program, "");
  EXPECT_EQ(GETBAN(-1).version, "");
}

}  // namespace
}  // namespace korvelt
