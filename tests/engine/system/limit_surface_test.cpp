#include "engine/system/limit_surface.h"

#include <gtest/gtest.h>

#include "engine/hand_written_model.h"

namespace korvelt {
namespace {

// X + exp(13 X - 44) > 3, which bends sharply behind its limit: the slope from there to the medians
// is a thousand times too steep.
TEST(LimitSurface, IsCrossedBesideASharpBend) {
  HandWrittenModel written;
  const int x = written.distributed("X", family::normal, sequence::meanDeviation, {0.0, 1.0});
  const int power = written.computed("Power", "Linear-Comb", {13.0, of(x), -44.0, 1.0});
  const int steep = written.computed("Steep", "Exp", {of(power)});
  written.event(written.computed("Z", "Sum", {of(x), of(steep)}), EventRelation::Greater, 3);
  written.finish();
  AnalysisModel model = written.model;
  model.analysed.sets = {{{{0}}, model.subproblems[0].order}};
  Analysis analysis(std::move(model), {});
  ASSERT_EQ(analysis.system().initialise(), Status::Ok);

  const ParallelLines lines{.along = {1}, .across = {0}, .aside = {0}};
  for (const double guess : {0.0, 2.9, 4.0, 5.0}) {
    LimitSurface::Crossing crossing{guess, -1};
    ASSERT_EQ(LimitSurface({0}, -1).cross(analysis.system(), lines, {}, 0, crossing), Status::Ok);
    EXPECT_NEAR(crossing.place, 2.9938, 0.01) << guess;
  }
}

}  // namespace
}  // namespace korvelt
