// What the dialogs of fatigue points and inspections have in common.
#pragma once

#include <string>
#include <vector>

#include "app/tables/app_table.h"
#include "ui/dialogs/dialog_callback.h"

namespace korvelt {

// The fatigue point or inspection that is chosen in a dialog.
struct ChosenOwner {
  OwnerKind kind = OwnerKind::None;
  std::string name = {};
  int record = noRecord;
};
// False, with a recorded error, when there is none.
[[nodiscard]] bool CMNGNX(DialogCall& call, ChosenOwner& owner);

// The fatigue points that are chosen in a list of names. False, with a recorded error, without one.
[[nodiscard]] bool chosenPoints(DialogCall& call, std::vector<int>& points);

// Before a dialog opens that of the uncertain parameters: which of them it shows.
void offerUncertainties(const std::string& owner, const std::vector<int>& values);

}  // namespace korvelt
