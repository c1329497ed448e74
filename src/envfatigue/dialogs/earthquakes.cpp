// Response spectra and damping of earthquakes. Their dialogs come with a description of its own
// (/MENUFILE).
#include <algorithm>

#include "base/keywords.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/dialogs/commands.h"
#include "envfatigue/dialogs/dialog_parts.h"
#include "ui/dialogs/dialog_callback.h"

namespace korvelt {
namespace {

// A choice of the item "Type", and the function that comes of it.
struct EarthquakeKind {
  std::string_view label, type;
};
constexpr EarthquakeKind spectra[] = {
    {"Acceleration", "EQU-SPC-ACC"}, {"Displacement", "EQU-SPC-DIS"}, {"Velocity", "EQU-SPC-VEL"}};
using functionType::constantDamping;
constexpr EarthquakeKind dampings[] = {{"Constant", constantDamping},
                                       {"Frequency Dependent", "EQU-DMP-FRQ"}};

Status accept(DialogCall& call, std::span<const EarthquakeKind> kinds, std::string_view what) {
  std::string name, type;
  if (!call.get("Name", "Name", name)) return Status::Failed;
  if (functionExists(name)) return functionIsTaken(name);
  SeaFunction function{.texts = {"", "Angular frequency", "Density"}};
  (void)XSGTXT("Descr", function.texts[0]);  // may be missing
  if (!call.get("Type", "Type", type)) return Status::Failed;
  const auto kind = std::ranges::find_if(
      kinds, [&](const EarthquakeKind& each) { return CsAbbrev(each.label, type) != Match::None; });
  if (kind == kinds.end()) return Status::Failed;
  function.type = kind->type;
  if (kind->type == constantDamping) {
    float coefficient = 0;
    if (!call.get("Coeff", "Damping", coefficient)) return Status::Failed;
    function.parameters = {GRR2DP(coefficient)};
  } else if (!getPoints("Freq", "Value", function)) {
    line("No wave frequencies specified. The");
    line(what, "is not stored");
    MSGUSE(Level::Warning);
    return Status::Failed;
  }
  return setEFTFUN(name, function);
}

Status create(DialogCall& call, std::span<const EarthquakeKind> kinds, std::string_view usual,
              std::string_view what) {
  if (call.has("+Upd")) {
    XSPTXT("Type", usual);
    XSUNDF("Freq");
    XSUNDF("Value");
    return Status::Ok;
  }
  if (call.has("+Nam+Acc")) {
    std::string name;
    if (!call.get("Name", "Name", name)) return Status::Failed;
    return functionExists(name) ? functionIsTaken(name) : Status::Ok;
  }
  return call.has("+Acc") ? accept(call, kinds, what) : call.unknownAction();
}

}  // namespace

Answer EFCEQS(std::string_view action) {
  return dialogCallback("EFCEQS", action, [](DialogCall& call) {
    return create(call, spectra, "Displacement", "earthquake spectrum");
  });
}

Answer EFCEQD(std::string_view action) {
  return dialogCallback("EFCEQD", action, [](DialogCall& call) {
    return create(call, dampings, "Constant", "earthquake damping function");
  });
}

}  // namespace korvelt
