#include <algorithm>
#include <fstream>
#include <optional>
#include <vector>

#include "base/paths.h"
#include "base/text.h"
#include "base/text_list.h"
#include "ui/dialogs/message_output.h"
#include "ui/help/help.h"

namespace korvelt {
namespace {

struct Section {
  std::string key;
  std::string text;
};

std::string helpFile;
std::optional<std::vector<Section>> sections;  // read when help is first asked for

// The rest of a line that begins with the directive.
std::optional<std::string_view> argumentOf(std::string_view line, std::string_view directive) {
  if (!line.starts_with(directive)) return std::nullopt;
  return CsTrim(line.substr(directive.size()));
}

std::vector<Section> readSections() {
  std::vector<Section> read;
  std::ifstream file(helpFile);
  for (std::string line; std::getline(file, line);) {
    if (line.ends_with('\r')) line.pop_back();
    if (const auto key = argumentOf(line, "..KEY.."))
      read.push_back({std::string(*key), {}});
    else if (!read.empty() && !line.starts_with('%'))
      read.back().text += line + "\n";
  }
  return read;
}

}  // namespace

void QuHelpLocate(const std::string& path) {
  if (!helpFile.empty()) return;
  for (const char* folder : {"", "/talvo/etc/", "/usr/users/talvo/etc/"})
    if (helpFile.empty() && UtAccess(folder + path, Access::Read)) helpFile = folder + path;
}

bool hasHelpFile() { return !helpFile.empty(); }

HelpFound QuHelpShow(const Strings& keys, HelpPlace place) {
  if (!sections) sections = readSections();
  // As one text: what a section says about line mode and windows holds in the next one too.
  std::string text;
  bool isFound = false;
  for (const Section& section : *sections) {
    if (CsArrFindNc(section.key, keys) < 0) continue;
    text += section.text;
    isFound = true;
  }
  if (!isFound) return HelpFound::No;
  const bool goesOn = addHelpText(text, place);
  QuMsgEmit(MessageKind::Information);
  return goesOn ? HelpFound::Yes : HelpFound::NothingMore;
}

bool addHelpText(std::string_view text, HelpPlace place) {
  bool goesOn = true;
  bool isShown = true;
  while (!text.empty()) {
    const std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    if (line.starts_with("..ONLYOFF.."))
      isShown = true;
    else if (line.starts_with("..ONLYLINE.."))
      isShown = place == HelpPlace::Prompt;
    else if (line.starts_with("..ONLYGRAPHICS.."))
      isShown = place == HelpPlace::Window;
    else if (line.starts_with("..NO MORE.."))
      goesOn = false;
    else if (!isShown)
      continue;
    else if (const auto title = argumentOf(line, "..HEADER.."))
      QuHelpHeader(*title);
    else if (const auto subtitle = argumentOf(line, "..SUBHEADER.."))
      QuHelpSubheader(*subtitle);
    else if (!line.starts_with(".."))
      QuHelpLine(line);
  }
  return goesOn;
}

}  // namespace korvelt
