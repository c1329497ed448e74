#include <algorithm>
#include <utility>

#include "base/keywords.h"
#include "base/text.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/dialogs/message_output.h"
#include "ui/fields/item_factory.h"
#include "ui/fields/item_kinds.h"
#include "ui/fields/matrix_item.h"
#include "ui/journal/journal.h"
#include "ui/tokens/quote_token.h"

namespace korvelt {

bool MatrixItem::setAttribute(Attribute attribute, const AttributeValue& given) {
  if (!Item::setAttribute(attribute, given)) return false;
  if (attribute != Attribute::Action) return true;
  constexpr std::string_view words[] = {"EXCLUDE",   "INCLUDE",  "INSERT", "ONLY",
                                        "OVERWRITE", "REQUIRED", "NONE"};
  for (const std::string& text : action) {
    const int place = CsArrAbbrev(words, text);
    if (place < 0) return false;
    const std::string_view word = words[place];
    if (word == "REQUIRED" || word == "NONE") isActionRequired_ = true;
    if (word == "EXCLUDE")
      defaultAction_ = Action::Exclude;
    else if (word == "ONLY")
      defaultAction_ = Action::Only;
    else if (word == "NONE")
      defaultAction_ = Action::None;
    else if (word != "REQUIRED")  // INSERT and OVERWRITE lack the row to begin at: new rows go last
      defaultAction_ = Action::Include;
  }
  return true;
}

// ---- Columns

// What does not fit together in the description, then the texts that it gives; empty when all does.
std::string MatrixItem::whatIsWrong() const {
  std::string wrong;
  if (label.size() != ident.size() + 1)
    wrong +=
        "The number of Idents and Labels do not match in Matrix\n"
        "The first Label identifies is assigned to the box itself\n"
        "The remaining Labels must match Idents one for one\n";
  if (std::max(label.size(), ident.size() + 1) > mostMatrixColumns + 1)
    wrong += "Too many columns in Matrix.\nThe maximal number of columns in a Matrix is: " +
             std::to_string(mostMatrixColumns) + "\n";
  const auto listed = [](std::string_view title, const Strings& texts) {
    std::string lines;
    for (std::size_t i = 0; i < texts.size(); ++i)
      lines +=
          padded(title, 7) + (i < 10 ? " " : "") + std::to_string(i) + " :   " + texts[i] + "\n";
    return lines;
  };
  if (!prompt.empty() && prompt.size() != ident.size())
    wrong +=
        "Illegal number of Prompts in Matrix. The number of Prompts and Idents must be equal.\n"
        "The Prompts are ignored.\n" +
        listed("Prompt", prompt);
  return wrong.empty() ? wrong : wrong + listed("Ident", ident) + listed("Label", label);
}

void MatrixItem::makeEditors() {
  if (std::exchange(hasEditors_, true)) return;
  if (const std::string wrong = whatIsWrong(); !wrong.empty()) QuMsgEmit(MessageKind::Error, wrong);
  if (prompt.size() != ident.size()) prompt.clear();

  const std::size_t labels = label.empty() ? 0 : label.size() - 1;
  for (std::size_t i = 0; i < std::min({labels, ident.size(), mostMatrixColumns}); ++i) {
    const ValueType kind = i < columnTypes.size() ? columnTypes[i] : ValueType::Text;
    std::unique_ptr<Item> editor = QuItemNewDetached(*this, ItemType::InputField, kind);
    editor->label = {label[i + 1]};
    if (length > 0) editor->length = length;
    if (isNumeric(kind) && i < bounds.size()) editor->bounds = {bounds[i]};
    editors_.push_back(std::move(editor));
    types_.push_back(kind);
  }
}

std::string MatrixItem::columnName(std::size_t column) const {
  if (column < prompt.size()) return prompt[column];
  return column + 1 < label.size() ? label[column + 1] : name();
}

std::vector<Item*> MatrixItem::editors() {
  makeEditors();
  std::vector<Item*> fields;
  for (const auto& editor : editors_) fields.push_back(editor.get());
  return fields;
}

// ---- Values

void MatrixItem::ItemToAi() {
  makeEditors();
  for (std::size_t i = 0; i < columns(); ++i) {
    if (rows_.empty()) {
      XSUNDF(ident[i]);
    } else if (!QuAiPutVecFromText(ident[i], types_[i], columnOf(rows_, i))) {
      reportValueError("MatrixItemToAi, column " + std::to_string(i + 1));
      return;
    }
  }
}

void MatrixItem::AiToItem() {
  makeEditors();
  rows_.clear();
  if (!appDef) return;
  MatrixRows rows;
  for (std::size_t i = 0; i < columns(); ++i) {
    Strings values;
    const ValueRead read = QuAiGetVecAsText(ident[i], types_[i], values);
    if (!read) {
      if (read.isError()) reportValueError("MatrixAiToItem, column " + std::to_string(i + 1));
      return;
    }
    if (i == 0) rows.resize(values.size());
    if (values.size() != rows.size()) {
      QuMsgEmit(MessageKind::Error, "Error in Matrix: " + name() + ".     Ident: " + ident[i] +
                                        "\nAll columns in a matrix must have same length\n");
      return;
    }
    for (std::size_t row = 0; row < rows.size(); ++row) rows[row].push_back(values[row]);
  }
  rows_ = std::move(rows);
}

// The resulting table, whatever led to it.
void MatrixItem::logValue() {
  makeEditors();
  QuJnlAdd(TokenKind::Open, "(", this);
  QuJnlAdd(TokenKind::Word, "ONLY", this);
  for (const Strings& row : rows_) {
    if (columns() > 1) QuJnlAdd(TokenKind::NewLine, {}, this);
    for (std::size_t i = 0; i < row.size(); ++i)
      QuJnlAdd(TokenKind::Quoted, isNumeric(types_[i]) ? quoteToken(row[i]) : quoteAlways(row[i]),
               this);
  }
  QuJnlAdd(TokenKind::Close, ")", this);
}

std::unique_ptr<Item> makeMatrix() { return std::make_unique<MatrixItem>(); }

}  // namespace korvelt
