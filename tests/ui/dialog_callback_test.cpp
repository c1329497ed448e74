#include "ui/dialogs/dialog_callback.h"

#include <gtest/gtest.h>

#include "base/messages.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

TEST(DialogCallback, UnknownActionsAndMissingValues) {
  ShownMessages shown;
  const auto callback = [](std::string_view action) {
    return dialogCallback("CMNDFX", action, [](DialogCall& call) {
      float start = 0;
      if (!call.has("+Acc")) return call.unknownAction();
      return call.get("StrT", "Start of service life", start) ? Status::Ok : Status::Failed;
    });
  };
  EXPECT_EQ(callback("Def+Upd"), Answer::Refused);
  EXPECT_EQ(callback("Def+Acc"), Answer::Refused);
  XSPREA("StrT", 5);
  EXPECT_EQ(callback("Def+Acc"), Answer::Done);
  ASSERT_EQ(shown.size(), 2u);
  EXPECT_EQ(shown.at(0).text, " **** CMNDFX cannot handle action text: Def+Upd\n");
  EXPECT_EQ(shown.at(1).text, " **** No Start of service life specified\n");
  EXPECT_FALSE(MSGERR());
}

}  // namespace
}  // namespace korvelt
