#include "ui/dialogs/message_output.h"
#include "ui/help/help.h"

namespace korvelt {
namespace {

constexpr std::string_view margin = "     ";
constexpr std::size_t ruleWidth = 70;

}  // namespace

void QuHelpLine(std::string_view text) {
  if (!text.empty()) QuMsgAppend(margin);
  QuMsgAppend(text);
  QuMsgAppend("\n");
}

void QuHelpHeader(std::string_view title) {
  if (title.empty()) {
    QuMsgAppend("\n");
    QuHelpLine(std::string(ruleWidth, '-'));
    return;
  }
  title = title.substr(0, ruleWidth - 2);
  std::string line((ruleWidth - 2 - title.size()) / 2, '-');
  line.append(" ").append(title).append(" ");
  line.resize(ruleWidth, '-');
  QuHelpLine(line);
  QuMsgAppend("\n");
}

void QuHelpSubheader(std::string_view title) {
  QuMsgAppend("\n");
  QuHelpLine("----  " + std::string(title));
  QuMsgAppend("\n");
}

}  // namespace korvelt
