// Integral functions of the model: a function of one coordinate, integrated over one or more of its
// arguments. The others are numbers, or arguments of the integral, and so are the bounds.
//
//   // F(A) = integral of t**2 from 0 to A
//   IntegralFunction square{{"F", "", {{"A", ""}}}, "Square", {"INTEGRATOR"}, "0", "A"};
//   if (PICRIF(square) != Status::Ok) return;
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/functions/defined_functions.h"
#include "engine/functions/definition.h"

namespace korvelt {

struct IntegralFunction : FunctionHeading {
  std::string integrand;
  std::vector<std::string> values;  // of its arguments: a number, the name of an argument of the
                                    // integral, or "INTEGRATOR"
  std::string lower, upper;         // a number or the name of an argument
  std::string method = "Romberg";   // or "Simpson", "Trapezoidal"
  double tolerance = 1e-6;          // relative
};

// Creates an integral function, or changes one. When one fails, the model is as before.
Status PICRIF(const IntegralFunction& function);
Status PICHIF(const IntegralFunction& function);

// Reads it back.
Status PIGEIN(std::string_view name, IntegralFunction& function);

// What an integralRecord says; the integrand in it is not set. Returns the functionRecord of the
// integrand, or noRecord when that, or part of the definition, is gone.
int PIGEIF(int integral, IntegralRule& rule);

// Computes an integral.
std::unique_ptr<Function> integralFunction(const IntegralRule& rule,
                                           std::shared_ptr<Function> integrand);

}  // namespace korvelt
