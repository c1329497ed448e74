#include "frame/model/result_cases.h"

#include "database/settings.h"
#include "frame/model/tables.h"

namespace korvelt {

ResultCase readResultCase(int record) {
  const InDirectory first(DASDIR());
  return {
      get(record, frame::resultCases.name),         get(record, frame::resultCases.file),
      get(record, frame::resultCases.number),       get(record, frame::resultCases.type),
      get(record, frame::resultCases.complex),      get(record, frame::resultCases.basicCases),
      get(record, frame::resultCases.basicFactors), get(record, frame::resultCases.basicPhases)};
}

std::vector<int> resultCasesOfFrame() {
  const InDirectory first(DASDIR());
  std::vector<int> all;
  if (!frame::resultCases.exists()) return all;
  for (const int each : recordsOf(frame::resultCases)) all.push_back(each);
  return all;
}

}  // namespace korvelt
