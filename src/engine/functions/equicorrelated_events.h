#pragma once

namespace korvelt {

// The reliability index of "at least one of n events occurs", when each has the index beta and all
// pairs the correlation rho, from 0 to 1. n need not be whole.
double equicorrelatedUnion(double n, double beta, double rho);

}  // namespace korvelt
