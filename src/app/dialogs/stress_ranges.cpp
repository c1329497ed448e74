// "Assign Stress Range" and "Display Stress Range Distribution"
#include <algorithm>
#include <iterator>

#include "app/analyses/stress_fit.h"
#include "app/dialogs/owner.h"
#include "app/dialogs/point_display.h"
#include "app/dialogs/sn_fatigue.h"
#include "app/reports/stress_range_display.h"
#include "app/tables/repair_notes.h"
#include "app/tables/stress_ranges.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "base/refusal.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// The items of the dialog that hold the numbers of a type are called after it.
struct NumberItem {
  StressRangeType type;
  std::string_view ident, parameter, label;
};
constexpr NumberItem items[] = {
    {StressRangeType::Constant, "CONSRange", "SRange", "Constant value"},
    {StressRangeType::Constant, "CONnu0", "nu0", "Load cycles per second"},
    {StressRangeType::WeibullAB, "WABlnA", "lnA", "ln(A), Weibull scale"},
    {StressRangeType::WeibullAB, "WAB1dB", "1dB", "1/B, Weibull shape"},
    {StressRangeType::WeibullAB, "WABnu0", "nu0", "Load cycles per second"}};

Status show(const Weld& weld, Record<stressRanges> stressRange) {
  const bool isInspection = weld.isFromInspection();
  if (XSTEST(Inquiry::Ident, "Owner"))
    XSPTXT("Owner", isInspection ? "Inspection" : "Fatigue Point");
  const bool isNone = stressRange.is(StressRangeType::None);
  XSPVAL("None", isInspection ? -1 : 0);
  XSPTXT("Type", isNone && !isInspection ? "Constant" : stressRange.typeName());
  for (const NumberItem& item : items) showNumber(item.ident, stressRange.value(item.parameter));
  XSPTXT("FITType", fitMethod(stressRange));
  return Status::Ok;
}

Status cannotAssign(const Weld& weld) {
  return failed("STRASX", "Cannot assign Stress range to:", weld.name);
}

Status assign(DialogCall& call, const Weld& weld, Record<stressRanges> stressRange) {
  std::string name;
  if (!call.get("Type", "Type of Stress Range", name)) return Status::Failed;
  const auto type = static_cast<StressRangeType>(stressRanges.typeNamed(name));

  // Everything is read before anything is stored.
  std::vector<std::pair<std::string_view, float>> numbers;
  for (const NumberItem& item : items) {
    if (item.type != type) continue;
    auto& [parameter, number] = numbers.emplace_back(item.parameter, 0.0F);
    if (!call.get(item.ident, item.label, number)) return Status::Failed;
  }
  std::string method = fitMethod(stressRange);
  const bool isFit = type == StressRangeType::WeibullFit;
  if (isFit && !call.get("FITType", "Fit Method", method)) return Status::Failed;

  for (const auto& [parameter, number] : numbers)
    if (stressRange.setValue(parameter, GRR2DP(number)) != Status::Ok) return cannotAssign(weld);
  if (!isFit && type != StressRangeType::SumRayleigh)
    stressRange.setType(type);
  else if (STRLTD(stressRange, type, method) != Status::Ok)
    return cannotAssign(weld);
  say(Level::Information, "Assigned Stress range to", weld.name, "as", stressRange.typeName());
  tellOfRepairedLoads(weld);
  return Status::Ok;
}

Answer STRASX(std::string_view action) {
  return dialogCallback("STRASX", action, [](DialogCall& call) {
    if (!call.has("Ass+STR")) return call.unknownAction();
    Weld weld;
    if (!CMNGNX(call, weld)) return Status::Failed;
    const auto stressRange = recordOf<stressRanges>(weld.record());
    if (call.has("+Upd")) return show(weld, stressRange);
    if (!call.has("+Unc+")) return assign(call, weld, stressRange);
    if (stressRange.is(StressRangeType::SumRayleigh)) return offerUncertainties(weld.name, {});
    return offerUncertainties(weld.name, stressRanges, stressRange);
  });
}

Answer STRDIX(std::string_view action) {
  return dialogCallback("STRDIX", action, [](DialogCall& call) {
    static LastDisplay last;
    if (!isDisplay(call)) return call.unknownAction();
    return displayPoint(call, "STRDIX", last,
                        [](const Weld& weld, const std::string&) { return STRDIS(weld); });
  });
}

}  // namespace

void fileStressRangeDialogs() {
  AIRGCB("STRASX", STRASX);
  AIRGCB("STRDIX", STRDIX);
}

}  // namespace korvelt
