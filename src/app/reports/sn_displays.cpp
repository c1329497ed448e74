// Graphs of what SN analyses have found.
#include <algorithm>

#include "app/parameters/service_life.h"
#include "app/reports/sn_results.h"
#include "app/reports/time_graphs.h"
#include "app/tables/inspections.h"
#include "base/messages.h"
#include "base/trace.h"

namespace korvelt {
namespace {

int drawFailures(int owner, std::string_view quantity) {
  ServiceLife life;
  if (CMNLIF(life) != 0) return 1;
  const bool isProbability = quantity.starts_with("P");
  const ShownCurve curve = failureCurve("", SNMREF(owner), isProbability);
  if (curve.x.empty()) {
    line("No failure probability results found");
    return 1;
  }
  // The inspections up to the one from which the analysis starts.
  std::vector<int> before;
  if (inspections.has(owner)) {
    before = inspectionsOf(inspectedPoint(owner));
    before.erase(std::ranges::find(before, owner) + 1, before.end());
    constexpr std::size_t most = 7;  // leaves room for the end of the life
    if (before.size() > most) before.resize(most);
  }
  return showGraph(
      {.titles = timeTitles("SN failure analysis", owner),
       .xTitle = "Time",
       .yTitle = std::string(quantity),
       .texts = historyTexts(before.empty() ? "Service Life" : "Inspection History", life, before),
       .curves = {curve, wholeLife(life, curve)}});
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
