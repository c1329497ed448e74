// What inspections have observed, as events of the engine. They update the reliability of a point:
// it has failed by a later time, on the condition that everything was seen as it was.
#pragma once

#include <string>

#include "app/tables/app_table.h"
#include "base/status.h"

namespace korvelt {

// Creates or updates the event of all observations at an inspection and those before it. Of more
// than `most` the latest ones count; 0: all. `event` is blank when nothing was observed. Failed
// after a recorded error.
Status ISPPRB(Record<inspections>, int most, std::string& event);

}  // namespace korvelt
