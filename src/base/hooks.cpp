#include "base/hooks.h"

#include <algorithm>
#include <cstdio>

#include "base/keywords.h"
#include "base/messages.h"
#include "base/plain_text.h"
#include "platform/interrupt.h"

namespace korvelt {
namespace {

void writeTo(std::FILE* stream, std::string_view shown) {
  const std::string text = withoutControls(shown, "\t\n");
  std::fwrite(text.data(), 1, text.size(), stream);
  std::fflush(stream);
}

void writeMessage(MessageKind kind, bool, std::string_view text) {
  writeTo(kind == MessageKind::Error ? stderr : stdout, text);
  MSGLOG(text);
}

void writePrintLine(std::string_view line) { writeTo(stdout, std::string(line) + '\n'); }

}  // namespace

std::string GraphicsDevices::nameOf(int code) const {
  const auto device = std::ranges::find(list, code, &GraphicsDevice::code);
  return device == list.end() ? "UNKNOWN" : device->name;
}

const GraphicsDevice* GraphicsDevices::find(std::string_view name) const {
  std::vector<std::string_view> names;
  for (const GraphicsDevice& device : list) names.push_back(device.name);
  const int position = CSABBR(name, names);
  return position < 1 ? nullptr : &list[position - 1];
}

Hooks& hooks() {
  static Hooks all = {.showMessage = writeMessage,
                      .showPrintLine = writePrintLine,
                      .isPrintStopped = [] { return false; },
                      .emergencyEnd = [] {},
                      .canvas = []() -> Canvas* { return nullptr; },
                      .printPicture = nullptr,
                      .displays = {{{72, "X-WINDOW"}, {1, "DUMMY"}}, 72},
                      .hardcopies = {{}, 0}};
  return all;
}

}  // namespace korvelt
