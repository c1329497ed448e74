// What there is to know about families, input sequences and parameters by their numbers
// (numbers.h): names, texts, which sequences a family accepts, which parameters a sequence has.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/banners.h"
#include "base/status.h"

namespace korvelt {

inline constexpr Banner distributionBanner{"DISTLIB", "Distribution library", "4.2-02", "",
                                           "",        " 6-OCT-2010"};

enum class NumberOf { Family, Sequence, Parameter };

// The number that belongs to a name, in any case of letters. No message where there is none.
Status DISNUM(NumberOf kind, std::string_view name, int& number);

// The name of a family, input sequence or parameter (up to 12 characters); empty for other numbers.
std::string_view DISNAM(int number);

// Its description (up to 60 characters), also of a constraint; empty for other numbers.
std::string_view DISTXT(int number);

// The routines below fail, with a message, for a number that is not of the kind they take.

// 1 for the one-dimensional families, 0 for a family that takes its dimension from the variable.
Status DISDIM(int family, int& dimension);

// The input sequences that a family accepts, in order, and the one in which it computes.
Status DISIQ(int family, std::span<const int>& sequences);
Status DISIQC(int family, int& sequence);

// The parameters of an input sequence in order; empty when their number depends on the variable.
Status DISPM(int sequence, std::span<const int>& parameters);

// How many values the sequence has for a variable of this dimension. For the parameters of a spline
// `count` brings the number of its coefficients.
Status DISNPM(int sequence, int dimension, int& count);

// Whether the sequence holds a matrix and means, n + n (n + 1) / 2 values for dimension n; and the
// dimension for which it has this many values, 0 for none.
bool isMatrixSequence(int sequence);
int matrixDimension(std::size_t count);

// Where the covariance of the coordinates i and j >= i stands among the covariances of n; all count
// from 0.
constexpr int covarianceIndex(int n, int i, int j) { return i * n - i * (i - 1) / 2 + j - i; }

// The place of a parameter in the sequence, from 1; 0 when it has none.
int DISPPO(int sequence, int parameter);

// The name of the value at `position` (from 1) of a sequence: "Mean", "Corr-1-2". Empty beyond it.
std::string DISPNM(int sequence, int dimension, int position);

// Names for a pick list, at most `maximum`. The key is one of the two below, a family (gives its
// input sequences), an input sequence or a constraint (gives the parameters). For a sequence whose
// length depends on the dimension, the list is that of the largest dimension that fits. Empty for
// any other key.
inline constexpr int allFamilies = -2;
inline constexpr int oneDimensionalFamilies = -1;
std::vector<std::string> DISLST(int key, int maximum = 5000);

enum class FamilyProperty {
  DeviationKnown,  // the standard deviation follows from mean and lower bound
  Lower,           // has a lower bound among its parameters
  Upper,           // has an upper bound among its parameters
  Discrete
};
bool DISPRP(int family, FamilyProperty property);

}  // namespace korvelt
