// Sub-library "Distribution": five functions for each family of the distribution library.
#include <algorithm>
#include <array>

#include "base/text.h"
#include "distributions/distribution.h"
#include "distributions/tables.h"
#include "engine/functions/built_in.h"

namespace korvelt {
namespace {

// Every family takes its parameters in one fixed sequence, after the value that is converted.
struct FamilyWithInput {
  int family, sequence;
  bool hasCorners = false;  // the density has them, and the other functions in their derivatives
};

constexpr FamilyWithInput families[] = {
    {family::beta, sequence::meanDeviationLimits},
    {family::burr, sequence::mckLow},
    {family::chiSquare, sequence::degreesLow},
    {family::exponential, sequence::meanLow},
    {family::gamma, sequence::meanDeviationLow},
    {family::generalizedGamma, sequence::alphaBCLow},
    {family::generalizedPareto, sequence::sigmaKsiPLow},
    {family::gumbel, sequence::meanDeviation},
    {family::hermite, sequence::moments},
    {family::hermiteSecondOrder, sequence::moments},
    {family::inverseGauss, sequence::meanDeviationLow},
    {family::lognormal, sequence::meanDeviationLow},
    {family::longuetHiggins, sequence::cyclesDelta},
    {family::maxwell, sequence::meanLow},
    {family::normal, sequence::meanDeviation},
    {family::oneSidedNormal, sequence::meanLow, true},
    {family::oval, sequence::meanScale},
    {family::podCurve, sequence::medianBetaLow, true},
    {family::rayleigh, sequence::meanLow},
    {family::studentT, sequence::degreesMean},
    {family::triangle, sequence::lowMostLikelyUpper, true},
    {family::truncatedNormal, sequence::muSigmaLimits, true},
    {family::weibull, sequence::meanDeviationLow},
};

struct Operation {
  std::string_view prefix, description;
  std::string_view argument;
  Status (*compute)(const Distribution&, double x, double& result);
};

template <DensityMode mode, double DensityResult::*part>
Status density(const Distribution& distribution, double x, double& result) {
  DensityResult both;
  const Status status = DISDDI(distribution, mode, x, both);
  result = both.*part;
  return status;
}

const Operation operations[] = {
    {"Dis-", "Distribution function", "Fractile",
     density<DensityMode::Lower, &DensityResult::probability>},
    {"Den-", "Density function", "Fractile",
     density<DensityMode::Density, &DensityResult::density>},
    {"Inv-", "Inverse distribution fct.", "Probability", DISPTZ},
    {"XtU-", "Standard Normal fractile", "Fractile",
     [](const Distribution& distribution, double x, double& u) {
       return DISZTV(distribution, x, u);
     }},
    {"UtX-", "Inverse of Std. Normal", "Stand-Normal",
     [](const Distribution& distribution, double u, double& x) {
       return DISVTZ(distribution, u, x);
     }},
};

class DistributionFunction : public Function {
 public:
  DistributionFunction(const FamilyWithInput& input, const Operation& operation)
      : input_(input), operation_(operation) {}

 protected:
  // The distribution library says itself why it fails.
  Status computeValue(Numbers x, CallReason, std::span<double> f) override {
    const Numbers parameters = x.subspan(1);
    const bool isMade =
        distribution_.family() != 0 && std::ranges::equal(parameters, distribution_.input());
    if ((!isMade &&
         DISPAR(input_.family, input_.sequence, parameters, distribution_) != Status::Ok) ||
        operation_.compute(distribution_, x[0], f[0]) != Status::Ok)
      return fail("");
    return Status::Ok;
  }

 private:
  const FamilyWithInput& input_;
  const Operation& operation_;
  Distribution distribution_;
};

std::string familyName(const FamilyWithInput& input) { return std::string(DISNAM(input.family)); }

FunctionLabel describeArgument(const FamilyWithInput& input, const Operation& operation,
                               int argument) {
  if (argument > 1) {
    std::span<const int> parameters;
    if (DISPM(input.sequence, parameters) != Status::Ok ||
        argument > 1 + static_cast<int>(parameters.size()))
      return {};
    return {DISPNM(input.sequence, 1, argument - 1), std::string(DISTXT(parameters[argument - 2]))};
  }
  std::string description = "Fractile in the " + familyName(input) + " distribution";
  if (operation.argument == "Probability") description = "Probability";
  if (operation.argument == "Stand-Normal")
    description = "Fractile in the Standard Normal distribution";
  return {std::string(operation.argument), description};
}

LibraryFunction makeFunction(const FamilyWithInput& input, const Operation& operation) {
  int parameters = 0;
  [[maybe_unused]] const Status status = DISNPM(input.sequence, 1, parameters);
  const Smoothness cornered =
      operation.prefix == "Den-" ? Smoothness::Continuous : Smoothness::OnceDifferentiable;
  const std::string name = std::string(operation.prefix) + familyName(input);
  return {std::string(trimEnd(std::string_view(name).substr(0, 12))),
          familyName(input) + " distribution, " + std::string(operation.description),
          [=, &input, &operation](const FunctionOptions&) {
            return FunctionShape{.arguments = 1 + parameters,
                                 .smoothness = input.hasCorners ? cornered : Smoothness::Smooth,
                                 .argument = [&input, &operation](int argument) {
                                   return describeArgument(input, operation, argument);
                                 }};
          },
          [&input, &operation](const FunctionOptions&) {
            return std::make_unique<DistributionFunction>(input, operation);
          }};
}

SubLibrary makeLibrary() {
  SubLibrary library = {"Distribution", "Functions related to distributions", {}};
  for (const FamilyWithInput& input : families)
    for (const Operation& operation : operations)
      library.functions.push_back(makeFunction(input, operation));
  return library;
}

}  // namespace

const SubLibrary& distributionLibrary() {
  static const SubLibrary library = makeLibrary();
  return library;
}

}  // namespace korvelt
