#include "ui/fields/matrix_rows.h"

#include <algorithm>

#include "base/keywords.h"
#include "ui/dialogs/message_output.h"
#include "ui/dialogs/number_texts.h"
#include "ui/help/help.h"

namespace korvelt {
namespace {

bool matches(const std::string& given, const std::string& value, ValueType type) {
  if (CsHasWild(given)) return CsWildMatch(given, value);
  return isNumeric(type) ? !numbersLike(given, {value}, type).empty() : CsEqualNc(given, value);
}

}  // namespace

Strings columnOf(const MatrixRows& rows, std::size_t column) {
  Strings values;
  for (const Strings& row : rows) values.push_back(row[column]);
  return values;
}

std::vector<std::size_t> rowsLike(const MatrixRows& rows, const Strings& given,
                                  const std::vector<ValueType>& types) {
  std::vector<std::size_t> equal, like;
  for (std::size_t row = 0; row < rows.size(); ++row) {
    if (std::equal(given.begin(), given.end(), rows[row].begin())) equal.push_back(row);
    bool isLike = true;
    for (std::size_t i = 0; i < given.size() && isLike; ++i)
      isLike = matches(given[i], rows[row][i], types[i]);
    if (isLike) like.push_back(row);
  }
  return equal.empty() ? like : equal;
}

void showRows(const MatrixRows& rows, const Strings& titles, const std::vector<ValueType>& types) {
  constexpr int gap = 3;
  std::vector<Strings> lines(rows.size() + 1);
  std::vector<int> widths;
  for (std::size_t i = 0; i < titles.size(); ++i) {
    Strings values{titles[i]};
    for (const std::string& value : columnOf(rows, i))
      values.push_back(CsQuoteBl(shownValue(value, types[i])));
    widths.push_back(CsArrMaxLen(values));
    for (std::size_t row = 0; row < values.size(); ++row) lines[row].push_back(values[row]);
  }
  for (const Strings& line : lines) QuHelpLine(trimEnd(CsJoinCols(line, widths, gap)));
  QuMsgEmit(MessageKind::Information);
}

}  // namespace korvelt
