#pragma once

#include <string>
#include <string_view>

#include "base/messages.h"
#include "engine/driver/run.h"
#include "engine/results/result_parts.h"

namespace korvelt {

// Makes a stored result the current one while it lives. It is false when there is no such result.
class SelectedResult {
 public:
  explicit SelectedResult(std::string_view name) : before_(currentResult()) {
    const HiddenMessages quiet(2);
    isThere_ = PIEXOB(ModelObject::Result, name) && PISECR(SelectFor::Temporary, name) == 0;
  }
  ~SelectedResult() {
    const HiddenMessages quiet(2);
    if (before_ != currentResult()) (void)PISECR(SelectFor::Temporary, before_);
  }
  SelectedResult(const SelectedResult&) = delete;
  SelectedResult& operator=(const SelectedResult&) = delete;

  explicit operator bool() const { return isThere_; }

 private:
  std::string before_;
  bool isThere_ = false;
};

}  // namespace korvelt
