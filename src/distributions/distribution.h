// Distributions of random variables: made once from what the user gives, then only computed with.
//
//   Distribution load;
//   const std::array input{40.0, 0.3, 0.0};
//   double x = 0;
//   if (DISPAR(family::weibull, sequence::meanCoVLow, input, load) != Status::Ok ||
//       DISVTZ(load, 1.5, x) != Status::Ok)
//     return Status::Failed;
//
// z is always the standard normal fractile of a value x: F(x) = Phi(z), where F is the distribution
// function of the variable and Phi the standard normal one. The routines are named from the result
// to the source: VTZ gives the value from z, ZTV z from the value.
//
// Results are untouched on failure. A failure explains itself by messages unless the caller passes
// Report::Off.
//
// Behind this header: distribution.cpp makes distributions, conversions.cpp goes between x, z and
// probability, density.cpp, moments.cpp and derivatives.cpp do what they say. What differs from
// family to family is in families.h.
#pragma once

#include <array>
#include <optional>
#include <span>

#include "base/status.h"
#include "distributions/numbers.h"
#include "distributions/standard_normal.h"
#include "distributions/value_list.h"

namespace korvelt {

struct FamilyRoutines;

enum class Report { Off, On };

enum class Moment { Mean, Deviation, Skewness, Kurtosis, Median };

// One random variable's distribution, or the joint one of a Multi-Normal variable. Cheap to copy.
class Distribution {
 public:
  // A number of `family`; 0 as long as DISPAR has not made this distribution.
  int family() const { return family_; }
  // 1, and the number of coordinates for the Multi-Normal family.
  int dimension() const { return dimension_; }
  // The input sequence and its values as they were given to DISPAR.
  int sequence() const { return sequence_; }
  std::span<const double> input() const { return input_; }
  // The computation parameters: the values of the one sequence in which the family computes.
  std::span<const double> parameters() const { return parameters_; }
  // n > 1: the variable is the largest of n independent values; n < -1: the smallest of |n|.
  int extreme() const { return extreme_; }

  // For the routines of this folder: the family's row, and the moments that were computed before.
  const FamilyRoutines& routines() const { return *routines_; }
  std::optional<double>& knownMoment(Moment moment) const {
    return moments_[static_cast<int>(moment)];
  }

 private:
  friend Status DISPAR(int family, int sequence, std::span<const double> input,
                       Distribution& distribution, Report report);
  friend void DISATR(Distribution& distribution, int extreme);

  int family_ = 0;
  int dimension_ = 1;
  int sequence_ = 0;
  int extreme_ = 0;
  const FamilyRoutines* routines_ = nullptr;
  ValueList input_;
  ValueList parameters_;
  mutable std::array<std::optional<double>, 5> moments_;
};

// Makes `distribution` from the values of an input sequence of the family; this is where parameters
// are checked. What DISATR has set stays.
Status DISPAR(int family, int sequence, std::span<const double> input, Distribution& distribution,
              Report report = Report::On);

// Makes the variable the largest (n > 1) or the smallest (n < -1) of |n| independent values of its
// distribution; 0 takes that away.
void DISATR(Distribution& distribution, int extreme);

// The value x at the standard normal fractile z.
Status DISVTZ(const Distribution& distribution, double z, double& x, Report report = Report::On);
// The same for any dimension: one x for each z.
Status DISVTZ(const Distribution& distribution, std::span<const double> z, std::span<double> x,
              Report report = Report::On);

// The standard normal fractile z of the value x.
Status DISZTV(const Distribution& distribution, double x, double& z, Report report = Report::On);
// The same for any dimension. Where `given` is 1, z is given and x is computed; elsewhere x is
// given and z is computed. Coordinates are taken in order, each on condition of those before it.
Status DISZTV(const Distribution& distribution, std::span<double> x, std::span<const int> given,
              std::span<double> z, Report report = Report::On);

// The value x that is not exceeded with this probability.
Status DISPTZ(const Distribution& distribution, double probability, double& x);

// Density and distribution function at x; for the discrete families the density is the mass at x.
Status DISDDI(const Distribution& distribution, DensityMode mode, double x, DensityResult& result,
              Report report = Report::On);

// Mean, standard deviation, skewness, kurtosis (3 for a normal variable) or median. Computed once
// for each distribution. Not every moment exists.
Status DISMOM(const Distribution& distribution, Moment moment, double& value);
// The means of all coordinates.
Status DISMOM(const Distribution& distribution, std::span<double> means);

// dx/dz at a z and the x that belongs to it.
Status DISZVP(const Distribution& distribution, double z, double x, double& dxdz);
// Derivatives for any dimension n, stored by columns: dxdz[j + i n] = dx(j)/dz(i), and column k of
// dxdp the derivatives to the input value `positions[k]` (the first is 1) at fixed z. What is not
// wanted is empty; after a failure the rest may be filled in part.
Status DISZVP(const Distribution& distribution, std::span<const double> z,
              std::span<const double> x, std::span<double> dxdz, std::span<const int> positions,
              std::span<double> dxdp);

}  // namespace korvelt
