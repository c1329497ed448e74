#pragma once

#include <type_traits>
#include <utility>

#include "base/status.h"

namespace korvelt {

// What one stage of a computation keeps from value to value: its result, for the inputs that it had
// last. An analysis changes a few numbers at a time, and most stages need not be done again.
//
//   Kept<SpectrumInputs, Moments> moments;
//   const Moments* m = moments.of(inputs, [&](Moments& made) { return integrate(inputs, made); });
//   if (!m) return failed;
//
// `Key` holds every input that the result depends on, and compares them exactly.
template <typename Key, typename Value>
class Kept {
 public:
  // The result for `key`: the kept one, or what `compute` makes. It returns a status, or nothing
  // where it can't fail; after a failure there is no result and nothing is kept. The value that it
  // fills has its old content, so that its memory serves again: nothing of that may shine through.
  template <typename Compute>
  [[nodiscard]] const Value* of(const Key& key, Compute&& compute) {
    if (!filled_ || !(key_ == key)) {
      filled_ = false;
      if constexpr (std::is_void_v<std::invoke_result_t<Compute, Value&>>)
        std::forward<Compute>(compute)(value_);
      else if (std::forward<Compute>(compute)(value_) != Status::Ok)
        return nullptr;
      key_ = key;
      filled_ = true;
    }
    return &value_;
  }

  // The result that `of` gave last, which must not have been null.
  const Value& last() const { return value_; }

 private:
  bool filled_ = false;
  Key key_{};
  Value value_{};
};

}  // namespace korvelt
