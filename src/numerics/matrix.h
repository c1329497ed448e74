// The one dense matrix of the system: doubles, stored by columns, rows and columns counted from 0.
//
//   Matrix a(3, 2);          // zeros
//   a(2, 0) = 1.5;
//   Matrix b{{1, 2}, {3, 4}};  // written by rows
#pragma once

#include <algorithm>
#include <cassert>
#include <initializer_list>
#include <span>
#include <vector>

namespace korvelt {

class Matrix {
 public:
  Matrix() = default;

  Matrix(int rows, int columns, double value = 0) { reset(rows, columns, value); }

  Matrix(std::initializer_list<std::initializer_list<double>> byRows)
      : Matrix(static_cast<int>(byRows.size()),
               byRows.size() == 0 ? 0 : static_cast<int>(byRows.begin()->size())) {
    int row = 0;
    for (const auto& values : byRows) {
      int column = 0;
      for (double value : values) (*this)(row, column++) = value;
      ++row;
    }
  }

  static Matrix identity(int order) {
    Matrix unit(order, order);
    for (int i = 0; i < order; ++i) unit(i, i) = 1;
    return unit;
  }

  // New size, every element set to `value`. Keeps its memory when it is large enough, so a matrix
  // that outlives a loop costs no allocation in it.
  void reset(int rows, int columns, double value = 0) {
    assert(rows >= 0 && columns >= 0);
    rows_ = rows;
    columns_ = columns;
    elements_.assign(static_cast<std::size_t>(rows) * static_cast<std::size_t>(columns), value);
  }

  int rows() const { return rows_; }
  int columns() const { return columns_; }

  double& operator()(int row, int column) { return elements_[place(row, column)]; }
  double operator()(int row, int column) const { return elements_[place(row, column)]; }

  std::span<double> column(int j) { return std::span(elements_).subspan(place(0, j), rows_); }
  std::span<const double> column(int j) const {
    return std::span(elements_).subspan(place(0, j), rows_);
  }

  // All elements, column after column.
  std::span<double> elements() { return elements_; }
  std::span<const double> elements() const { return elements_; }

  bool operator==(const Matrix&) const = default;

 private:
  std::size_t place(int row, int column) const {
    assert(row >= 0 && (row < rows_ || rows_ == 0) && column >= 0 && column < columns_);
    return static_cast<std::size_t>(column) * static_cast<std::size_t>(rows_) +
           static_cast<std::size_t>(row);
  }

  int rows_ = 0;
  int columns_ = 0;
  std::vector<double> elements_;
};

}  // namespace korvelt
