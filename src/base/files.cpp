#include "base/files.h"

#include <cerrno>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <map>
#include <memory>

#include "base/io_status.h"
#include "base/record_files.h"
#include "base/text.h"
#include "platform/disc_file.h"

namespace korvelt {
namespace {

struct CloseStream {
  void operator()(std::FILE* stream) const { std::fclose(stream); }
};
using Stream = std::unique_ptr<std::FILE, CloseStream>;

struct Unit {
  Stream stream;
  DiscFile lock;
  FileForm form = FileForm::Formatted;
  std::size_t recordLength = 0;  // 0: any
  bool writing = false;          // the last thing done was a write
  int error = 0;                 // the first failed write
};

struct {
  std::map<int, Unit> units;
  StandardUnits standard;
  bool outputClosed = false;
} state;

// "e": programs that are started don't inherit the file.
Stream openStream(const std::string& name, FileMode mode) {
  auto open = [&](const char* how) { return Stream(std::fopen(name.c_str(), how)); };
  switch (mode) {
    case FileMode::Old:
      return open("r+e");
    case FileMode::Read:
      return open("re");
    case FileMode::New:
      return open("w+xe");
    case FileMode::Scratch:
      return Stream(openTemporaryStream());
    case FileMode::Append: {
      Stream stream = open("r+e");
      if (stream && std::fseek(stream.get(), 0, SEEK_END) != 0) return nullptr;
      return stream;
    }
    case FileMode::Unknown: {
      Stream stream = open("r+e");
      return !stream && errno == ENOENT ? open("w+xe") : std::move(stream);
    }
  }
  return nullptr;
}

int recordError(Unit& unit) {
  unit.error = ioStatus(errno);
  return unit.error;
}

bool put(std::FILE* stream, const void* data, std::size_t bytes) {
  return std::fwrite(data, 1, bytes, stream) == bytes;
}

bool putLine(std::FILE* stream, std::string_view record) {
  return put(stream, record.data(), record.size()) && std::putc('\n', stream) != EOF;
}

bool putFramed(std::FILE* stream, std::string_view record) {
  const auto length = static_cast<std::uint32_t>(record.size());
  return put(stream, &length, sizeof length) && put(stream, record.data(), record.size()) &&
         put(stream, &length, sizeof length);
}

int readLine(std::FILE* stream, std::string& record) {
  std::string line;
  int c;
  while ((c = std::getc(stream)) != EOF && c != '\n') line += static_cast<char>(c);
  if (std::ferror(stream)) return ioStatus(errno);
  if (c == EOF && line.empty()) return ios::endOfFile;
  if (!line.empty() && line.back() == '\r') line.pop_back();
  record = std::move(line);
  return 0;
}

int readFramed(std::FILE* stream, std::string& record) {
  std::uint32_t length = 0, closing = 0;
  std::size_t got = std::fread(&length, 1, sizeof length, stream);
  if (got == 0 && std::feof(stream)) return ios::endOfFile;
  if (got != sizeof length) return ios::badRecord;
  // A damaged length must not ask for gigabytes: the text grows with what is really there.
  std::string data;
  while (data.size() < length) {
    char piece[4096];
    std::size_t wanted = std::min(sizeof piece, length - data.size());
    if (std::fread(piece, 1, wanted, stream) != wanted) return ios::badRecord;
    data.append(piece, wanted);
  }
  if (std::fread(&closing, 1, sizeof closing, stream) != sizeof closing || closing != length)
    return ios::badRecord;
  record = std::move(data);
  return 0;
}

}  // namespace

std::string UTFNAM(std::string_view prefix, std::string_view name, std::string_view extension) {
  std::string result(trimEnd(prefix));
  result += trimEnd(name);
  result += trimEnd(extension);
  return result;
}

bool isFileName(std::string_view name) {
  constexpr std::size_t longestFileName = 255;
  return name.size() <= longestFileName && name.find('\0') == std::string_view::npos;
}

int UTBACK(std::string_view from, std::string_view to) {
  const std::string oldName(trimEnd(from)), newName(trimEnd(to));
  if (!isFileName(oldName) || !isFileName(newName)) return ios::badFileName;
  std::error_code error;
  if (!std::filesystem::is_regular_file(oldName, error)) return 1;
  std::filesystem::rename(oldName, newName, error);
  return error ? -1 : 0;
}

int UTOPEN(int number, std::string_view prefix, std::string_view name, std::string_view extension,
           FileMode mode, FileForm form, int recordLength) {
  const std::string fileName = UTFNAM(prefix, name, extension);
  if (mode != FileMode::Scratch && !isFileName(fileName)) return ios::badFileName;
  if (recordFile(number)) return ios::unitAlreadyOpen;
  if (int status = UTCLSQ(number)) return status;
  const bool isLockable = mode == FileMode::New || mode == FileMode::Append;
  if (isLockable && isLocked(fileName)) return ios::locked;
  errno = 0;
  // When the old file can't be moved away it stays.
  if (mode == FileMode::New && UTBACK(fileName, fileName + ".bak") < 0) return ioStatus(errno);
  Stream stream = openStream(fileName, mode);
  if (!stream) return ioStatus(errno);
  // A listing can be read while the program runs, and a full disc shows at the line it stops.
  if (form == FileForm::Formatted) std::setvbuf(stream.get(), nullptr, _IOLBF, BUFSIZ);
  Unit& unit = state.units[number];
  unit.stream = std::move(stream);
  if (isLockable) unit.lock = lockOf(fileName);
  unit.form = form;
  unit.recordLength = std::max(recordLength, 0);
  return 0;
}

int UTOPPR(int unit, std::string_view prefix, std::string_view name, std::string_view extension,
           FileMode mode) {
  return UTOPEN(unit, prefix, name, extension, mode, FileForm::Formatted);
}

int UTCLSQ(int number) {
  auto found = state.units.find(number);
  if (found == state.units.end()) {
    if (number != state.standard.output) return 0;
    // The stream itself stays open: the last messages of a run come after this.
    state.outputClosed = true;
    return std::fflush(stdout) == 0 ? 0 : ioStatus(errno);
  }
  Unit unit = std::move(found->second);
  state.units.erase(found);
  if (std::fclose(unit.stream.release()) != 0 && !unit.error) recordError(unit);
  return unit.error;
}

bool unitIsOpen(int number) {
  return state.units.contains(number) || recordFile(number) || number == state.standard.input ||
         (number == state.standard.output && !state.outputClosed);
}

int writeRecord(int number, std::string_view record) {
  auto found = state.units.find(number);
  if (found == state.units.end()) {
    if (number != state.standard.output) return ios::unitNotOpen;
    return putLine(stdout, record) ? 0 : ioStatus(errno);
  }
  Unit& unit = found->second;
  std::FILE* stream = unit.stream.get();
  if (unit.error) return unit.error;
  if (unit.recordLength && record.size() > unit.recordLength)
    return unit.error = ios::recordTooLong;
  if (!unit.writing) {
    if (std::fseek(stream, 0, SEEK_CUR) != 0) return recordError(unit);
    if (int error = cutFileHere(stream)) return unit.error = ioStatus(error);
    unit.writing = true;
  }
  const bool written =
      unit.form == FileForm::Formatted ? putLine(stream, record) : putFramed(stream, record);
  return written ? 0 : recordError(unit);
}

int readRecord(int number, std::string& record) {
  auto found = state.units.find(number);
  if (found == state.units.end())
    return number == state.standard.input ? readLine(stdin, record) : ios::unitNotOpen;
  Unit& unit = found->second;
  if (unit.writing) return ios::endOfFile;  // a write ended the file
  return unit.form == FileForm::Formatted ? readLine(unit.stream.get(), record)
                                          : readFramed(unit.stream.get(), record);
}

int rewindUnit(int number) {
  auto found = state.units.find(number);
  if (found == state.units.end()) return ios::unitNotOpen;
  Unit& unit = found->second;
  if (std::fseek(unit.stream.get(), 0, SEEK_SET) != 0) return recordError(unit);
  unit.writing = false;
  return 0;
}

StandardUnits UTUNIT() { return state.standard; }
void UTUNIT(StandardUnits units) { state.standard = units; }

}  // namespace korvelt
