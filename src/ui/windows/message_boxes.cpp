#include "ui/windows/message_boxes.h"

#include <algorithm>
#include <utility>

#include "base/held_messages.h"
#include "base/messages.h"
#include "base/text.h"
#include "ui/windows/main_window.h"
#include "ui/windows/windows.h"

namespace korvelt {
namespace {

struct {
  std::function<void(std::string_view)> show;
  MessageBox* open = nullptr;
} output;

void showBox(MessageKind kind, std::string_view text) {
  if (mainWindow().isClosed()) return;  // the person wants to leave, not to read
  struct Look {
    BoxIcon icon;
    std::string_view title;
  };
  constexpr Look looks[] = {{BoxIcon::Information, "Information"},
                            {BoxIcon::Warning, "Warning"},
                            {BoxIcon::Error, "Error"},
                            {BoxIcon::Question, "Help"}};
  const Look& look = looks[static_cast<int>(kind)];
  while (text.starts_with('\n')) text.remove_prefix(1);
  desktop().messageBox(look.icon, look.title, trimEnd(text));
}

void showMessage(MessageKind kind, bool box, std::string_view text) {
  output.show(text);
  MSGLOG(text);
  if (output.open)
    output.open->add(kind, box, text);
  else if (box)
    showBox(kind, text);
}

// As many as a box can hold.
std::string_view lastLines(std::string_view text) {
  constexpr int most = 24;
  std::size_t begin = trimEnd(text).size();
  for (int lines = 0; lines < most && begin != text.npos && begin > 0; ++lines)
    begin = text.rfind('\n', begin - 1);
  return begin == text.npos ? text : text.substr(begin);
}

}  // namespace

void takeOverMessages(std::function<void(std::string_view)> show) {
  output.show = std::move(show);
  hooks().showMessage = showMessage;
}

MessageBox::MessageBox(Content content)
    : content_(content), outer_(std::exchange(output.open, this)) {}

MessageBox::~MessageBox() {
  output.open = outer_;
  if (isRefused_ && !wasShown_ && CsIsBlank(text_)) {
    worst_ = MessageKind::Error;
    text_ = lastLines(further_);
  }
  show();
}

void MessageBox::add(MessageKind kind, bool atOnce, std::string_view text) {
  const bool isProblem = kind == MessageKind::Warning || kind == MessageKind::Error;
  if (content_ == Content::Problems && !isProblem && !atOnce) {
    further_ += text;
    tellsOfProblem(kind, text) ? reasons_.append(text) : reasons_.erase();
    return;
  }
  worst_ = std::max(worst_, kind);
  if (text_.find(reasons_) == text_.npos) text_ += reasons_;
  reasons_.clear();
  text_ += text;
  if (atOnce) show();
}

void MessageBox::show() {
  if (CsIsBlank(text_)) return;
  wasShown_ = true;
  showBox(content_ == Content::Everything ? MessageKind::Question
                                          : std::exchange(worst_, MessageKind::Information),
          std::exchange(text_, {}));
}

}  // namespace korvelt
