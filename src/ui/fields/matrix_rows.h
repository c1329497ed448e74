// The rows of a table: each has a text for every column. Code: matrix_rows.cpp
#pragma once

#include <vector>

#include "ui/items/attributes.h"

namespace korvelt {

using MatrixRows = std::vector<Strings>;

Strings columnOf(const MatrixRows& rows, std::size_t column);

// The places of the rows that begin with these values, which may be patterns. `types` are those of
// the columns. Rows that have exactly these texts come before those that only match.
std::vector<std::size_t> rowsLike(const MatrixRows& rows, const Strings& given,
                                  const std::vector<ValueType>& types);

// Shows the rows in columns under their titles.
void showRows(const MatrixRows& rows, const Strings& titles, const std::vector<ValueType>& types);

}  // namespace korvelt
