#include <gtest/gtest.h>

#include <cmath>

#include "base/messages.h"
#include "distributions/distribution.h"

namespace korvelt {
namespace {

struct MomentCase {
  const char* what;
  int family, sequence;
  std::vector<double> input;
  int extreme;
  double mean, deviation, skewness, kurtosis, median;
};

TEST(Moments, OfExtremesAndOfFamiliesWithoutFormulas) {
  // F = 3 x^2 - 2 x^3, a parabola as density.
  std::vector<double> parabola{0, 1, 9};
  for (int i = 1; i <= 9; ++i) parabola.push_back(0.1 * i);
  for (int i = 1; i <= 9; ++i) parabola.push_back(0.01 * i * i * (3 - 0.2 * i));
  for (int i = 1; i <= 9; ++i) parabola.push_back(1);
  parabola.insert(parabola.end(), {6, 0, 1, 0, 0, 0, 0, 0, 1});
  const MomentCase cases[] = {
      {"normal", family::normal, sequence::meanDeviation, {2, 3}, 0, 2, 3, 0, 3, 2},
      {"largest of two",
       family::normal,
       sequence::meanDeviation,
       {0, 1},
       2,
       0.5641895835477563,
       0.8256452711765563,
       0.13694876731165,
       3.06174431541933,
       0.5449521356173604},
      {"smallest of two, far from 0",
       family::normal,
       sequence::meanDeviation,
       {1000, 1},
       -2,
       1000 - 0.5641895835477563,
       0.8256452711765563,
       -0.13694876731165,
       3.06174431541933,
       1000 - 0.5449521356173604},
      {"narrow and far from 0",
       family::normal,
       sequence::meanDeviation,
       {1e5, 1e-3},
       2,
       1e5 + 0.5641895835477563e-3,
       0.8256452711765563e-3,
       0.13694876731165,
       3.06174431541933,
       1e5 + 0.5449521356173604e-3},
      {"largest of many counts, nearly always 1",
       family::poisson,
       sequence::mean,
       {0.01},
       1000,
       1.04857622839,
       0.21596261856,
       4.23578144586,
       19.3324795515,
       1},
      {"largest of two, nearly always at the bound",
       family::chiSquare,
       sequence::degreesLow,
       {0.05, 0},
       2,
       0.0983447478051,
       0.440854035901,
       8.9931671451,
       124.564961297,
       1.09287778986e-6},
      {"spline", family::spline, sequence::splineInput, parabola, 0, 0.5, std::sqrt(0.05), 0,
       15.0 / 7, 0.5},
      {"spline with next to no density in the middle",
       family::spline,
       sequence::splineInput,
       {0, 1, 3, 0.25, 0.5, 0.75, 0.45, 0.55, 0.6, 1, 1, 1, 5, 0, 1, 0, 0, 1, 1, 0, 0},
       0,
       0.472930354814,
       0.37969550929,
       0.139584669109,
       1.24544679913,
       0.320045198927},
  };
  for (const MomentCase& c : cases) {
    SCOPED_TRACE(c.what);
    Distribution variable;
    DISATR(variable, c.extreme);
    ASSERT_EQ(DISPAR(c.family, c.sequence, c.input, variable), Status::Ok);
    const double expected[] = {c.mean, c.deviation, c.skewness, c.kurtosis, c.median};
    for (const Moment moment :
         {Moment::Median, Moment::Kurtosis, Moment::Skewness, Moment::Deviation, Moment::Mean}) {
      const double right = expected[static_cast<int>(moment)];
      double value = 0;
      ASSERT_EQ(DISMOM(variable, moment, value), Status::Ok) << static_cast<int>(moment);
      EXPECT_NEAR(value, right, 1e-8 * std::max(1.0, std::abs(right))) << static_cast<int>(moment);
    }
  }
}

}  // namespace
}  // namespace korvelt
