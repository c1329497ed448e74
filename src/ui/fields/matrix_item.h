// The Matrix, a table that a person fills in. Everybody else sees it as an Item.
// Code: matrix.cpp (columns and values), matrix_input.cpp (line mode), matrix_help.cpp,
// matrix_rows.h
#pragma once

#include <memory>

#include "ui/fields/matrix_rows.h"
#include "ui/fields/number_group.h"
#include "ui/items/item.h"

namespace korvelt {

// The first label names the whole, then one label and one Ident belong to each column. In
// line mode an action says what happens with the rows that follow it; INSERT-BEFORE and OVERWRITE
// first take the values of the row that they begin at.
class MatrixItem : public Item {
 public:
  MatrixItem() : Item(ItemType::Matrix) { height = 6; }
  MatrixItem(const MatrixItem& other)
      : Item(other),
        rows_(other.rows_),
        defaultAction_(other.defaultAction_),
        isActionRequired_(other.isActionRequired_) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<MatrixItem>(*this); }

  bool setAttribute(Attribute attribute, const AttributeValue& given) override;

  void ItemToAi() override;
  void AiToItem() override;

  const MatrixRows& rows() const { return rows_; }
  void setRows(MatrixRows rows) { rows_ = std::move(rows); }
  std::vector<Item*> editors() override;

  InputStep takeInput(Token& token) override;
  bool isHalfEntered() const override { return isOpen_ || now_.action != Action::None; }
  void keepInput() override { before_.reset(); }
  void forgetInput() override;
  std::string question() const override;
  std::optional<std::string> defaultInput() const override;
  Strings inputWords() override;
  void listInput(std::string_view text) override;
  void showHelp(std::string_view text) override;
  void logValue() override;

 private:
  enum class Action { None, Exclude, Include, Insert, Only, Overwrite, List };

  // What the words of one specification change; "<<<" brings it back.
  struct Progress {
    Action action = Action::None;
    bool isSelecting = false;  // the next values tell the row to begin at
    std::size_t position = 0;  // that row; the number of rows: at the end
  };

  static std::string wordOf(Action action);

  std::string whatIsWrong() const;
  void makeEditors();
  std::size_t columns() const { return editors_.size(); }
  std::string columnName(std::size_t column) const;
  bool mustNameAction() const { return isActionRequired_ && now_.action == Action::None; }
  bool isAtRowBegin() const { return row_.empty() && !now_.isSelecting && !group_.isPending(); }

  void begin();
  InputStep complete();
  InputStep giveUp();
  InputStep takeParenthesis(Token& token);
  InputStep takeEnd(Token& token);
  std::optional<InputStep> takeKeyword(Token& token);
  InputStep takeAction(Action action, Token& token);
  InputStep takeGroup(Token& token);
  InputStep takeValue(Token& token);
  InputStep takeBeginning(Token& token);
  void useDefaultAction();

  std::vector<std::size_t> rowsLike(const Strings& given) const {
    return korvelt::rowsLike(rows_, given, types_);
  }
  void applyRow(const Strings& row);
  void listRows() const;

  std::size_t actionIndex() const;  // of the action that applies, from 0
  std::string selectionPurpose() const;
  void showRowAtPosition() const;

  MatrixRows rows_;
  Action defaultAction_ = Action::Include;
  bool isActionRequired_ = false;
  bool hasEditors_ = false;
  std::vector<std::unique_ptr<Item>> editors_;  // an input field for each column
  std::vector<ValueType> types_;                // of the columns

  // While words are taken.
  bool isUnderWay_ = false;
  bool isOpen_ = false;               // in parentheses
  bool isSpecificationNew_ = false;   // none of its words was taken yet
  std::optional<MatrixRows> before_;  // the rows, should the command be given up
  Progress now_;
  Progress atSpecification_;
  Strings row_;  // the values so far
  NumberGroup group_;
};

}  // namespace korvelt
