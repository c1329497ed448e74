#include "base/fatal_end.h"

#include "base/end_process.h"
#include "base/hooks.h"

namespace korvelt {

void fatalEnd() {
  hooks().emergencyEnd();
  endProcess(1);
}

}  // namespace korvelt
