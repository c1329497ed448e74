// Some numbers of a weld were derived from others: its forces from the results file of the frame,
// the stress ranges of a Weibull fit from the sea and the forces, those of crack growth from the SN
// analysis to which it was calibrated. They stay as they are when that changes, and runs and prints
// say so until they are derived anew.
#pragma once

#include <string>
#include <vector>

#include "app/tables/welds.h"

namespace korvelt {

// Warns of those that an analysis uses.
void tellOfFormerNumbers(PointAnalysis analysis, const Weld& weld);
void tellOfFormerLoads(const Weld&);  // only of those behind its stress ranges

// The same for prints, and for titles of pictures, which have room for 60 characters. Blank: there
// are none.
std::string whatIsFormer(PointAnalysis analysis, const Weld& weld);

// How the crack of a weld begins and grows, as calibrations keep it: ln C, the kinds of the models
// with their points, then all numbers with their uncertainty. Neither the wall counts nor the size
// at which the crack ends there: they ask for no new calibration. Nor does what a repair was to
// improve: the crack begins as at the weld that was calibrated, and a toe that was ground away
// counts.
std::vector<double> presentGrowth(const Weld& weld, const Weld& calibrated);

}  // namespace korvelt
