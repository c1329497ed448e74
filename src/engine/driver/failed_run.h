#pragma once

#include <string>

#include "database/model_changes.h"
#include "database/records.h"
#include "engine/basis/finding.h"

namespace korvelt {

// Stands around the runs of a command. One whose method failed has put a result without values in
// the place of the last one: that stays, although the command fails.
class FailedRunStands {
 public:
  FailedRunStands() : before_(last()) {}
  ~FailedRunStands() {
    if (last() != before_) keepChanges();
  }
  FailedRunStands(const FailedRunStands&) = delete;
  FailedRunStands& operator=(const FailedRunStands&) = delete;

 private:
  static int last() { return PDFIRE(ModelObject::Result, PIGEDT("RESULT NAME")); }

  const int before_;
};

}  // namespace korvelt
