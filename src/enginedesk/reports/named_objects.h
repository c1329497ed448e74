// Reports of objects by their names.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/messages.h"
#include "engine/basis/finding.h"

namespace korvelt {

// Prints each of these objects with `report`, which has goesOn(), print(name) and finish(). Returns
// how many do not exist, each told with `missing` before its name, or the report's status.
template <class Report>
int printNamed(ModelObject kind, const std::vector<std::string>& names, std::string_view missing,
               Report& report) {
  int notFound = 0;
  for (const std::string& name : names) {
    if (!report.goesOn()) break;
    if (PIEXOB(kind, name)) {
      report.print(name);
      continue;
    }
    line(missing, name);
    MSGUSE(1);
    ++notFound;
  }
  const int status = report.finish();
  return status != 0 ? status : notFound;
}

}  // namespace korvelt
