// Weighted observations, sorted by value, and their moments.
#pragma once

#include <span>
#include <vector>

namespace korvelt {

// The last seven of the fit options of a variable that was fitted by moments, in this order.
struct WeightedMoments {
  double mean = 0, deviation = 0, skewness = 0, kurtosis = 0;
  double median = 0, smallest = 0, largest = 0;
};

// Of values in ascending order. Skewness and kurtosis of equal values are 0.
WeightedMoments PIFTST(std::span<const double> values, std::span<const double> weights);

// Sorts by value; each companion array is carried along, or is empty.
void PIFTSO(std::vector<double>& values, std::vector<double>& companion,
            std::vector<double>& another);

}  // namespace korvelt
