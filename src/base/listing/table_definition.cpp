#include <algorithm>
#include <optional>
#include <utility>

#include "base/listing/tables.h"
#include "base/text.h"

namespace korvelt {
namespace {

constexpr std::size_t mostTables = 5;
constexpr std::size_t longestTableName = 10;
constexpr std::size_t mostTexts = 10;  // header lines, and as many notes
constexpr std::size_t longestText = 1310;
constexpr std::size_t longestLabel = 60;
constexpr int mostLines = 8;
constexpr std::size_t mostFields = 36;

std::list<PrintTable> tables;

struct Definition {
  PrintTable table;
  PrintStatus status = PrintStatus::Ok;  // the first error
};
std::optional<Definition> definition;

// Carries out one step of the definition; after an error the rest does nothing.
template <typename Step>
void define(Step step) {
  if (definition && definition->status == PrintStatus::Ok)
    definition->status = step(definition->table);
}

PrintStatus addText(std::vector<std::string>& texts, std::string_view text, PrintStatus blank,
                    PrintStatus tooMany) {
  text = trimEnd(text);
  if (texts.size() == mostTexts) return tooMany;
  if (text.empty()) return blank;
  if (text.size() > longestText) return PrintStatus::TextTooLong;
  texts.emplace_back(text);
  return PrintStatus::Ok;
}

PrintStatus setWidth(int& setting, int width, int widest, PrintStatus status) {
  if (width < 1 || width > widest) return status;
  setting = width;
  return PrintStatus::Ok;
}
PrintStatus setTextWidth(int& setting, int width) {
  return setWidth(setting, width, 72, PrintStatus::BadTextWidth);
}
PrintStatus setIntegerWidth(int& setting, int width) {
  return setWidth(setting, width, 20, PrintStatus::BadIntegerWidth);
}

PrintStatus checkForm(const PrintField& field) {
  int width = field.width;
  switch (field.form) {
    case FieldForm::Text:
      return setTextWidth(width, field.width);
    case FieldForm::Integer:
      return setIntegerWidth(width, field.width);
    case FieldForm::Fixed:
      if (width < 3 || width > 20) return PrintStatus::BadRealWidth;
      return field.decimals + 1 >= width ? PrintStatus::TooManyDecimals : PrintStatus::Ok;
    case FieldForm::Exponent:
      return width < 7 || width > 20 ? PrintStatus::BadRealWidth : PrintStatus::Ok;
  }
  return PrintStatus::Ok;
}

PrintStatus checkField(const PrintField& field, Placement placement) {
  if (field.width != 0)
    if (const PrintStatus status = checkForm(field); status != PrintStatus::Ok) return status;
  if (field.label.size() > longestLabel) return PrintStatus::LabelTooLong;
  if (field.explanation.size() > longestText) return PrintStatus::ExplanationTooLong;
  if (placement != Placement::Given)
    return field.column != 0 ? PrintStatus::ColumnNotWanted : PrintStatus::Ok;
  if (field.column == 0) return PrintStatus::FieldWithoutColumn;
  return field.column < 0 ? PrintStatus::BadColumn : PrintStatus::Ok;
}

// What a field doesn't tell it takes from the table.
void completeField(TableField& field, const PrintTable& table) {
  const bool isReal = field.form == FieldForm::Fixed || field.form == FieldForm::Exponent;
  if (field.width == 0)
    field.width = isReal                             ? table.realWidth
                  : field.form == FieldForm::Integer ? table.integerWidth
                                                     : table.textWidth;
  if (isReal && field.decimals == 0) field.decimals = table.realDecimals;
  field.leadingDigits = table.leadingDigits;
}

PrintStatus complete(PrintTable& table) {
  if (table.lines.empty()) return PrintStatus::LineWithoutFields;
  for (std::vector<TableField>& line : table.lines) {
    if (line.empty()) return PrintStatus::LineWithoutFields;
    for (TableField& field : line) completeField(field, table);
  }
  return layOut(table);
}

}  // namespace

const std::list<PrintTable>& printTables() { return tables; }

PrintTable* printTable(std::string_view name) {
  const auto found = std::ranges::find(tables, trimEnd(name), &PrintTable::name);
  return found == tables.end() ? nullptr : &*found;
}

void forgetTables() {
  activeTable() = {};
  PTSPBR(PageBreak::EveryTable);
  definition.reset();
  tables.clear();
}

const TableField& PTGFPR(const PrintTable& table, std::size_t line, std::size_t field) {
  if (line < table.lines.size() && field < table.lines[line].size())
    return table.lines[line][field];
  PTDUMP();
  ILLUSE("PTGFPR", "Pointer to ITFLD is out of range", static_cast<int>(field));
}

bool PTDEFT(std::string_view name, Placement placement) {
  name = trimEnd(name);
  if (definition) {
    definition->status = PrintStatus::OtherTableBeingDefined;
    return true;
  }
  if (printTable(name)) return false;
  definition.emplace();
  definition->table.name = name;
  definition->table.placement = placement;
  if (name.size() > longestTableName) definition->status = PrintStatus::TableNameTooLong;
  if (name.empty()) definition->status = PrintStatus::TableNameBlank;
  return true;
}

void PTTHDR(std::string_view text) {
  define([&](PrintTable& table) {
    return addText(table.header, text, PrintStatus::HeaderLineBlank,
                   PrintStatus::TooManyHeaderLines);
  });
}

void PTNTXT(std::string_view text) {
  define([&](PrintTable& table) {
    return addText(table.notes, text, PrintStatus::NoteBlank, PrintStatus::TooManyNotes);
  });
}

void PTDFLD(PrintField field, int line) {
  define([&](PrintTable& table) {
    if (line < 1 || line > mostLines) return PrintStatus::BadLineCount;
    if (std::ssize(table.lines) < line) table.lines.resize(line);
    std::vector<TableField>& fields = table.lines[line - 1];
    if (fields.size() == mostFields) return PrintStatus::TooManyFields;
    field.label.resize(trimEnd(field.label).size());
    field.explanation.resize(trimEnd(field.explanation).size());
    const PrintStatus status = checkField(field, table.placement);
    if (status == PrintStatus::Ok) fields.emplace_back(std::move(field));
    return status;
  });
}

void PTDCHR(int width) {
  define([&](PrintTable& table) { return setTextWidth(table.textWidth, width); });
}

void PTDINT(int width) {
  define([&](PrintTable& table) { return setIntegerWidth(table.integerWidth, width); });
}

void PTDDBL(int width, int decimals, int leadingDigits) {
  define([&](PrintTable& table) {
    if (width < 3 || width > 20 || width < decimals + 1) return PrintStatus::BadRealWidth;
    table.realWidth = width;
    table.realDecimals = std::max(decimals, 0);
    table.leadingDigits = std::max(leadingDigits, 0);
    return PrintStatus::Ok;
  });
}

void PTTOPT(bool fields, bool lines) {
  PrintTable* table = definition ? &definition->table : activeTable().table;
  if (!table) return;
  table->listsFields = fields;
  table->listsNotes = lines;
}

PrintStatus PTTEND() {
  if (!definition) return PrintStatus::NoTableBeingDefined;
  define(complete);
  auto [table, status] = std::move(*definition);
  definition.reset();
  if (status != PrintStatus::Ok) return status;
  if (tables.size() == mostTables) PTDELT(tables.front().name);
  tables.push_back(std::move(table));
  return PrintStatus::Ok;
}

PrintStatus PTDELT(std::string_view name) {
  const PrintTable* table = printTable(name);
  if (!table) return PrintStatus::NoSuchTable;
  if (activeTable().table == table) activeTable() = {};
  tables.remove_if([&](const PrintTable& other) { return &other == table; });
  return PrintStatus::Ok;
}

}  // namespace korvelt
