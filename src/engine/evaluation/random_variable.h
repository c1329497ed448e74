// Variables with one standard normal coordinate: of the distribution library, or generated. A
// correlated one is a member of a group, which gives it a fractile u instead of its place in V.
#pragma once

#include <optional>

#include "engine/evaluation/evaluated_variable.h"

namespace korvelt {

class RandomVariable : public EvaluatedVariable {
 public:
  using EvaluatedVariable::EvaluatedVariable;

  // The value at a fractile, and back.
  virtual Status valueAt(double u, double& z) = 0;
  virtual Status fractileOf(double z, double& u) = 0;
  virtual std::optional<double> mean() { return std::nullopt; }

  // Derivatives at a fractile and the value that belongs to it.
  virtual Status slope(double u, double z, double& dzdu) = 0;
  virtual Status slopes(double u, double z, std::span<const int> numbers, std::span<double> dz) = 0;

  // Its distribution in the library; a generated one has none.
  virtual const Distribution* distribution() const { return nullptr; }

  // What it is known by: u, or its value.
  Status place(Anchor anchor, double& u, double& z);

  // By how much the value moves when u makes the step of a difference.
  virtual double incrementAt(double u, double z);

  // ---- Where it is not correlated

  Status evaluate() override;
  Status place(std::span<const Anchor> anchors) override;
  double increment(int) override { return incrementAt(v()[0], z()[0]); }

 protected:
  Status computeByV(Matrix& dz) override { return slope(v()[0], z()[0], dz(0, 0)); }
  Status computeByInputs(std::span<const int> numbers, Matrix& dz) override {
    return slopes(v()[0], z()[0], numbers, dz.elements());
  }
};

}  // namespace korvelt
