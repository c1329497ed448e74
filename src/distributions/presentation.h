// Results in the form in which the user wants to see them.
#pragma once

#include <string_view>

namespace korvelt {

// Converts `value` (and its standard deviation, and for the CONF options a confidence level in
// percent) to what `option` names, in any case of letters:
//
//   COV, COV PROB       deviation / value                                  -> first
//   PROB                probability of a reliability index                 -> first
//   BETA                reliability index of a probability                 -> first
//   LOG10(P)            decimal logarithm of a probability                 -> first
//   CONF, CONF POS, CONF PROB, CONF BETA, CONF LOG10(P)
//                       confidence interval around the value               -> first, second
//
// False when there is nothing to show; the results are then untouched, but BETA sets 0.
bool DISTRA(double value, double deviation, double level, std::string_view option, double& first,
            double& second);

}  // namespace korvelt
