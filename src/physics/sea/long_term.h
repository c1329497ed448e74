// The long-term stress ranges at a fatigue point in the sea: a sum of Rayleigh distributions, one
// for each sea state, weighted with its probability and its number of cycles.
//
//   LongTermStress sea;
//   if (sea.load(climate, transfer) != 0) ...          // once, when an analysis begins
//   SeaFactors factors = ...;                          // new for every value
//   if (sea.LSVLTF(factors, curve, damage) != 0) ...
//
// The object keeps what the next value may need again. That never changes a value.
#pragma once

#include "physics/kept.h"
#include "physics/sea/sea_response.h"
#include "physics/sn/sn_damage.h"

namespace korvelt {

struct LongTermExceedance {
  double probability = 0;      // that a stress range is larger
  double cyclesPerSecond = 0;  // mean up-crossing rate
};

class LongTermStress {
 public:
  // Takes the sea and the transfer functions of a point: `transfer` has a response for each wave
  // direction of the climate. Returns 0; -1, with message lines, when something does not fit; the
  // object then holds nothing.
  [[nodiscard]] int load(WaveClimate climate, StressTransfer transfer);

  // The three below return 0; 1 when no sea state causes any stress; -1 when the stresses cannot be
  // computed. Both leave message lines.

  // How often a stress range exceeds `range`.
  [[nodiscard]] int LSVLTP(const SeaFactors& factors, double range, LongTermExceedance& exceedance);

  // The mean damage of a cycle and the number of cycles.
  [[nodiscard]] int LSVLTF(const SeaFactors& factors, const SnCurve& curve, FatigueDamage& damage);

  // The value of "KRV-StresFit": ln P(range > fractile) - ln(1 - probability), which is 0 at the
  // fractile of that probability and finite everywhere.
  [[nodiscard]] int LSVLTS(const SeaFactors& factors, double probability, double fractile,
                           double& value);

 private:
  struct DamageKey {
    long stresses;  // their revision
    SnCurve curve;
    bool operator==(const DamageKey&) const = default;
  };

  SeaResponse response_;
  Kept<DamageKey, double> damage_;  // per second
};

}  // namespace korvelt
