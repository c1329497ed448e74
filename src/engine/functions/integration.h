// Integrals of functions of one variable by halving the step until the result stands still.
#pragma once

#include "base/function_ref.h"
#include "engine/functions/definition.h"

namespace korvelt {

// Computes the integrand at t. Anything but Ok ends the integration.
using Integrand = FunctionRef<Status(double t, double& f)>;

// The integral from a to b, to a relative tolerance. There are 5 to 12 halvings, 33 to 4097 values;
// if they don't suffice, the trapezoidal rule gives what it has, and the others fail unless the
// integral vanishes against its integrand.
Status integrate(IntegralRule::Method method, double a, double b, double tolerance, Integrand f,
                 double& integral);

}  // namespace korvelt
