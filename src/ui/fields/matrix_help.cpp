// What a table tells about its line mode: the prompt, "?" and "??".
#include "ui/dialogs/message_output.h"
#include "ui/dialogs/number_texts.h"
#include "ui/fields/field_help.h"
#include "ui/fields/matrix_item.h"
#include "ui/fields/series_help.h"
#include "ui/help/help.h"

namespace korvelt {
namespace {

// What becomes of the row that is entered, in the order of the actions.
struct ActionText {
  std::string_view prompt;
  std::string_view answer;   // to "?"
  std::string_view purpose;  // in "??"
};
constexpr ActionText actionTexts[] = {
    {" (Exclude)", "", "be excluded."},
    {" (Include)", "Including at the bottom.", "be included at the bottom."},
    {" (Insert)", "Inserting before:", "be included before:"},
    {" (Only)", "Include only the specified row.", "include as the only value."},
    {" (Overwrite)", "Overwriting:", "overwrite:"},
};

constexpr std::string_view actionChoice =
    "     INCLUDE  EXCLUDE  ONLY  INSERT-BEFORE  OVERWRITE  LIST";

}  // namespace

std::string MatrixItem::question() const {
  const std::string text = columnName(row_.size());
  if (mustNameAction()) return text + " (Select Action)";
  if (group_.isPending()) return text + group_.question();
  if (now_.isSelecting)
    return text + (now_.action == Action::Insert ? " (Insert Before)" : " (Overwrite at)");
  return text + std::string(actionTexts[actionIndex()].prompt);
}

void MatrixItem::listInput(std::string_view text) {
  makeEditors();
  const std::size_t column = row_.size();
  if (mustNameAction()) {
    QuHelpLine(isOpen_ ? "Please select between the actions:"
                       : "Please type ( or select between the actions:");
    return QuHelpLine(actionChoice);
  }
  if (column >= columns()) return;
  if (group_.isPending()) {
    const bool isWhole = types_[0] == ValueType::Integer || types_[0] == ValueType::Name;
    return isWhole ? group_.listInput("integer value", "integer")
                   : group_.listInput("numerical value", "numerical");
  }
  if (now_.isSelecting)
    return QuHelpLine("Please specify " + columnName(column) + " of value to " +
                      selectionPurpose());

  if (isAtRowBegin() && text.empty()) {
    QuHelpLine("Select between:");
    QuMsgColumns(inputWords());
  } else if (isAtRowBegin()) {
    showMatrixActions(text);
  }
  if (now_.action == Action::Exclude)
    QuHelpLine("Specify " + columnName(column) + " of value to exclude.");
  else
    QuHelpLine(actionTexts[actionIndex()].answer);
  showRowAtPosition();
  editors_[column]->listInput(text);
}

void MatrixItem::showHelp(std::string_view) {
  makeEditors();
  showMatrixHelp(columns());
  QuHelpSubheader("Current state");
  if (mustNameAction()) {
    QuHelpLine("One of the following actions must be selected:");
    QuHelpLine(actionChoice);
  } else {
    QuHelpLine(
        "You are currently specyfing a value to " +
        (now_.isSelecting ? selectionPurpose() : std::string(actionTexts[actionIndex()].purpose)));
    showRowAtPosition();
    if (row_.size() < columns()) explainField(*editors_[row_.size()]);
  }
  QuHelpHeader({});
}

std::size_t MatrixItem::actionIndex() const {
  const Action applies = now_.action == Action::None ? defaultAction_ : now_.action;
  return static_cast<std::size_t>(applies) - 1;
}

std::string MatrixItem::selectionPurpose() const {
  return now_.action == Action::Insert ? "insert before." : "be overwritten.";
}

// The row that INSERT-BEFORE or OVERWRITE has come to.
void MatrixItem::showRowAtPosition() const {
  const bool hasPosition = now_.action == Action::Insert || now_.action == Action::Overwrite;
  if (!hasPosition || now_.isSelecting) return;
  std::string values;
  for (std::size_t i = 0; i < columns(); ++i)
    values += "   " + shownValue(rows_[now_.position][i], types_[i]);
  QuHelpLine(values);
}

}  // namespace korvelt
