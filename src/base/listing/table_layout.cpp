// Where the fields of a table stand: first in a layout of their own, then on the device.
#include <algorithm>

#include "base/listing/tables.h"
#include "base/text.h"

namespace korvelt {
namespace {

using Fields = std::vector<TableField>;

int length(std::string_view text) { return static_cast<int>(text.size()); }

int endOf(const TableField& field) { return field.cellStart + field.cellWidth - 1; }
int endOf(const TableCell& cell) { return cell.start + cell.width - 1; }

// ---- The table's own layout

PrintStatus placeAsGiven(Fields& fields) {
  int previousEnd = -1;  // a blank column parts the cells
  for (TableField& field : fields) {
    field.cellStart = field.column;
    if (field.cellStart <= previousEnd + 1) return PrintStatus::FieldsOverlap;
    previousEnd = endOf(field);
  }
  return PrintStatus::Ok;
}

void placeSideBySide(std::vector<Fields>& lines) {
  int widest = 0;
  for (Fields& fields : lines) {
    int column = 1;
    for (TableField& field : fields) {
      field.cellStart = column;
      column += field.cellWidth + 1;
    }
    widest = std::max(widest, endOf(fields.back()));
  }
  for (Fields& fields : lines) {
    const int room = widest - endOf(fields.back());
    for (TableField& field : fields) field.cellStart += room;
  }
}

// The last fields of all lines share the last column.
void placeInColumns(std::vector<Fields>& lines) {
  std::size_t count = 0;
  for (const Fields& fields : lines) count = std::max(count, fields.size());
  std::vector<int> widths(count);
  const auto forEachCell = [&](auto visit) {
    for (Fields& fields : lines)
      for (std::size_t k = 0; k < fields.size(); ++k) visit(fields[k], count - fields.size() + k);
  };
  forEachCell([&](const TableField& field, std::size_t column) {
    widths[column] = std::max(widths[column], field.cellWidth);
  });
  std::vector<int> starts(count, 1);
  for (std::size_t k = 1; k < count; ++k) starts[k] = starts[k - 1] + widths[k - 1] + 1;
  forEachCell([&](TableField& field, std::size_t column) {
    field.cellStart = starts[column] + (widths[column] - field.cellWidth) / 2;
  });
}

// ---- On the device

struct Extent {
  int start, end;
};

Extent extentOf(const PrintTable& table) {
  Extent extent{table.lines[0][0].cellStart, 0};
  for (const Fields& fields : table.lines) {
    extent.start = std::min(extent.start, fields.front().cellStart);
    extent.end = std::max(extent.end, endOf(fields.back()));
  }
  return extent;
}

int valueColumn(const TableField& field, int cellStart, Placement placement, bool fits) {
  const int spare = field.cellWidth - field.width;
  if (placement == Placement::Columns) return cellStart + spare / 2;
  return placement == Placement::Given && fits ? cellStart : cellStart + spare;
}

// Lines that were parted end in the same column, but for the first line of each record line after
// the first.
void alignEnds(FittedRecord& record) {
  const int widest = std::ranges::max(record.lineEnds);
  for (std::size_t i = 0; i < record.cells.size(); ++i) {
    const int first = record.cells[i].front().output;
    for (TableCell& cell : record.cells[i]) {
      if (i > 0 && cell.output == first) continue;
      const int room = widest - record.lineEnds[cell.output];
      cell.start += room;
      cell.value += room;
    }
  }
  for (const std::vector<TableCell>& cells : record.cells)
    for (const TableCell& cell : cells) record.lineEnds[cell.output] = endOf(cell);
}

int labelColumn(const TableField& field, const TableCell& cell, bool staysInCell) {
  const int spare = field.width - length(field.label);
  int column = cell.value;
  if (field.form == FieldForm::Integer) column += spare;
  if (field.form == FieldForm::Fixed || field.form == FieldForm::Exponent) column += spare / 2;
  if (staysInCell) column = std::clamp(column, cell.start, endOf(cell) - length(field.label) + 1);
  return std::max(column, 1);
}

void composeHeadings(const PrintTable& table, const ListingDevice& device, bool fits,
                     FittedRecord& record) {
  const bool separated = device.kind == PrintDevice::Separated;
  const bool staysInCell = table.placement != Placement::Given || !fits || separated;
  FittedRecord labels = record;
  int first = device.width, last = 0;
  for (std::size_t i = 0; i < labels.cells.size(); ++i)
    for (std::size_t k = 0; k < labels.cells[i].size(); ++k) {
      const TableField& field = PTGFPR(table, i, k);
      TableCell& cell = labels.cells[i][k];
      first = std::min(first, cell.value);
      last = std::max(last, endOf(cell));
      cell.value = labelColumn(field, cell, staysInCell);
      cell.text = field.label;
    }
  std::vector<std::string> headings;
  for (int i = 0; i < std::ssize(labels.lineEnds); ++i) {
    headings.push_back(composeLine(labels, i, device.kind));
    last = std::max(last, length(trimEnd(headings.back())));
  }
  if (separated) {
    std::string underline = headings.front();
    std::ranges::replace_if(
        underline, [](char c) { return c != ';'; }, '-');
    headings.push_back(std::move(underline));
  } else {
    if (table.placement != Placement::Given) first = 1;
    placeText(headings.emplace_back(), first, std::string(last - first + 1, '-'));
  }
  record.columnHeadings = std::move(headings);
}

// Other programs take 1.235-120 for 1.235.
std::string withExponentLetter(std::string text) {
  constexpr std::size_t exponent = 4;
  const std::string_view number = CsTrim(text);
  if (number.size() <= exponent || number.find_first_not_of("0123456789.+-") != number.npos)
    return text;
  const std::size_t sign = number.size() - exponent;
  if ((number[sign] != '-' && number[sign] != '+') || number.find('.') > sign) return text;
  text.insert(text.find(number) + sign, "E");
  return text;
}

std::string composeSeparatedLine(const FittedRecord& record, int output) {
  std::string line;
  const auto fillUpTo = [&](int column) {
    if (length(line) < column) line.resize(column, ' ');
  };
  for (const std::vector<TableCell>& cells : record.cells)
    for (const TableCell& cell : cells) {
      if (cell.output != output) continue;
      if (!line.empty()) line += ';';
      fillUpTo(cell.value - 1);
      line += withExponentLetter(withoutSemicolons(cell.text));
      fillUpTo(endOf(cell));
    }
  return line;
}

}  // namespace

PrintStatus layOut(PrintTable& table) {
  for (Fields& fields : table.lines)
    for (TableField& field : fields) field.cellWidth = std::max(field.width, length(field.label));
  switch (table.placement) {
    case Placement::Given:
      for (Fields& fields : table.lines)
        if (const PrintStatus status = placeAsGiven(fields); status != PrintStatus::Ok)
          return status;
      break;
    case Placement::Packed:
      placeSideBySide(table.lines);
      break;
    case Placement::Columns:
      placeInColumns(table.lines);
      break;
  }
  return PrintStatus::Ok;
}

std::string withoutSemicolons(std::string_view text) {
  std::string result(text);
  std::ranges::replace(result, ';', ',');
  return result;
}

std::string composeLine(const FittedRecord& record, int output, PrintDevice kind) {
  if (kind == PrintDevice::Separated) return composeSeparatedLine(record, output);
  std::string line;
  for (const std::vector<TableCell>& cells : record.cells)
    for (const TableCell& cell : cells)
      if (cell.output == output) placeText(line, cell.value, cell.text);
  return line;
}

PrintStatus fitRecord(const PrintTable& table, const ListingDevice& device, FittedRecord& record) {
  // A table that would fit but stands too far to the right moves as a whole.
  const Extent extent = extentOf(table);
  const int shift = std::clamp(extent.end - device.width, 0, extent.start - 1);
  const bool fits = extent.end - shift <= device.width;

  FittedRecord fitted;
  for (const Fields& fields : table.lines) {
    int offset = shift;
    std::vector<TableCell>& cells = fitted.cells.emplace_back();
    fitted.lineEnds.push_back(0);
    for (const TableField& field : fields) {
      if (field.cellWidth > device.width) return PrintStatus::FieldWiderThanDevice;
      if (endOf(field) - offset > device.width) {
        if (fitted.lineEnds.back() > 0) fitted.lineEnds.push_back(0);
        offset = field.cellStart - 1;
      }
      const int start = field.cellStart - offset;
      cells.push_back({static_cast<int>(fitted.lineEnds.size()) - 1, start, field.cellWidth,
                       valueColumn(field, start, table.placement, fits)});
      fitted.lineEnds.back() = endOf(cells.back());
    }
  }
  if (!fits) alignEnds(fitted);
  composeHeadings(table, device, fits, fitted);
  record = std::move(fitted);
  return PrintStatus::Ok;
}

}  // namespace korvelt
