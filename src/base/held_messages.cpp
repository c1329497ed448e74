#include "base/held_messages.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace korvelt {
namespace {

struct Message {
  MessageKind kind;
  bool box;
  std::string text;
  bool isProblem() const { return tellsOfProblem(kind, text); }
};

struct {
  bool isHolding = false;
  std::vector<Message> messages;
  decltype(Hooks::showMessage) showMessage;
  decltype(Hooks::showPrintLine) showPrintLine;
} held;

void hold(MessageKind kind, bool box, std::string_view text) {
  held.messages.push_back({kind, box, std::string(text)});
  if (kind == MessageKind::Question) showHeldMessages();
}

void print(std::string_view line) {
  showHeldMessages();
  hooks().showPrintLine(line);
}

}  // namespace

HeldMessages::HeldMessages() : isOuter_(!held.isHolding) {
  if (!isOuter_) return;
  held.isHolding = true;
  held.showMessage = std::exchange(hooks().showMessage, hold);
  held.showPrintLine = std::exchange(hooks().showPrintLine, print);
}

HeldMessages::~HeldMessages() {
  if (isOuter_) showHeldMessages();
}

void HeldMessages::keepProblems() {
  if (!isOuter_ || std::ranges::none_of(held.messages, &Message::isProblem)) return;
  std::erase_if(held.messages, [](const Message& each) { return !each.isProblem(); });
}

void showHeldMessages() {
  if (!std::exchange(held.isHolding, false)) return;
  hooks().showMessage = std::move(held.showMessage);
  hooks().showPrintLine = std::move(held.showPrintLine);
  for (const Message& each : std::exchange(held.messages, {}))
    hooks().showMessage(each.kind, each.box, each.text);
}

bool tellsOfProblem(MessageKind kind, std::string_view text) {
  const std::size_t begin = text.find_first_not_of(' ');
  return kind != MessageKind::Information ||
         (begin != text.npos && (text[begin] == '*' || text[begin] == '%'));
}

}  // namespace korvelt
