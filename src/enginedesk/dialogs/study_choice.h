// What the dialogs for prints and displays of a parameter study let a person choose.
#pragma once

#include <string>
#include <vector>

#include "enginedesk/dialogs/dialog_parts.h"
#include "enginedesk/reports/result_reports.h"

namespace korvelt {

// ---- Steps, by "Values" and "Values2"

// Names the studied parameters under `label` with 1 and 2, and offers the second one when there is.
void offerSteps(const std::string& label);

// Of two parameters each chosen value of the one is combined with each of the other. False, after a
// message: none is chosen, or the result has no such step.
bool readSteps(std::vector<int>& steps);

// ---- Values over all steps: main results ("Tar", or "Tr1" when only one can be chosen) and
// importance factors ("Var")

// Fills the lists, and prepares the dialog.
Status offerColumns(DialogCall& call);

struct ChosenColumns {
  StudiedItem kind;
  std::string coordinate;  // of the analysed object, when it has several
  StudyColumns columns;
};
// False, after a message: nothing is chosen.
bool readColumns(DialogCall& call, ChosenColumns& chosen);

// The coordinates of what the current result analysed; none when there is nothing to choose.
std::vector<std::string> resultCoordinates(int step = 1);

}  // namespace korvelt
