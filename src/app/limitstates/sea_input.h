// The sea at a fatigue point and the stresses that it causes there: which scatter diagrams, stress
// coefficients and transfer functions a function uses, and the factors on them that may be
// uncertain.
#pragma once

#include "app/limitstates/inputs.h"
#include "app/tables/force_data.h"
#include "base/status.h"
#include "engine/functions/function.h"
#include "envfatigue/data/wave_climate.h"
#include "physics/sea/long_term.h"

namespace korvelt {

class SeaInput {
 public:
  // All functions with stress ranges have the options, whatever their stress type; only those that
  // compute with the sea have the arguments.
  enum class Arguments { Given, None };
  void declare(Inputs& in, Arguments arguments);

  // The long-term stresses, for the values of factors() that were read. At the first call of an
  // analysis the sea and the transfer functions are read from the model. nullptr, with message
  // lines, when that fails.
  LongTermStress* stress(CallReason reason);
  const SeaFactors& factors() const { return factors_; }

 private:
  void LSIWSS(Inputs& in, Arguments arguments);
  void LSIFSI(Inputs& in, Arguments arguments);
  Status load();
  Status readTransfer(std::vector<double>& directions, StressTransfer& transfer) const;

  std::vector<UsedStatistics> diagrams_;
  Record<forceData> forceData_;
  TransferInterpolation interpolation_ = TransferInterpolation::Linear;
  bool isStochastic_ = false;
  int linearisations_ = 0;

  SeaFactors factors_;
  LongTermStress stress_;
  bool isLoaded_ = false;
};

}  // namespace korvelt
