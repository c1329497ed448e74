// Data for a fit out of a stored result: the simulated values of a distribution, its fractiles, or
// the probabilities that a parameter study found for each value of its parameter.
#pragma once

#include <string_view>
#include <vector>

#include "engine/fitting/fit.h"

namespace korvelt {

// Fails where there is no such result, or nothing in it that a distribution can be fitted to.
// Simulated values become observations, by moments or not; all else are fractiles.
Status readResultData(std::string_view result, bool byMoments, FitData& data);

// At most `most` points that stand for sorted simulations: means of neighbours, with the number of
// simulations behind each as its weight. The moments are those of all simulations.
void groupSimulations(const std::vector<double>& sorted, std::size_t most, FitData& data);

// Brings fractiles and their probabilities, both of which may fall, into rising order. Fails
// where one of them does not change, or they run against each other.
Status putInRisingOrder(std::vector<double>& fractiles, std::vector<double>& probabilities);

}  // namespace korvelt
