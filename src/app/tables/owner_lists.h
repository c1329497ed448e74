// The named lists of fatigue points and inspections that dialogs offer. "FAPall" and "ISPall" have
// all of them; others those with a calibration ("FAPcal") or with a stored result ("FAPsnf": SN
// failure, "FAPsnt": SN life time, "FAPcgf" and "FAPcgt": the same for crack growth); "ISPrep" has
// the inspections with a repair.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace korvelt {

inline constexpr std::string_view ownerLists[] = {"FAPall", "FAPsnf", "FAPsnt", "FAPcgf", "FAPcgt",
                                                  "FAPcal", "ISPall", "ISPsnf", "ISPsnt", "ISPcgf",
                                                  "ISPcgt", "ISPcal", "ISPrep"};

std::vector<std::string> FAPLST(std::string_view list);

// Whether a list has any; the name that a text stands for in it.
bool hasOwners(std::string_view list);
std::string ownerInList(std::string_view list, std::string_view name);

}  // namespace korvelt
