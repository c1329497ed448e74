// Graphs of what SN analyses have found.
#include "app/reports/sn_results.h"
#include "app/reports/time_graphs.h"
#include "base/refusal.h"
#include "base/trace.h"

namespace korvelt {
namespace {

Status drawFailures(const Weld& weld, std::string_view quantity) {
  const bool isProbability = quantity.starts_with("P");
  const ShownCurve curve = failureCurve("", SNMREF(weld), isProbability);
  if (curve.x.empty()) return refuse("No failure probability results found");
  const ResultBasis basis = snBasis(weld);
  // The inspections up to the one from which the analysis starts.
  std::vector<InspectionDate> before;
  if (weld.isFromInspection()) {
    constexpr std::size_t most = 7;  // leaves room for the end of the life
    for (const InspectionDate& each : basis.inspections)
      if (each.time <= basis.startOf(weld.name) && before.size() < most) before.push_back(each);
  }
  return showGraph({.titles = timeTitles("SN failure analysis, lifetime", weld, basis.warning),
                    .xTitle = "Time",
                    .yTitle = std::string(quantity),
                    .texts = historyTexts(before.empty() ? "Service Life" : "Inspection History",
                                          basis.life, before),
                    .curves = {curve, wholeLife(basis.life, {curve})}});
}

Status cannotDisplay(std::string_view routine, std::string_view what, const Weld& weld) {
  return failed(routine, "Cannot display SN analysis", what, weld.name);
}

}  // namespace

Status SNMDIF(const Weld& weld, std::string_view quantity) {
  const Traced trace("SNMDIF", weld.record(), quantity);
  return drawFailures(weld, quantity) == Status::Ok ? Status::Ok
                                                    : cannotDisplay("SNMDIF", "for", weld);
}

Status SNMDIT(const Weld& weld, std::string_view form) {
  const Traced trace("SNMDIT", weld.record(), form);
  return showLife(PointAnalysis::SnLife, weld, form) == Status::Ok
             ? Status::Ok
             : cannotDisplay("SNMDIT", "result for", weld);
}

}  // namespace korvelt
