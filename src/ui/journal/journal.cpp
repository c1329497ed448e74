#include "ui/journal/journal.h"

#include <cerrno>
#include <cstdio>
#include <filesystem>

#include "base/clock.h"
#include "base/files.h"
#include "base/hooks.h"
#include "base/io_status.h"
#include "platform/disc_file.h"
#include "ui/journal/journal_file.h"
#include "ui/journal/startup_info.h"

namespace korvelt {
namespace {

struct Journal {
  std::FILE* stream = nullptr;
  std::string path;
  std::string waiting;  // lines that could not be written yet
};
Journal journal;
bool isComplete = true;

// Nobody may overlook it: the program can end next.
void reportError(const std::string& text) { hooks().showMessage(MessageKind::Error, true, text); }

std::string now() { return UTDATE() + "  " + UTTIME(); }

// The texts that are known, with two blanks between them.
std::string joined(std::initializer_list<std::string_view> texts) {
  std::string line;
  for (std::string_view text : texts)
    if (!text.empty()) line.append(line.empty() ? "" : "  ").append(text);
  return line;
}

std::string head() {
  const StartupInfo info = QuStartupInfo();
  std::string text = "%% \n%% Opened   : " + now();
  if (!info.userName.empty()) text += "  by user: " + info.userName;
  text += '\n';
  if (!info.module.empty())
    text += "%% Program  : " + joined({info.module, info.version, info.versionDate}) + "\n";
  if (!info.installation.empty() || !info.computer.empty())
    text +=
        "%% Computer : " + joined({info.installation, info.computer, info.operatingSystem}) + "\n";
  return text + "%% \n";
}

bool open(const std::string& path, bool emptied) {
  journal.stream = openOwnFile(path, emptied);
  if (!journal.stream) return false;
  // What the disc refuses stays with us, not in the stream.
  std::setvbuf(journal.stream, nullptr, _IONBF, 0);
  journal.path = path;
  writeJournalLines(head());
  return true;
}

std::string whyUnopened() {
  if (errno != notItsOwnFile) return UTSERR(errno);
  return "It is a link, a pipe or a device, and commands go to files of their own only.\n"
         "Move it away, or give the model another name.";
}

void reportUnopened(const std::string& path, bool isNew, const std::string& reason) {
  reportError("Cannot open journal file: " + path + " with status: " + (isNew ? "New" : "Old") +
              "\n" + reason + "\n");
}

}  // namespace

bool QuJnlOpen(const std::string& path, bool isNew) {
  constexpr int nothingThere = 1;
  const int moved = isNew ? UTBACK(path, path + ".bak") : 0;
  const bool isFree = moved == 0 || moved == nothingThere;
  if (isFree && open(path, isNew)) return true;
  reportUnopened(path, isNew, isFree ? whyUnopened() : "The older journal can't be kept.");
  return false;
}

void QuJnlReopen(const std::string& path, bool overwrite) {
  const std::string present = journal.path;
  QuJnlFooter();
  if (open(path, overwrite)) return;
  reportUnopened(path, overwrite, whyUnopened());
  if (!present.empty() && !open(present, false)) reportUnopened(present, false, whyUnopened());
}

void QuJnlFooter() {
  if (!journal.stream) return;
  writeJournalLines("%% \n%% Closed   : " + now() + "\n%% \n");
  if (!journal.waiting.empty()) {
    reportError("These commands are missing in the journal file " + journal.path + ":\n" +
                journal.waiting);
    isComplete = false;
  }
  std::fclose(journal.stream);
  journal = {};
}

bool isJournalComplete() { return isComplete; }

bool isOpenJournal(const std::string& path) {
  std::error_code missing;
  return journal.stream && std::filesystem::equivalent(path, journal.path, missing);
}

void writeJournalLines(std::string_view lines) {
  if (!journal.stream) return;
  const bool isKnown = !journal.waiting.empty();
  journal.waiting += lines;
  const std::string& all = journal.waiting;
  std::fseek(journal.stream, 0, SEEK_END);
  const long end = std::ftell(journal.stream);
  if (std::fwrite(all.data(), 1, all.size(), journal.stream) == all.size())
    return journal.waiting.clear();
  // A part of it may be there.
  std::fseek(journal.stream, end, SEEK_SET);
  (void)cutFileHere(journal.stream);
  if (!isKnown)
    reportError("Cannot write to journal file: " + journal.path +
                "\nWhat is missing there will be added as soon as it can be written.\n");
}

}  // namespace korvelt
