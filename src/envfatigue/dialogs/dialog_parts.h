// What the dialogs of the sea share: columns of numbers, and the answer to an empty choice.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "envfatigue/data/functions.h"

namespace korvelt {

// A column of a matrix, and where its numbers go. Integers come as numbers too.
struct NumberColumn {
  std::string_view ident;
  std::vector<double>& numbers;
};

// Reads one column. False when it is empty.
bool getColumn(std::string_view ident, std::vector<double>& numbers);

// Reads columns of equal length. False when one is empty, or one has fewer rows than another; there
// is no message line then.
bool getColumns(std::initializer_list<NumberColumn> columns);

// Reads the points of a tabulated function from two columns, ascending by the first. False when
// there are none.
bool getPoints(std::string_view abscissa, std::string_view ordinate, SeaFunction& function);

// Tells that the name of a new function is taken.
Status functionIsTaken(const std::string& name);

// Shows numbers in a column or list of real numbers; none when there are none.
void showReals(std::string_view ident, const std::vector<double>& numbers);

// Offers the item "Space", between the directions that a spreading function is shown for, when the
// function that the item "Name" chooses is a power of cosine; only that needs it.
Status offerSpace(bool isChosen);

// Warns that nothing was chosen and lets the user try again.
Status nothingSelected(std::string_view message);

}  // namespace korvelt
