#include "base/call_registry.h"

#include <gtest/gtest.h>

#include <string>

#include "base/banners.h"

namespace korvelt {
namespace {

std::string lastAction;

int accept(std::string_view action) {
  lastAction = action;
  return 1;
}
int refuse(std::string_view) { return -1; }

TEST(CallRegistry, CallsByNameInAnyCase) {
  int status = 7;
  EXPECT_EQ(CbCallByName("FileMenuCbk", "Accept", status), 1);
  EXPECT_EQ(status, 7);
  EXPECT_EQ(CbRegister("FileMenuCbk", accept), 0);
  EXPECT_EQ(CbRegister("", accept), 1);
  EXPECT_EQ(CbCallByName("FILEMENUCBK", "Accept", status), 0);
  EXPECT_EQ(status, 1);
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
