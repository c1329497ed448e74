#include "engine/basis/run_history.h"

#include <algorithm>

#include "base/hooks.h"
#include "base/number_fields.h"
#include "base/text.h"
#include "engine/basis/schema.h"

namespace korvelt {
namespace {

constexpr std::size_t lineLength = 79;

struct Column {
  std::string_view header;
  std::string (*number)(double);
  int perLine;
};

// In the order of RunHistory::Layout.
constexpr Column columns[] = {
    {"     I    VALUE   ",
     [](double value) { return exponentField(value, 10, 3, {.letter = 'D'}); }, 4},
    {"     I          VALUE         ",
     [](double value) { return exponentField(value, 22, 15, {.letter = 'D'}); }, 2},
    {"     I    VALUE ", [](double value) { return fixedField(value, 8, 4); }, 4},
};

}  // namespace

void RunHistory::WRHIST(std::string_view line) {
  if (!options_.stored) return;
  const std::string_view text = trimEnd(line.substr(0, lineLength));
  int record;
  const int room = std::max(1, static_cast<int>(text.size()));
  if (DSRECV(historyRecord, {{historyRecord.text, room}}, record) != Status::Ok) return;
  put(record, historyRecord.text, text);
  if (options_.onScreen)
    hooks().showMessage(MessageKind::Information, false, std::string(text) + '\n');
}

void RunHistory::WRVECT(Layout layout, std::string_view title, Numbers values) {
  if (!options_.stored) return;
  const Column& column = columns[static_cast<int>(layout) - 1];
  WRHIST(title);
  WRHIST();
  const int count = static_cast<int>(values.size());
  std::string line;
  for (int i = 0; i < std::min(count, column.perLine); ++i) line += column.header;
  WRHIST(line);
  for (int i = 0; i < count; ++i) {
    if (i % column.perLine == 0) line.clear();
    line += ' ' + integerField(i + 1, 5) + "  " + column.number(values[i]);
    if ((i + 1) % column.perLine == 0 || i + 1 == count) WRHIST(line);
  }
}

std::vector<std::string> historyLines() {
  std::vector<std::string> lines;
  for (const int record : recordsOf(historyRecord))
    lines.push_back(get(record, historyRecord.text));
  return lines;
}

void clearHistory() { DSDALL(historyRecord); }

}  // namespace korvelt
