// Definitions of parameters. A stress concentration factor, a crack growth constant or the quality
// of an inspection may be uncertain; such a number is no field of its record but a parameter of it.
// Each pair of an owner's type and a parameter's name has one definition in the model (table SDP):
// its distribution, what "low", "medium" and "high" uncertainty mean for it, and its defaults. Each
// record has values of its own (values.h).
//
// The module that owns the records lists its parameters and has the definitions made at every
// opening; a model keeps those that it has, since a person can change them:
//
//   constexpr ParameterDescription parameters[] = {
//       {.name = "GFactor", .description = "Factor on geometry function",
//        .levels = {.cov = {0.05, 0.1, 0.2}}, .optimisation = {.lower = 1e-10}}, ...};
//   if (defineParameters("FatigPnt", parameters) != Status::Ok) return Status::Failed;
//
// Code: definitions.cpp, distributions.cpp (SDPDIS, SDPFOB, SDPUNC, SDPINS)
#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "app/parameters/numbers.h"
#include "base/banners.h"
#include "base/status.h"
#include "distributions/numbers.h"

namespace korvelt {

inline constexpr Banner parameterBanner{"SDPAR", "", "1.2-06", "", "", " 6-OCT-2010"};

// Defines the tables of definitions and values.
void SDPTBL();

struct Bounds {
  std::optional<double> lower = {}, upper = {};

  bool operator==(const Bounds&) const = default;
};

// For low, medium and high uncertainty. A level has a standard deviation, a coefficient of
// variation or both, of which the larger deviation counts; without any (0) it can't be chosen.
struct UncertaintyLevels {
  std::array<double, 3> deviation = {}, cov = {};

  bool operator==(const UncertaintyLevels&) const = default;
};

struct ParameterDescription {
  std::string_view name = {}, description = {};  // up to 16 and 32 characters
  int family = family::normal;
  Bounds bounds = {};
  UncertaintyLevels levels = {};
  UncertaintyChoice uncertainty = {};  // of new values
  Bounds optimisation = {};
};

// Makes the definitions that the model lacks. Failed when one cannot be made; a message says which.
Status defineParameters(std::string_view ownerType,
                        std::span<const ParameterDescription> parameters);

// The name of a definition, "FatigPnt-GFactor", by which people choose it. Owner types have up to
// 12 characters, or none. Names of one owner type must differ within their first 16 characters: by
// these the values of an owner are told apart.
std::string definitionName(std::string_view ownerType, std::string_view parameter);

// A new definition: a normal distribution with the usual levels, and values that are certain.
// noRecord when there is one already, or no room.
int SDPNEW(std::string_view ownerType, std::string_view parameter);

// The definition of a parameter; noRecord when there is none.
int SDPFND(std::string_view ownerType, std::string_view parameter);

enum class DefinitionText { OwnerType, Parameter, Name, Description, Distribution };
std::string SDPTXT(int definition, DefinitionText which);
void setSDPTXT(int definition, std::string_view description);

// The numbers that new values begin with, and how they are changed. Failed when the definition
// doesn't allow this choice, or the number is none for it; a message has told.
ParameterNumbers SDPDEF(int definition);
Status setSDPDEF(int definition, double value);
Status setSDPDEF(int definition, Uncertainty uncertainty, double number = 0);
Status setSDPDEF(int definition, SafetyLevel level, double number);

// Whether a value may have this uncertainty or safety level, or any at all.
bool SDPVLD(int definition, Uncertainty uncertainty);
bool SDPVLD(int definition, SafetyLevel level);
bool mayBeUncertain(int definition);
bool mayHaveSafetyLevel(int definition);

// ---- Distributions

struct ParameterDistribution {
  int family = family::normal;
  Bounds bounds = {};  // those that the family has, and no others
  UncertaintyLevels levels = {};
};
ParameterDistribution SDPDIS(int definition);

// Whether its deviation follows from the mean and the bounds, so that nobody can choose it.
bool isDeviationKnown(int family);

// Failed when they don't fit together; a message has told. Which uncertainties a value may have
// follows from the family and its levels.
Status setSDPDIS(int definition, const ParameterDistribution& distribution);

// Whether low, medium and high grow in this order, as far as they are given; otherwise the message
// buffer says where not.
bool levelsGrow(const UncertaintyLevels& levels);

// Where the search for a design point may go, for the number itself or its standard normal
// fractile.
struct OptimisationBounds {
  Bounds bounds = {};
  bool standardNormal = false;
};
OptimisationBounds SDPFOB(int definition);
Status setSDPFOB(int definition, const OptimisationBounds& limits);

// The same without the bounds that the distribution keeps anyway.
OptimisationBounds searchBounds(int definition);

// What an uncertainty means for a number with this mean: low, medium and high become a standard
// deviation or a coefficient of variation, the others stay.
UncertaintyChoice SDPUNC(int definition, double mean, UncertaintyChoice uncertainty);

// The distribution of a number with this mean and uncertainty, as DISPAR (distributions/) takes it.
struct DistributionInput {
  int family = 0;  // 0: the number is certain; it is the only value
  int sequence = 0;
  std::vector<double> values;
};
Status SDPINS(int definition, double mean, UncertaintyChoice uncertainty, DistributionInput& input);

}  // namespace korvelt
