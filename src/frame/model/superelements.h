// The superelements and load sets of a frame, from any current directory.
#pragma once

#include <string_view>

#include "base/status.h"
#include "database/setting_groups.h"

namespace korvelt {

// Their names.
inline constexpr Setting<std::string> currentSuperelement{"SUPERELEMENT"},
    currentLoadSet{"LOADSET"};

// The directory of a superelement; blank: of the current one. setSUPDIR also makes it the current
// one.
Status SUPDIR(std::string_view name, DirectoryName& directory);
Status setSUPDIR(std::string_view name, DirectoryName& directory);

// How many length units of the current superelement make a metre; 1 without a frame.
double unitsPerMetre();

// Makes a load set the current one and opens its results file, which lies beside the model.
Status FCSELR(std::string_view name);

// Makes a superelement (blank: the current one) the current one, also in the results file. False
// when the frame or the file doesn't have it.
[[nodiscard]] bool FCSELS(std::string_view name);

// Goes to the results file with this index, and in it to the current superelement.
[[nodiscard]] bool selectResults(int fileIndex);

}  // namespace korvelt
