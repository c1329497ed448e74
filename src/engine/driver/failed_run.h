#pragma once

#include "database/model_changes.h"
#include "engine/results/result_parts.h"

namespace korvelt {

// Stands around the runs of a command. What they have stored stays, although the command fails: a
// run whose method failed has put a result without values in the place of the last one.
class FailedRunStands {
 public:
  FailedRunStands() : before_(countOfStoredResults()) {}
  ~FailedRunStands() {
    if (countOfStoredResults() != before_) keepChanges();
  }
  FailedRunStands(const FailedRunStands&) = delete;
  FailedRunStands& operator=(const FailedRunStands&) = delete;

 private:
  const int before_;
};

}  // namespace korvelt
