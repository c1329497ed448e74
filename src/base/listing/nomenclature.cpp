// The block that explains the columns of a table.
#include <algorithm>

#include "base/listing/tables.h"
#include "base/text.h"

namespace korvelt {
namespace {

constexpr std::size_t directiveLength = 4;

// The next piece of a text that is wrapped.
struct Piece {
  std::size_t length;      // of what is printed
  std::size_t next;        // where the rest begins
  bool blankLine = false;  // follows
};

// At most `room` characters, up to a directive or to a place where a word may part. Without such a
// place the length is 0.
Piece nextPiece(std::string_view text, std::size_t room) {
  // A directive right behind the window ends the piece as well.
  const std::string_view seen = text.substr(0, room + directiveLength);
  const std::size_t line = CsFindNc(".BR.", seen), blank = CsFindNc(".SP.", seen);
  if (const std::size_t directive = std::min(line, blank); directive != std::string_view::npos)
    return {directive, directive + directiveLength, blank < line};
  const std::string_view window = text.substr(0, room);
  if (window.size() == text.size() || window.ends_with(' ') || text[window.size()] == ' ')
    return {window.size(), window.size()};
  const std::size_t end = window.find_last_of(" -");
  if (end == std::string_view::npos) return {0, 0};
  const std::size_t length = window[end] == '-' ? end + 1 : end;
  return {length, length};
}

bool write(std::string_view line) {
  if (!makeRoom(1, TableHeading::None)) return false;
  writeLine(line);
  return !PTPEND();
}

// Writes the label and, from `column`, the text in as many lines as it takes. False when the
// output ends here.
bool writeWrapped(std::string_view label, std::string_view text, int column) {
  const int width = activeTable().device.width;
  column = std::clamp(column, 1, std::max(width / 2, 1));
  std::string line(label);
  int start = std::max(column, static_cast<int>(label.size()) + (label.empty() ? 1 : 2));
  do {
    const Piece piece = nextPiece(text, std::max(width - start + 1, 0));
    if (piece.next == 0 && start == column) {  // behind a long label: the next line has more room
      activeTable().status = PrintStatus::WordTooLong;
      return false;
    }
    placeText(line, start, text.substr(0, piece.length));
    if (!write(line) || (piece.blankLine && !write(""))) return false;
    text.remove_prefix(piece.next);
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    line.clear();
    start = column;
  } while (!text.empty());
  return true;
}

std::size_t longestLabel(const PrintTable& table) {
  std::size_t longest = 0;
  for (const std::vector<TableField>& fields : table.lines)
    for (const TableField& field : fields) longest = std::max(longest, field.label.size());
  return longest;
}

bool writeFields(const PrintTable& table, int column) {
  for (const std::vector<TableField>& fields : table.lines)
    for (const TableField& field : fields) {
      if (field.explanation.empty()) {
        if (!field.label.empty() && !write(field.label)) return false;
      } else if (!writeWrapped(field.label, field.explanation, column)) {
        return false;
      }
    }
  return true;
}

void writeNomenclature(const PrintTable& table) {
  for (const char* line : {"", "", "NOMENCLATURE:"})
    if (!write(line)) return;
  int column = 1;
  if (table.listsFields) {
    if (!write("")) return;
    if (const std::size_t longest = longestLabel(table)) {
      column = static_cast<int>(longest) + 5;
      if (!writeFields(table, column)) return;
    }
  }
  if (!table.listsNotes || table.notes.empty() || !write("")) return;
  for (const std::string& note : table.notes)
    if (!writeWrapped("", note, column)) return;
}

}  // namespace

PrintStatus PTWNOM() {
  const ActiveTable& active = activeTable();
  if (active.status == PrintStatus::Ok && !active.device.isScreen() &&
      startOutput(TableHeading::None) && makeRoom(5, TableHeading::None))
    writeNomenclature(*active.table);
  return active.status;
}

}  // namespace korvelt
