// Reports of objects by their names.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/messages.h"
#include "base/status.h"
#include "engine/basis/finding.h"

namespace korvelt {

// Prints each of these objects with `report`, which has goesOn(), print(name) and finish(). Fails
// when one does not exist; each is told with `missing` before its name.
template <class Report>
Status printNamed(ModelObject kind, const std::vector<std::string>& names, std::string_view missing,
                  Report& report) {
  bool areFound = true;
  for (const std::string& name : names) {
    if (!report.goesOn()) break;
    if (PIEXOB(kind, name)) {
      report.print(name);
      continue;
    }
    say(Level::Note, missing, name);
    areFound = false;
  }
  const Status status = report.finish();
  return areFound ? status : Status::Failed;
}

}  // namespace korvelt
