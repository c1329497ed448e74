#include "ui/expressions/functions.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "distributions/standard_normal.h"
#include "numerics/incomplete_gamma.h"
#include "ui/expressions/random_numbers.h"

namespace korvelt {
namespace {

constexpr std::size_t anyNumber = std::numeric_limits<std::size_t>::max();

double randomInteger(double largest) {
  return largest < 1 ? -1 : 1 + std::floor(nextRandomNumber() * std::trunc(largest));
}

double setSeed(double seed) {
  constexpr double words = 4294967296;
  seedRandomNumbers(static_cast<unsigned>(static_cast<long long>(std::fmod(seed, words))));
  return 0;
}

double normalDensity(double z) {
  DensityResult result;
  (void)DISNOR(DensityMode::Density, z, result);
  return result.density;
}

double normalFractile(double probability) {
  double z = std::numeric_limits<double>::quiet_NaN();
  (void)DISNIP(probability, z);
  return z;
}

// The integral of t^(a-1) exp(-t) from x to infinity. Below 0 it exists for whole a:
// (a-1)! exp(-x) (1 + x + x^2/2! + ... + x^(a-1)/(a-1)!).
double upperGamma(double a, double x) {
  if (x >= 0) return DGAMIC(a, x);
  const double factorial = std::tgamma(a);
  if (std::isinf(factorial)) return factorial;
  double term = 1;
  double sum = 0;
  for (int k = 1; k <= a; ++k) {
    sum += term;
    term *= x / k;
  }
  return factorial * std::exp(-x) * sum;
}

constexpr auto notNegative = [](Arguments x) { return x[0] >= 0; };
constexpr auto positive = [](Arguments x) { return x[0] > 0; };
constexpr auto withinOne = [](Arguments x) { return std::fabs(x[0]) <= 1; };
constexpr auto positiveDeviation = [](Arguments x) { return x[2] > 0; };

constexpr BuiltIn functions[] = {
    {"abs", "abs(x) : absolute value of x", 1, 1, [](Arguments x) { return std::fabs(x[0]); }},
    {"acos", "acos(x) : arccosinus function for x in [-1,1], returning radians", 1, 1,
     [](Arguments x) { return std::acos(x[0]); }, withinOne},
    {"asin", "asin(x) : arcsinus function for x in [-1,1], returning radians", 1, 1,
     [](Arguments x) { return std::asin(x[0]); }, withinOne},
    {"atan", "atan(x) : arctangens function, returning radians", 1, 1,
     [](Arguments x) { return std::atan(x[0]); }},
    {"cos", "cos(x) : cosinus function at x radians", 1, 1,
     [](Arguments x) { return std::cos(x[0]); }},
    {"exp", "exp(x) : exponential function (or use e**x)", 1, 1,
     [](Arguments x) { return std::exp(x[0]); }},
    {"frac", "frac(x) : decimal fraction", 1, 1,
     [](Arguments x) { return x[0] - std::floor(x[0]); }},
    {"gamma", "gamma(x) : Gamma function", 1, 1, [](Arguments x) { return std::tgamma(x[0]); },
     notNegative},
    {"ingamma", "ingamma(a,x) : Complem. incomplete gamma fct.. gamma(a) = ingamma(a,0)", 2, 2,
     [](Arguments x) { return upperGamma(x[0], x[1]); },
     [](Arguments x) {
       return x[0] >= 0 && (x[1] >= 0 || (x[0] >= 1 && x[0] == std::floor(x[0])));
     }},
    {"int", "int(x) : integer part", 1, 1, [](Arguments x) { return std::trunc(x[0]); }},
    {"irnd", "irnd(x) : random integer from 1 to (integer) x", 1, 1,
     [](Arguments x) { return randomInteger(x[0]); }},
    {"log", "log(x) : natural logarithm", 1, 1, [](Arguments x) { return std::log(x[0]); },
     positive},
    {"log10", "log10(x) : logarithm with base 10", 1, 1,
     [](Arguments x) { return std::log10(x[0]); }, positive},
    {"max", "max(x1,x2,...) : the maximum of one or more values", 1, anyNumber,
     [](Arguments x) { return *std::max_element(x.begin(), x.end()); }},
    {"min", "min(x1,x2,...) : the minimum of one or more values", 1, anyNumber,
     [](Arguments x) { return *std::min_element(x.begin(), x.end()); }},
    {"mod", "mod(x1,x2) : x1 modulus x2 = x1 - int(x1/x2) * x2", 2, 2,
     [](Arguments x) { return x[0] - std::trunc(x[0] / x[1]) * x[1]; },
     [](Arguments x) { return x[1] != 0; }},
    {"normaldens", "normaldens(x,mean,stdv) : Density function for Normal distribution", 3, 3,
     [](Arguments x) { return normalDensity((x[0] - x[1]) / x[2]) / x[2]; }, positiveDeviation},
    {"normaldist", "normaldist(x,mean,stdv) : Distribution function for Normal distribution", 3, 3,
     [](Arguments x) { return normalProbability((x[0] - x[1]) / x[2]); }, positiveDeviation},
    {"normalinv", "normalinv(prob,mean,stdv) : Fractile in normal distribution", 3, 3,
     [](Arguments x) { return x[1] + x[2] * normalFractile(x[0]); },
     [](Arguments x) { return hasFractile(x[0]) && positiveDeviation(x); }},
    {"rand", "rand() : random number between 0 and 1", 0, 0,
     [](Arguments) { return nextRandomNumber(); }},
    {"sin", "sin(x) : sinus function at x radians", 1, 1,
     [](Arguments x) { return std::sin(x[0]); }},
    {"stdnormdens", "stdnormdens(x) : Standard normal density function", 1, 1,
     [](Arguments x) { return normalDensity(x[0]); }},
    {"stdnormdist", "stdnormdist(x) : Standard normal distribution function", 1, 1,
     [](Arguments x) { return normalProbability(x[0]); }},
    {"stdnorminv", "stdnorminv(prob) : Fractile in standard normal distribution", 1, 1,
     [](Arguments x) { return normalFractile(x[0]); },
     [](Arguments x) { return hasFractile(x[0]); }},
    {"sqrt", "sqrt(x) : square root", 1, 1, [](Arguments x) { return std::sqrt(x[0]); },
     notNegative},
    {"tan", "tan(x) : tangens function at x radians", 1, 1,
     [](Arguments x) { return std::tan(x[0]); }},
};

constexpr BuiltIn procedures[] = {
    {"setseed", "setseed(x) : set seed for random generator to x", 1, 1,
     [](Arguments x) { return setSeed(x[0]); }, [](Arguments x) { return std::isfinite(x[0]); }},
};

}  // namespace

std::span<const BuiltIn> builtInFunctions() { return functions; }
std::span<const BuiltIn> builtInProcedures() { return procedures; }

}  // namespace korvelt
