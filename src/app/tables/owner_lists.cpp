#include "app/tables/owner_lists.h"

#include <algorithm>
#include <map>

#include "app/common/table_trace.h"
#include "app/tables/calibrations.h"
#include "app/tables/fatigue_points.h"
#include "app/tables/repairs.h"
#include "database/names.h"
#include "engine/basis/finding.h"
#include "engine/results/result_names.h"

namespace korvelt {
namespace {

struct ResultList {
  std::string_view ending;
  PointAnalysis analysis;
  std::string_view inName;  // what the names of its results hold, however long the owner's is
};
constexpr ResultList resultLists[] = {{"snf", PointAnalysis::SnFailure, "-SNF"},
                                      {"snt", PointAnalysis::SnLife, "-SNL"},
                                      {"cgf", PointAnalysis::CgFailure, "-CGF"},
                                      {"cgt", PointAnalysis::CgLife, "-CGL"}};
const ResultList* resultListOf(std::string_view list) {
  const auto found = std::ranges::find(resultLists, list.substr(3), &ResultList::ending);
  return found == std::end(resultLists) ? nullptr : found;
}

std::string tableOf(std::string_view list) { return std::string(list.substr(0, 3)); }
std::string namesOf(std::string_view list) { return tableOf(list) + "*"; }

bool isInList(std::string_view list, OwnerRecord owner) {
  if (list.ends_with("all")) return true;
  if (list.ends_with("cal")) return recordOf<calibrations>(owner) != noRecord;
  if (list.ends_with("rep")) return isRepaired(Record<inspections>(owner));
  const ResultList* results = resultListOf(list);
  return results != nullptr &&
         PIEXOB(ModelObject::Result, analysisName(ownerName(owner), results->analysis));
}

}  // namespace

std::vector<std::string> FAPLST(std::string_view list) {
  const std::string routine = tableOf(list) + "LST";
  KRVTRL(Trace::Call, routine, list);
  std::vector<std::string> names;
  for (const int name : DENILS("*", namesOf(list)))
    if (isInList(list, OwnerRecord(DENOWN(name)))) names.push_back(DENAME(name).text);
  KRVTRL(Trace::Exit, routine, list, names);
  return names;
}

bool hasOwners(std::string_view list) {
  const Table owners(tableOf(list));
  if (list.ends_with("all") || DSNREC(owners) == 0) return DSNREC(owners) > 0;
  if (list.ends_with("cal") && DSNREC(Table("CGC")) == 0) return false;
  const ResultList* results = resultListOf(list);
  if (results != nullptr && !isInResultNames(results->inName)) return false;

  // The one that was found last is mostly still there, and may be far from the first.
  static std::map<std::string, int, std::less<>> foundLast;
  int& found = foundLast.try_emplace(std::string(list), noRecord).first->second;
  if (DSRECX(found, owners) && isInList(list, OwnerRecord(found))) return true;
  found = noRecord;
  for (const int owner : recordsOf(owners))
    if (isInList(list, OwnerRecord(owner))) return found = owner, true;
  return false;
}

std::string ownerInList(std::string_view list, std::string_view name) {
  const int found = DENAME(NameAction::Find, name, namesOf(list));
  return found != noRecord && isInList(list, OwnerRecord(DENOWN(found))) ? DENAME(found).text : "";
}

}  // namespace korvelt
