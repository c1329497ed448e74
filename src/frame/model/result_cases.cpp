#include "frame/model/result_cases.h"

#include "database/settings.h"
#include "frame/model/tables.h"

namespace korvelt {

ResultCase readResultCase(int record) {
  const InDirectory first(DASDIR());
  return {get(record, frame::caseName),     get(record, frame::caseFile),
          get(record, frame::caseNumber),   get(record, frame::caseType),
          get(record, frame::caseComplex),  get(record, frame::basicCases),
          get(record, frame::basicFactors), get(record, frame::basicPhases)};
}

std::vector<int> resultCasesOfFrame() {
  const InDirectory first(DASDIR());
  std::vector<int> all;
  if (!frame::resultCases.exists()) return all;
  for (const int each : recordsOf(frame::resultCases)) all.push_back(each);
  return all;
}

}  // namespace korvelt
