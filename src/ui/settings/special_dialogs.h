// The dialogs of the Set menu that do more than show and store settings. All return the status of a
// dialog callback.
#pragma once

namespace korvelt {

// Line Options: types of lines and markers, one line at a time.
[[nodiscard]] int showLineOptions();
[[nodiscard]] int storeLineOptions();

// Print: what is printed from now on goes to the chosen device and file.
[[nodiscard]] int showPrintOptions();
[[nodiscard]] int storePrintOptions();

}  // namespace korvelt
