#include "base/fatal_end.h"

#include "base/end_process.h"
#include "base/hooks.h"
#include "base/stop.h"

namespace korvelt {

void fatalEnd() {
  hooks().emergencyEnd();
  WALK();
  endProcess(1);
}

}  // namespace korvelt
