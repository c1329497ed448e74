// Messages in windows. All stand in the main window. What goes wrong in a dialog is also shown in a
// box, once the action is over; a message that nobody must overlook is shown at once, below those
// that wait.
// Code: message_boxes.cpp
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/hooks.h"

namespace korvelt {

// From now on `show` gets all messages.
void takeOverMessages(std::function<void(std::string_view)> show);

// Shows the messages of its lifetime in a box when it ends: warnings and errors, with the notes
// right before them, which often say why; or all of them. What was refused without either is
// explained by all that was said.
class MessageBox {
 public:
  enum class Content { Problems, Everything };
  explicit MessageBox(Content content);
  ~MessageBox();
  MessageBox(const MessageBox&) = delete;

  void add(MessageKind kind, bool atOnce, std::string_view text);
  void setRefused() { isRefused_ = true; }

 private:
  void show();

  const Content content_;
  MessageBox* const outer_;
  MessageKind worst_ = MessageKind::Information;
  std::string text_, further_;
  std::string reasons_;  // the last notes, unless something else was said since
  bool isRefused_ = false, wasShown_ = false;
};

}  // namespace korvelt
