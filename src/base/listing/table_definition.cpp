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
  int status = 0;  // the first error
};
std::optional<Definition> definition;

// Carries out one step of the definition; after an error the rest does nothing.
template <typename Step>
void define(Step step) {
  if (definition && definition->status == 0) definition->status = step(definition->table);
}

int addText(std::vector<std::string>& texts, std::string_view text, int blank, int tooMany) {
  text = trimEnd(text);
  if (texts.size() == mostTexts) return tooMany;
  if (text.empty()) return blank;
  if (text.size() > longestText) return printStatus::textTooLong;
  texts.emplace_back(text);
  return 0;
}

int setWidth(int& setting, int width, int widest, int status) {
  if (width < 1 || width > widest) return status;
  setting = width;
  return 0;
}
int setTextWidth(int& setting, int width) {
  return setWidth(setting, width, 72, printStatus::badTextWidth);
}
int setIntegerWidth(int& setting, int width) {
  return setWidth(setting, width, 20, printStatus::badIntegerWidth);
}

int checkForm(const PrintField& field) {
  int width = field.width;
  switch (field.form) {
    case FieldForm::Text:
      return setTextWidth(width, field.width);
    case FieldForm::Integer:
      return setIntegerWidth(width, field.width);
    case FieldForm::Fixed:
      if (width < 3 || width > 20) return printStatus::badRealWidth;
      return field.decimals + 1 >= width ? printStatus::tooManyDecimals : 0;
    case FieldForm::Exponent:
      return width < 7 || width > 20 ? printStatus::badRealWidth : 0;
  }
  return 0;
}

int checkField(const PrintField& field, Placement placement) {
  if (field.width != 0)
    if (int status = checkForm(field)) return status;
  if (field.label.size() > longestLabel) return printStatus::labelTooLong;
  if (field.explanation.size() > longestText) return printStatus::explanationTooLong;
  if (placement != Placement::Given) return field.column != 0 ? printStatus::columnNotWanted : 0;
  if (field.column == 0) return printStatus::fieldWithoutColumn;
  return field.column < 0 ? printStatus::badColumn : 0;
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

int complete(PrintTable& table) {
  if (table.lines.empty()) return printStatus::lineWithoutFields;
  for (std::vector<TableField>& line : table.lines) {
    if (line.empty()) return printStatus::lineWithoutFields;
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
    definition->status = printStatus::otherTableBeingDefined;
    return true;
  }
  if (printTable(name)) return false;
  definition.emplace();
  definition->table.name = name;
  definition->table.placement = placement;
  if (name.size() > longestTableName) definition->status = printStatus::tableNameTooLong;
  if (name.empty()) definition->status = printStatus::tableNameBlank;
  return true;
}

void PTTHDR(std::string_view text) {
  define([&](PrintTable& table) {
    return addText(table.header, text, printStatus::headerLineBlank,
                   printStatus::tooManyHeaderLines);
  });
}

void PTNTXT(std::string_view text) {
  define([&](PrintTable& table) {
    return addText(table.notes, text, printStatus::noteBlank, printStatus::tooManyNotes);
  });
}

void PTDFLD(PrintField field, int line) {
  define([&](PrintTable& table) {
    if (line < 1 || line > mostLines) return printStatus::badLineCount;
    if (std::ssize(table.lines) < line) table.lines.resize(line);
    std::vector<TableField>& fields = table.lines[line - 1];
    if (fields.size() == mostFields) return printStatus::tooManyFields;
    field.label.resize(trimEnd(field.label).size());
    field.explanation.resize(trimEnd(field.explanation).size());
    const int status = checkField(field, table.placement);
    if (status == 0) fields.emplace_back(std::move(field));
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
    if (width < 3 || width > 20 || width < decimals + 1) return printStatus::badRealWidth;
    table.realWidth = width;
    table.realDecimals = std::max(decimals, 0);
    table.leadingDigits = std::max(leadingDigits, 0);
    return 0;
  });
}

void PTTOPT(bool fields, bool lines) {
  PrintTable* table = definition ? &definition->table : activeTable().table;
  if (!table) return;
  table->listsFields = fields;
  table->listsNotes = lines;
}

int PTTEND() {
  if (!definition) return printStatus::noTableBeingDefined;
  define(complete);
  auto [table, status] = std::move(*definition);
  definition.reset();
  if (status) return status;
  if (tables.size() == mostTables) PTDELT(tables.front().name);
  tables.push_back(std::move(table));
  return 0;
}

int PTDELT(std::string_view name) {
  const PrintTable* table = printTable(name);
  if (!table) return printStatus::noSuchTable;
  if (activeTable().table == table) activeTable() = {};
  tables.remove_if([&](const PrintTable& other) { return &other == table; });
  return 0;
}

}  // namespace korvelt
