// How reliable a fatigue point is against crack growth, after what its inspections have seen: one
// index for one time. The planning of inspections asks for many.
#pragma once

#include <optional>
#include <string>

#include "app/common/time_points.h"
#include "app/tables/inspection_plans.h"

namespace korvelt {

class UpdatedReliability {
 public:
  // `probability` tells what counts: not to fail until a time, or within a year from then.
  UpdatedReliability(int point, Probability probability, const PlanSettings& settings)
      : point_(point), probability_(probability), settings_(settings) {}

  // Makes the model with everything that was seen up to an inspection; noRecord: nothing. 1 after a
  // recorded error.
  [[nodiscard]] int follow(int inspection);

  // The index at a time. Nothing, with message lines, when the analysis fails or is interrupted.
  std::optional<double> at(double time);
  bool wasInterrupted() const { return wasInterrupted_; }

 private:
  std::optional<double> analyse(double time);
  void tell(double time, double beta) const;

  const int point_;
  const Probability probability_;
  const PlanSettings& settings_;
  std::string failure_, observed_;  // events; the second may be blank
  std::size_t inspections_ = 0;     // that are followed
  bool wasInterrupted_ = false;
};

}  // namespace korvelt
