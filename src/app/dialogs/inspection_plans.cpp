#include "app/reports/inspection_plans.h"

#include <algorithm>
#include <span>

#include "app/analyses/inspection_planning.h"
#include "app/dialogs/inspections.h"
#include "app/dialogs/owner.h"
#include "app/dialogs/typed_times.h"
#include "app/tables/fatigue_points.h"
#include "app/tables/inspection_plans.h"
#include "base/messages.h"
#include "base/refusal.h"
#include "database/names.h"
#include "ui/session.h"

namespace korvelt {
namespace {

constexpr std::string_view list = "IPLall", planNames = "IPL";

// ---- "Run Inspection Planning" and "Print Inspection Plan"

Status cannotPlan(const std::string& plan) {
  line("Cannot plan inspections");
  if (!plan.empty()) MSGTXT(0, ": " + plan);
  return failed("IPLANX");
}

// More points than a plan may have are left out.
void choosePoints(const std::vector<std::string>& names, PlanRequest& request) {
  for (const std::string& name : names)
    if (const auto point = recordNamed<fatiguePoints>(name); point != noRecord)
      request.points.push_back(point);
    else
      MSGUST(BoxFor::Errors);
  if (request.points.size() <= mostPlannedPoints) return;
  const std::span ignored = std::span(request.points).subspan(mostPlannedPoints);
  request.leftOut = static_cast<int>(ignored.size());
  line("Too many fatigue points selected. Ignored:", ignored.front().name());
  if (ignored.size() > 1) {
    MSGTXT(1, "to " + ignored.back().name() + " (" + std::to_string(ignored.size()) + " points)");
  }
  MSGUSE(Level::NoteInBox);
  request.points.resize(mostPlannedPoints);
}

Status runPlanning(DialogCall& call) {
  PlanRequest request;
  std::vector<std::string> names;
  if (!call.get("Name", "Name of inspection plan", request.name)) return cannotPlan("");
  if (DENAME(NameAction::Find, request.name, planNames) != noRecord) {
    line("There is already an inspection plan named", request.name);
    line("If you wish to overwrite it, you must delete it first.");
    return failed("IPLANX");
  }
  (void)XSGTXT("Desc", request.description);  // may be missing
  if (!call.get("FAP", "Fatigue point", names) || !call.get("Start", "Start time", request.start))
    return cannotPlan(request.name);
  choosePoints(names, request);
  if (IPLRUN(request) != Status::Ok) return cannotPlan(request.name);
  const auto plans = pointPlans(recordNamed<inspectionPlans>(request.name));
  const bool isWhole =
      request.leftOut == 0 && std::ranges::none_of(plans, &PointPlan::isIncomplete);
  return isWhole ? Status::Ok : partlyDone();
}

Answer IPLANX(std::string_view action) {
  return dialogCallback("IPLANX", action, [](DialogCall& call) {
    if (call.has("Run+IPL")) return runPlanning(call);
    if (!call.has("Pri+IPL")) return call.unknownAction();
    std::string name, type;
    if (!call.get("Name", "Name of inspection plan", name) ||
        !call.get("Type", "Type of print", type))
      return Status::Failed;
    const auto plan = recordNamed<inspectionPlans>(name);
    if (plan == noRecord) return Status::Failed;
    return IPLPRI(plan, type.starts_with("P") ? PlanOrder::Pointwise : PlanOrder::Chronological);
  });
}

Answer IPLDEX(std::string_view action) {
  return dialogCallback("IPLDEX", action, [](DialogCall& call) {
    if (!call.has("Del+IPL")) return call.unknownAction();
    std::vector<Record<inspectionPlans>> plans;
    if (!chosenRecords(call, plans)) {
      line("Cannot delete Inspection plan");
      return Status::Failed;
    }
    for (Record<inspectionPlans> plan : plans) {
      if (IPLDEL(plan) != Status::Ok) return Status::Failed;
      MSGUST(BoxFor::Errors);
    }
    return Status::Ok;
  });
}

// ---- "Define Inspection Planning"

constexpr std::string_view optimisedTimes = "Optimised Times", prescribedTimes = "Prescribed Times";

Status show(const PlanSettings& settings) {
  XSPTXT("Method", settings.type == PlanType::Optimised ? optimisedTimes : prescribedTimes);
  showNumbers("Time", settings.times);
  XSPDBL("Conv", settings.accuracy);
  XSPINT("MIter", settings.mostAnalyses);
  XSPTXT("Monit", textOf(settings.monitor));
  XSPTXT("Keep", settings.keepsInspections ? "On" : "Off");
  XSPINT("IPLMxNEv", settings.mostObservations);
  return Status::Ok;
}

Answer IPLDFX(std::string_view action) {
  return dialogCallback("IPLDFX", action, [](DialogCall& call) {
    if (!call.has("Def+IPL")) return call.unknownAction();
    PlanSettings settings = planSettings();
    if (call.has("+Upd")) return show(settings);
    std::string method, monitor, keeps;
    if (!call.get("Method", "Planning method", method)) return Status::Failed;
    settings.type = method.starts_with("P") ? PlanType::Prescribed : PlanType::Optimised;
    if (settings.type == PlanType::Prescribed) {
      if (!readTimes(call, mostPlannedTimes, settings.times)) return Status::Failed;
    } else if (!call.get("Conv", "Convergence criterion", settings.accuracy) ||
               !call.get("MIter", "Max number of iterations", settings.mostAnalyses)) {
      return Status::Failed;
    }
    if (!call.get("Keep", "Option for planned inspections", keeps) ||
        !call.get("Monit", "Option for monitoring calculations", monitor) ||
        !call.get("IPLMxNEv", "Max number of events in analysis", settings.mostObservations))
      return Status::Failed;
    settings.keepsInspections = keeps == "On";
    settings.monitor = monitorNamed(monitor);
    return setPlanSettings(settings);
  });
}

// ----

Answer IPLLSX(std::string_view action) {
  return dialogCallback("IPLLSX", action, [](DialogCall& call) {
    if (!call.has(list)) return call.unknownAction();
    return fillIn(list, DENLST("*", planNames));
  });
}

}  // namespace

void IPLAPI() {
  AIRGCB("IPLANX", IPLANX);
  AIRGCB("IPLDEX", IPLDEX);
  AIRGCB("IPLDFX", IPLDFX);
  AIRGCB("IPLLSX", IPLLSX);
}

}  // namespace korvelt
