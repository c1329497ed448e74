// The superelements and load sets of a frame, from any current directory.
#pragma once

#include <string_view>

#include "database/current_directory.h"

namespace korvelt {

// The directory of a superelement; blank: of the current one. Returns 0; 1, with message lines,
// when there is none with this name. setSUPDIR also makes it the current one.
[[nodiscard]] int SUPDIR(std::string_view name, DirectoryName& directory);
[[nodiscard]] int setSUPDIR(std::string_view name, DirectoryName& directory);

// How many length units of the current superelement make a metre; 1 without a frame.
double unitsPerMetre();

// Makes a load set the current one and opens its results file, which lies beside the model. Returns
// 0; 1, with message lines, when there is no such load set or no file with results.
[[nodiscard]] int FCSELR(std::string_view name);

// Makes a superelement (blank: the current one) the current one, also in the results file. Returns
// 0; 1 when the frame or the file doesn't have it.
[[nodiscard]] int FCSELS(std::string_view name, int& superelement);

// Goes to the results file with this index, and in it to the current superelement.
[[nodiscard]] int selectResults(int fileIndex);

}  // namespace korvelt
