// Sub-library "Prob-Logical": what the gates of a logical system make of the probabilities or of
// the reliability indices of independent events.
//
// Phi is the standard normal distribution function and phi its density; an event with the index
// beta has the probability Phi(-beta). Products of probabilities are sums of logarithms all the
// way, so that events of any rarity keep their digits.
#include <algorithm>
#include <cmath>

#include "base/text.h"
#include "distributions/standard_normal.h"
#include "engine/functions/built_in.h"
#include "engine/functions/equicorrelated_events.h"
#include "engine/functions/scalar_function.h"

namespace korvelt {
namespace {

// ---- Checks; each says what is wrong

bool setFault(std::string& fault, const char* name, const std::string& text, double value) {
  fault = std::string(name) + ":" + text;
  CSADDD(fault, 1, value);
  return false;
}

bool isProbability(double p) { return p >= 0 && p <= 1; }

bool areProbabilities(Numbers p, const char* name, std::string& fault) {
  const auto wrong = std::find_if_not(p.begin(), p.end(), isProbability);
  if (wrong == p.end()) return true;
  const std::string number = std::to_string(wrong - p.begin() + 1);
  return setFault(fault, name, "Illegal probability value (" + number + "):", *wrong);
}

// The number of equal events; a gate that compares them needs more than one.
bool isEventCount(double n, bool several, const char* name, std::string& fault) {
  if (n > (several ? 1 : 0)) return true;
  return setFault(
      fault, name,
      several ? "Number of events must be greater than 1:" : "Number of events must be positive:",
      n);
}

// ---- Individual probabilities

double all(Numbers p, int without = -1) {
  double product = 1;
  for (int k = 0; k < static_cast<int>(p.size()); ++k)
    if (k != without) product *= p[k];
  return product;
}

double logNone(Numbers p, int without = -1) {
  double logarithm = 0;
  for (int k = 0; k < static_cast<int>(p.size()); ++k)
    if (k != without) logarithm += std::log1p(-p[k]);
  return logarithm;
}
double none(Numbers p, int without = -1) { return std::exp(logNone(p, without)); }
double any(Numbers p) { return -std::expm1(logNone(p)); }

// ---- n equal probabilities: the arguments are n and p

struct EqualEvents {
  double n, p;
  double all() const { return std::pow(p, n); }
  double none() const { return std::exp(n * std::log1p(-p)); }
  double any() const { return -std::expm1(n * std::log1p(-p)); }

  // Derivatives by n (0) or p (1).
  double allSlope(int by) const { return by == 0 ? all() * std::log(p) : n * std::pow(p, n - 1); }
  double noneSlope(int by) const {
    return by == 0 ? none() * std::log1p(-p) : -n * std::exp((n - 1) * std::log1p(-p));
  }
};

template <bool several>
bool areEqualEvents(Numbers x, const char* name, std::string& fault) {
  if (!isProbability(x[1])) return setFault(fault, name, "Illegal probability value:", x[1]);
  return isEventCount(x[0], several, name, fault);
}

template <bool several>
bool haveSlopes(Numbers x, const char* name, std::string& fault) {
  if (!(x[1] > 0 && x[1] < 1))
    return setFault(fault, name, "Illegal probability value for differentiation:", x[1]);
  return isEventCount(x[0], several, name, fault);
}

// ---- Reliability indices, individual or n equal ones

// Logarithms of the probabilities that all events occur and that none does.
struct LogEvents {
  double all = 0, none = 0;
  explicit LogEvents(Numbers beta) {
    for (const double index : beta) {
      all += DISLNP(-index);
      none += DISLNP(index);
    }
  }
  LogEvents(double n, double beta) : all(n * DISLNP(-beta)), none(n * DISLNP(beta)) {}

  // Index of: all events occur; one or more do; some but not all do.
  double andIndex() const { return -DISLNI(all); }
  double orIndex() const { return DISLNI(none); }
  double unequalIndex() const {
    double sign = 1;
    return DISLNI(std::min(0.0, DISLSE(all, none, 1, 1, sign)));
  }

  // exp(logarithm) / phi(index), where either may be beyond the range of numbers.
  static double over(double logarithm, double index) {
    return std::exp(logarithm - logNormalDensity(index));
  }

  // The derivative of unequalIndex from those of `all` and `none`.
  double unequalSlope(double allSlope, double noneSlope) const {
    const double index = unequalIndex();
    return allSlope * over(all, index) + noneSlope * over(none, index);
  }
};

double unequalSlope(Numbers beta, int by) {
  return LogEvents(beta).unequalSlope(-DISMRT(-beta[by]), DISMRT(beta[by]));
}

double equalUnequalSlope(Numbers x, int by) {
  const double n = x[0], beta = x[1];
  return by == 0 ? LogEvents(n, beta).unequalSlope(DISLNP(-beta), DISLNP(beta))
                 : LogEvents(n, beta).unequalSlope(-n * DISMRT(-beta), n * DISMRT(beta));
}

// ---- Names of arguments

FunctionLabel probabilityLabel(int k) {
  return {"Prob-" + std::to_string(k), "Probability of event no. " + std::to_string(k)};
}
FunctionLabel indexLabel(int k) {
  return {"RelIn-" + std::to_string(k), "Reliability index of event no. " + std::to_string(k)};
}

SubLibrary makeLibrary() {
  const std::vector<FunctionLabel> equalProbabilities = {
      {"N-Events", "Number of independent events"}, {"Probability", "Probability of each event"}};
  const std::vector<FunctionLabel> equalIndices = {{"N", "Number of events"},
                                                   {"RelIn", "Reliability index of each event"}};
  std::vector<FunctionLabel> correlatedIndices = equalIndices;
  correlatedIndices.push_back({"Correlation", ""});

  return {
      "Prob-Logical",
      "Probability functions for logical systems",
      {scalarFunction("Prob-NOT", "NOT gate: Prob = 1-p", {{"Probability", "Probability of event"}},
                      {[](Numbers p, std::string& fault) {
                         return areProbabilities(p, "Prob-NOT", fault) ? 1 - p[0] : 0;
                       },
                       [](Numbers, int, std::string&) { return -1.0; }, noCurvature}),
       scalarFunction("Prob-AND", "AND gate: Prob = p1*p2*...*pn", probabilityLabel,
                      {[](Numbers p, std::string& fault) {
                         return areProbabilities(p, "Prob-AND", fault) ? all(p) : 0;
                       },
                       [](Numbers p, int by, std::string& fault) {
                         return areProbabilities(p, "Prob-AND", fault) ? all(p, by) : 0;
                       }}),
       scalarFunction("Prob-OR", "OR gate: Prob = 1-(1-p1)*(1-p2)*...*(1-pn)", probabilityLabel,
                      {[](Numbers p, std::string& fault) {
                         return areProbabilities(p, "Prob-OR", fault) ? any(p) : 0;
                       },
                       [](Numbers p, int by, std::string& fault) {
                         return areProbabilities(p, "Prob-OR", fault) ? none(p, by) : 0;
                       }}),
       scalarFunction("Prob-NEQV", "NEQV gate: Prob = 1-(1-p1)*...*(1-pn)-p1*...*pn",
                      probabilityLabel,
                      {[](Numbers p, std::string& fault) {
                         return areProbabilities(p, "Prob-NEQV", fault) ? any(p) - all(p) : 0;
                       },
                       [](Numbers p, int by, std::string& fault) {
                         if (!areProbabilities(p, "Prob-NEQV", fault)) return 0.0;
                         return none(p, by) - all(p, by);
                       }}),
       scalarFunction("Prob-EQV", "EQV gate: Prob=(1-p1)*...*(1-pn)+p1*...*pn", probabilityLabel,
                      {[](Numbers p, std::string& fault) {
                         return areProbabilities(p, "Prob-EQV", fault) ? none(p) + all(p) : 0;
                       },
                       [](Numbers p, int by, std::string& fault) {
                         if (!areProbabilities(p, "Prob-EQV", fault)) return 0.0;
                         return all(p, by) - none(p, by);
                       }}),

       scalarFunction("EqProb-AND", "AND gate: Prob = p**n", equalProbabilities,
                      {[](Numbers x, std::string& fault) {
                         if (!areEqualEvents<false>(x, "EqProb-AND", fault)) return 0.0;
                         return EqualEvents{x[0], x[1]}.all();
                       },
                       [](Numbers x, int by, std::string& fault) {
                         if (!haveSlopes<false>(x, "EqProb-AND", fault)) return 0.0;
                         return EqualEvents{x[0], x[1]}.allSlope(by);
                       }}),
       scalarFunction("EqProb-OR", "OR gate: Prob = 1-(1-p)**n", equalProbabilities,
                      {[](Numbers x, std::string& fault) {
                         if (!areEqualEvents<false>(x, "EqProb-OR", fault)) return 0.0;
                         return EqualEvents{x[0], x[1]}.any();
                       },
                       [](Numbers x, int by, std::string& fault) {
                         if (!haveSlopes<false>(x, "EqProb-OR", fault)) return 0.0;
                         return -EqualEvents{x[0], x[1]}.noneSlope(by);
                       }}),
       scalarFunction("EqProb-NEQV", "NEQV gate: Prob = 1-p**n-(1-p)**n", equalProbabilities,
                      {[](Numbers x, std::string& fault) {
                         if (!areEqualEvents<true>(x, "EqProb-NEQV", fault)) return 0.0;
                         const EqualEvents events{x[0], x[1]};
                         return events.any() - events.all();
                       },
                       [](Numbers x, int by, std::string& fault) {
                         if (!haveSlopes<true>(x, "EqProb-NEQV", fault)) return 0.0;
                         const EqualEvents events{x[0], x[1]};
                         return -events.noneSlope(by) - events.allSlope(by);
                       }}),
       scalarFunction("EqProb-EQV", "EQV gate: Prob = p**n+(1-p)**n", equalProbabilities,
                      {[](Numbers x, std::string& fault) {
                         if (!areEqualEvents<true>(x, "EqProb-EQV", fault)) return 0.0;
                         const EqualEvents events{x[0], x[1]};
                         return events.all() + events.none();
                       },
                       [](Numbers x, int by, std::string& fault) {
                         if (!haveSlopes<true>(x, "EqProb-EQV", fault)) return 0.0;
                         const EqualEvents events{x[0], x[1]};
                         return events.allSlope(by) + events.noneSlope(by);
                       }}),

       scalarFunction("RelIn-NOT", "NOT gate: Reliability Index = -B",
                      {{"RelIn", "Reliability index of event"}},
                      {[](Numbers beta, std::string&) { return -beta[0]; },
                       [](Numbers, int, std::string&) { return -1.0; }, noCurvature}),
       scalarFunction("RelIn-AND", "AND gate: B = -InvPhi( PHI(-B1)*...PHI(-BN) )", indexLabel,
                      {[](Numbers beta, std::string&) { return LogEvents(beta).andIndex(); },
                       [](Numbers beta, int by, std::string&) {
                         return DISMRT(-beta[by]) / DISMRT(-LogEvents(beta).andIndex());
                       }}),
       scalarFunction("RelIn-OR", "OR gate: B = InvPHI( PHI(B1)*...PHI(BN) )", indexLabel,
                      {[](Numbers beta, std::string&) { return LogEvents(beta).orIndex(); },
                       [](Numbers beta, int by, std::string&) {
                         return DISMRT(beta[by]) / DISMRT(LogEvents(beta).orIndex());
                       }}),
       scalarFunction("RelIn-NEQV", "NEQV gate: PHI(-F) = 1-PROD PHI(-Bi)- PROD PHI(Bi)",
                      indexLabel,
                      {[](Numbers beta, std::string&) { return LogEvents(beta).unequalIndex(); },
                       [](Numbers beta, int by, std::string&) { return unequalSlope(beta, by); }}),
       scalarFunction("RelIn-EQV", "EQV gate: PHI(-F) = PROD PHI(-Bi)+PROD PHI(Bi)", indexLabel,
                      {[](Numbers beta, std::string&) { return -LogEvents(beta).unequalIndex(); },
                       [](Numbers beta, int by, std::string&) { return -unequalSlope(beta, by); }}),

       scalarFunction("EqRelIn-AND", "AND gate: B = -InvPHI( PHI(-B)**N )", equalIndices,
                      {[](Numbers x, std::string& fault) {
                         if (!isEventCount(x[0], false, "EqRelIn-AND", fault)) return 0.0;
                         return LogEvents(x[0], x[1]).andIndex();
                       },
                       [](Numbers x, int by, std::string& fault) {
                         if (!isEventCount(x[0], false, "EqRelIn-AND", fault)) return 0.0;
                         const double slope = by == 0 ? -DISLNP(-x[1]) : x[0] * DISMRT(-x[1]);
                         return slope / DISMRT(-LogEvents(x[0], x[1]).andIndex());
                       }}),
       scalarFunction("EqRelIn-OR", "OR gate: B = InvPHI( PHI(B)**N )", equalIndices,
                      {[](Numbers x, std::string& fault) {
                         if (!isEventCount(x[0], false, "EqRelIn-OR", fault)) return 0.0;
                         return LogEvents(x[0], x[1]).orIndex();
                       },
                       [](Numbers x, int by, std::string& fault) {
                         if (!isEventCount(x[0], false, "EqRelIn-OR", fault)) return 0.0;
                         const double slope = by == 0 ? DISLNP(x[1]) : x[0] * DISMRT(x[1]);
                         return slope / DISMRT(LogEvents(x[0], x[1]).orIndex());
                       }}),
       scalarFunction("EqRelIn-NEQV", "NEQV gate: PHI(-F) = 1-PHI(-B)**N-PHI(B)**N", equalIndices,
                      {[](Numbers x, std::string& fault) {
                         if (!isEventCount(x[0], true, "EqRelIn-NEQV", fault)) return 0.0;
                         return LogEvents(x[0], x[1]).unequalIndex();
                       },
                       [](Numbers x, int by, std::string& fault) {
                         if (!isEventCount(x[0], true, "EqRelIn-NEQV", fault)) return 0.0;
                         return equalUnequalSlope(x, by);
                       }}),
       scalarFunction("EqRelIn-EQV", "EQV gate: PHI(-F) = PHI(-B)**N+PHI(B)**N", equalIndices,
                      {[](Numbers x, std::string& fault) {
                         if (!isEventCount(x[0], true, "EqRelIn-NXOR", fault)) return 0.0;
                         return -LogEvents(x[0], x[1]).unequalIndex();
                       },
                       [](Numbers x, int by, std::string& fault) {
                         if (!isEventCount(x[0], true, "EqRelIn-NXOR", fault)) return 0.0;
                         return -equalUnequalSlope(x, by);
                       }}),
       scalarFunction(
           "EqRelInR-OR", "OR gate: B = ", correlatedIndices, {[](Numbers x, std::string& fault) {
             if (!isEventCount(x[0], false, "EqRelInR-OR", fault)) return 0.0;
             if (x[2] >= 0 && x[2] <= 1) return equicorrelatedUnion(x[0], x[1], x[2]);
             setFault(fault, "EqRelInR-OR", "Correlation outside valid range [0,1]:", x[2]);
             return 0.0;
           }})}};
}

}  // namespace

const SubLibrary& logicalLibrary() {
  static const SubLibrary library = makeLibrary();
  return library;
}

}  // namespace korvelt
