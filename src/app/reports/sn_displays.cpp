// Graphs of what SN analyses have found.
#include "app/parameters/service_life.h"
#include "app/reports/sn_results.h"
#include "app/reports/time_graphs.h"
#include "app/tables/fatigue_points.h"
#include "base/messages.h"
#include "base/number_fields.h"
#include "base/trace.h"
#include "drawing/graph_display.h"

namespace korvelt {
namespace {

int drawFailures(int point, std::string_view quantity) {
  ServiceLife life;
  if (CMNLIF(life) != 0) return 1;
  const bool isProbability = quantity.starts_with("P");
  const std::vector<TimeCurve> curves{failureCurve("", SNMREF(point), isProbability)};
  if (curves.front().times.empty()) {
    line("No failure probability results found");
    return 1;
  }
  return drawGraph([&] {
    setTimeTitles("SN failure analysis", point, quantity);
    setPVOPTX(std::vector<std::string>{"Service Life", "Life Beg: " + fixedField(life.start, 8, 2),
                                       "Life End: " + fixedField(life.end, 8, 2)});
    return addTimeCurves(curves) == 0 ? PVDGRA() : 1;
  });
}

int cannotDisplay(std::string_view routine, std::string_view what, int point) {
  line("Cannot display SN analysis", what, fatiguePoints.name(point));
  return failed(routine);
}

}  // namespace

int SNMDIF(int point, std::string_view quantity) {
  const Traced trace("SNMDIF", point, quantity);
  return drawFailures(point, quantity) == 0 ? 0 : cannotDisplay("SNMDIF", "for", point);
}

int SNMDIT(int point, std::string_view form) {
  const Traced trace("SNMDIT", point, form);
  const std::string result = analysisName(fatiguePoints.name(point), PointAnalysis::SnLife);
  return showLife(result, form) == 0 ? 0 : cannotDisplay("SNMDIT", "result for", point);
}

}  // namespace korvelt
