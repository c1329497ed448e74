#include "engine/evaluation/random_variable.h"

namespace korvelt {

Status RandomVariable::evaluate() {
  if (const Status status = refreshOwn(); status != Status::Ok) return status;
  return valueAt(v()[0], z()[0]);
}

Status RandomVariable::place(std::span<const Anchor> anchors) {
  if (const Status status = refreshOwn(); status != Status::Ok) return status;
  return place(anchors[0], v()[0], z()[0]);
}

Status RandomVariable::place(Anchor anchor, double& u, double& z) {
  if (anchor == Anchor::Mean) {
    const std::optional<double> middle = mean();
    if (middle && fractileOf(*middle, u) == Status::Ok) {
      z = *middle;
      return Status::Ok;
    }
    u = 0;
  }
  return anchor == Anchor::Value ? fractileOf(z, u) : valueAt(u, z);
}

double RandomVariable::incrementAt(double u, double z) {
  double dzdu = 0;
  if (slope(u, z, dzdu) != Status::Ok) return 0;
  return dzdu * space_.search.differences.normal;
}

}  // namespace korvelt
