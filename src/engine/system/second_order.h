// SORM: what the curvature of the limit states changes in the probability that their planes give.
#pragma once

#include "engine/system/cut_set.h"
#include "numerics/matrix.h"

namespace korvelt {

// ln(P second order / P first order) at the design point v of an intersection, or of densities
// where there are equalities. `active` are the constraints that hold the point, equalities first;
// column k of `gradients` is the gradient of the k-th, already turned round for a complement. Beta
// is the distance of v from the origin, negative when the origin lies in the failure domain.
// The method is that of the options. Failed: a message has said why.
Status YAPPSW(Analysis& analysis, std::span<const CutSets::Member> active, Numbers v, double beta,
              const Matrix& gradients, double& logCorrection);

}  // namespace korvelt
