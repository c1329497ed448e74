#include "app/tables/owner_lists.h"

#include <algorithm>

#include "app/common/table_trace.h"
#include "app/tables/calibrations.h"
#include "app/tables/fatigue_points.h"
#include "app/tables/repairs.h"
#include "database/names.h"
#include "engine/basis/finding.h"

namespace korvelt {
namespace {

struct ResultList {
  std::string_view ending;
  PointAnalysis analysis;
};
constexpr ResultList resultLists[] = {{"snf", PointAnalysis::SnFailure},
                                      {"snt", PointAnalysis::SnLife},
                                      {"cgf", PointAnalysis::CgFailure},
                                      {"cgt", PointAnalysis::CgLife}};

std::string tableOf(std::string_view list) { return std::string(list.substr(0, 3)); }
std::string namesOf(std::string_view list) { return tableOf(list) + "*"; }

bool isInList(std::string_view list, int name) {
  if (list.ends_with("all")) return true;
  const int owner = DENOWN(name);
  if (list.ends_with("cal")) return calibrations.of(owner) != noRecord;
  if (list.ends_with("rep")) return isRepaired(owner);
  const auto results = std::ranges::find(resultLists, list.substr(3), &ResultList::ending);
  return results != std::end(resultLists) &&
         PIEXOB(ModelObject::Result, analysisName(DENAME(name).text, results->analysis));
}

}  // namespace

std::vector<std::string> FAPLST(std::string_view list) {
  const std::string routine = tableOf(list) + "LST";
  KRVTRL(Trace::Call, routine, list);
  std::vector<std::string> names;
  for (const int name : DENILS("*", namesOf(list))) {
    if (isInList(list, name)) names.push_back(DENAME(name).text);
  }
  KRVTRL(Trace::Exit, routine, list, names);
  return names;
}

bool hasOwners(std::string_view list) {
  if (list.ends_with("all") || DSNREC(Table(tableOf(list))) == 0) {
    return DSNREC(Table(tableOf(list))) > 0;
  }
  if (list.ends_with("cal") && DSNREC(Table("CGC")) == 0) return false;
  const bool isOfResults = !list.ends_with("cal") && !list.ends_with("rep");
  if (isOfResults && PIGENO(ModelObject::Result) == 0) return false;
  const std::string names = namesOf(list);
  for (int name = DENAME(NameAction::Find, "*", names); name != noRecord;
       name = DENAME(NameAction::Next, "*", names, name)) {
    if (isInList(list, name)) return true;
  }
  return false;
}

std::string ownerInList(std::string_view list, std::string_view name) {
  const int found = DENAME(NameAction::Find, name, namesOf(list));
  return found != noRecord && isInList(list, found) ? DENAME(found).text : "";
}

}  // namespace korvelt
