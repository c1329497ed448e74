// Graphs of what SN analyses have found.
#include "app/reports/sn_results.h"
#include "app/reports/time_graphs.h"
#include "app/tables/inspections.h"
#include "base/messages.h"
#include "base/trace.h"

namespace korvelt {
namespace {

int drawFailures(int owner, std::string_view quantity) {
  const bool isProbability = quantity.starts_with("P");
  const ShownCurve curve = failureCurve("", SNMREF(owner), isProbability);
  if (curve.x.empty()) {
    line("No failure probability results found");
    return 1;
  }
  const ResultBasis basis = snBasis(owner);
  // The inspections up to the one from which the analysis starts.
  std::vector<InspectionDate> before;
  if (inspections.has(owner)) {
    constexpr std::size_t most = 7;  // leaves room for the end of the life
    for (const InspectionDate& each : basis.inspections)
      if (each.time <= basis.startOf(ownerName(owner)) && before.size() < most)
        before.push_back(each);
  }
  return showGraph({.titles = timeTitles("SN failure analysis, lifetime", owner, basis.isOld),
                    .xTitle = "Time",
                    .yTitle = std::string(quantity),
                    .texts = historyTexts(before.empty() ? "Service Life" : "Inspection History",
                                          basis.life, before),
                    .curves = {curve, wholeLife(basis.life, curve)}});
}

int cannotDisplay(std::string_view routine, std::string_view what, int owner) {
  line("Cannot display SN analysis", what, ownerName(owner));
  return failed(routine);
}

}  // namespace

int SNMDIF(int owner, std::string_view quantity) {
  const Traced trace("SNMDIF", owner, quantity);
  return drawFailures(owner, quantity) == 0 ? 0 : cannotDisplay("SNMDIF", "for", owner);
}

int SNMDIT(int owner, std::string_view form) {
  const Traced trace("SNMDIT", owner, form);
  const std::string result = analysisName(ownerName(owner), PointAnalysis::SnLife);
  return showLife(result, form) == 0 ? 0 : cannotDisplay("SNMDIT", "result for", owner);
}

}  // namespace korvelt
