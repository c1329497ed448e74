// What the dialogs of fatigue points and inspections have in common.
#pragma once

#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "app/tables/welds.h"
#include "ui/dialogs/dialog_callback.h"

namespace korvelt {

// The weld at the fatigue point, or from the inspection on, that is chosen in a dialog. False, with
// a recorded error, when there is none.
[[nodiscard]] bool CMNGNX(DialogCall& call, Weld& weld);

// The fatigue points, inspections or plans that are chosen in a list of names. False, with a
// recorded error, without one.
[[nodiscard]] bool chosenRecords(DialogCall& call, const AppTable& table,
                                 std::vector<int>& records);
template <const AppTable& table>
[[nodiscard]] bool chosenRecords(DialogCall& call, std::vector<Record<table>>& records) {
  std::vector<int> chosen;
  const bool isChosen = chosenRecords(call, table, chosen);
  records = std::vector<Record<table>>(chosen.begin(), chosen.end());
  return isChosen;
}

// Before a dialog opens that of the uncertain parameters: which of them it shows.
Status offerUncertainties(const std::string& owner, const std::vector<int>& values);
// Those of a record; of all its parameters when none is named.
Status offerUncertainties(const std::string& owner, const AppTable& table, int record,
                          const std::vector<std::string_view>& parameters = {});

// Shows the number of a parameter's value in an item; for noRecord the standard, if there is one.
void showNumber(std::string_view ident, int value, std::optional<double> standard = {});

// Items that are called after the parameters of a record.
struct ParameterItem {
  std::string_view parameter, label;
};
Status offerUncertainties(const std::string& owner, const AppTable& table, int record,
                          std::span<const ParameterItem> items);

// After the forces at some owners, their coefficients or an uncertainty of these have changed:
// tells whose stress ranges do not follow, because they are a Weibull fit or were given, or because
// a repaired weld keeps the forces of the one before until it has its own.
void tellOfStressRanges(const std::set<int>& owners);

// The same for the owners of these values, all of force data. Also tells which of them belong to
// coefficients that are not in use.
void tellOfForces(const std::vector<int>& values);

// Tells which Weibull fits do not follow a change.
void tellOfFits(const std::vector<std::string>& welds);

// Adds to the reason why something can't be assigned, and records it as an error of
// `routine`.
Status refuseAssignment(std::string_view routine, std::string_view what, const std::string& owner);

// All that a dialog of factors does: shows them, assigns them, or offers their uncertainties.
Status factorDialog(DialogCall& call, std::string_view routine, const std::string& owner,
                    const AppTable& table, int record, std::span<const ParameterItem> items);

}  // namespace korvelt
