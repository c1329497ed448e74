#include "base/process_link.h"

#include <iostream>

#include "base/value_buffers.h"

namespace korvelt {

void HlvSet(std::string_view name) { BfSelBuf(name); }
void HlvDelete(std::string_view) {}
void HlvOpen() {}
void HlvClose() {}
bool HlvIsOpen() { return false; }
bool HlvSendEvent(int, bool) { return false; }
int HlvReceiveEvent(int) { return 999; }
std::optional<std::string> HlvReceiveCommand(std::string_view prompt) {
  std::cout << prompt << std::flush;
  std::string line;
  return std::getline(std::cin, line) ? line + '\n' : "";
}
void HlvPoll() {}
void HlvSetText(std::string_view, std::string_view) {}
void HlvSetInt(std::string_view, int) {}
int HlvGetInt(std::string_view, int& value) { return value = 0, 0; }

}  // namespace korvelt
