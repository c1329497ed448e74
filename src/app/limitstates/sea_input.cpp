#include "app/limitstates/sea_input.h"

#include <algorithm>

#include "app/tables/force_data.h"
#include "app/tables/wave_models.h"
#include "base/messages.h"
#include "base/number_fields.h"
#include "base/refusal.h"
#include "envfatigue/data/transfer_functions.h"
#include "envfatigue/data/wave_directions.h"

namespace korvelt {
namespace {

// The factors on one scatter diagram, its spectra and its spreading.
struct WaveFactorArgument {
  double WaveFactors::*place;
  std::string_view suffix, description, parameter, otherwise;
};
constexpr WaveFactorArgument waveFactors[] = {
    {&WaveFactors::meanHs, "EHS", "mean of Hs", "EHS",
     "The factor on E(HS) must be positive. It is"},
    {&WaveFactors::deviationHs, "SHS", "standard deviation of Hs", "SHS",
     "The factor on SD(HS) must be positive. It is"},
    {&WaveFactors::meanTz, "ETZ", "mean of Tz", "ETZ",
     "The factor on E(TZ) must be positive. It is"},
    {&WaveFactors::deviationTz, "STZ", "standard deviation of Tz", "STZ",
     "The factor on SD(TZ) must be positive. It is"},
    {&WaveFactors::correlation, "Corr", "Correlation(Hs,Tz)", "CHT",
     "The factor on Corr(Hs,Tz) must be positive. It is"},
    {&WaveFactors::skewness, "FHS", "Skewness", "FHS",
     "The factor on Skewness must be positive. It is"},
    {&WaveFactors::gamma, "Gamm", "Gamma in Jonswap spectrum", "GWS",
     "The factor on Gamma must be positive. It is"},
    {&WaveFactors::sigmaA, "SigA", "SigmaA in Jonswap spectrum", "AWS",
     "The factor on SigmaA must be positive. It is"},
    {&WaveFactors::sigmaB, "SigB", "SigmaB in Jonswap spectrum", "BWS",
     "The factor on SigmaB must be positive. It is"},
    {&WaveFactors::l, "L", "L in General Gamma spectrum", "LWS",
     "The factor on L must be positive. It is"},
    {&WaveFactors::n, "N", "N in General Gamma spectrum", "NWS",
     "The factor on N must be positive. It is"},
    {&WaveFactors::power, "Pow", "Power in Wave spreading function", "PWS",
     "The factor on Power must be positive. It is"}};

// The name and description of a coefficient, counted from 1.
std::pair<std::string, std::string> coefficientTexts(bool isScf, int number) {
  constexpr std::pair<const char*, const char*> factors[] = {
      {"SCF-Axial", "SCF, Axial"},
      {"SCF-InPlB", "SCF, In Plane Bending"},
      {"SCF-OutPlB", "SCF Out Plane Bending"}};
  if (isScf && number <= static_cast<int>(std::size(factors))) return factors[number - 1];
  const std::string digits = std::to_string(number);
  return {(number < 10 ? "Infl-0" : "Infl-") + digits,
          "Influence Coefficient" + integerField(number, 3)};
}

// The wave directions of the model. One from which no waves come, and for which the functions of
// the point have no data, was entered for others.
std::vector<double> directionsWithData(std::span<const ForceFunctions> all) {
  const auto isForOthers = [&](double direction) {
    const std::optional<WaveDirectionData> stored = EFGFDR(direction);
    if (!stored || stored->probability >= leastDirectionProbability) return false;
    return std::ranges::any_of(all, [&](const ForceFunctions& functions) {
      return std::ranges::any_of(functions.names, [&](const std::string& name) {
        return transferFunctionExists(name) && !hasDirection(name, direction);
      });
    });
  };
  std::vector<double> directions = EFGFDL();
  std::erase_if(directions, isForOthers);
  return directions;
}

}  // namespace

void SeaInput::declare(Inputs& in, Arguments arguments) {
  LSIWSS(in, arguments);
  LSIFSI(in, arguments);
}

void SeaInput::LSIWSS(Inputs& in, Arguments arguments) {
  diagrams_.resize(mostUsedStatistics);
  for (std::size_t i = 0; i < diagrams_.size(); ++i) {
    const std::string diagram = "WST" + std::to_string(i + 1);
    diagrams_[i].name = in.textOption(diagram + "-Name", "Unknown");
    diagrams_[i].fit = static_cast<ScatterFit>(
        in.menuOption(diagram + "-Dist", {"None", "Lognormal", "Fang-Hogben"}, 1));
  }
  while (!diagrams_.empty() && diagrams_.back().name.empty()) diagrams_.pop_back();
  if (arguments == Arguments::None) return;

  factors_.waves.resize(diagrams_.size());  // never again: the arguments know their places
  for (std::size_t i = 0; i < diagrams_.size(); ++i) {
    const std::string number = std::to_string(i + 1);
    in.group({"data for wave statistics " + number + ": " + diagrams_[i].name, "WSS" + number,
              waveModels.description().parameterOwner});
    const std::size_t first = diagrams_[i].fit == ScatterFit::None ? distributionFactors : 0;
    for (std::size_t k = first; k < std::size(waveFactors); ++k) {
      const auto& [place, suffix, description, parameter, otherwise] = waveFactors[k];
      in.argument(factors_.waves[i].*place, {"Factor" + number + "-" + std::string(suffix),
                                             "Factor " + number + " on " + std::string(description),
                                             parameter, positive(otherwise)});
    }
  }
}

void SeaInput::LSIFSI(Inputs& in, Arguments arguments) {
  constexpr int scf = 1, stochastic = 2;
  forceData_ = Record<forceData>(in.integerOption("Infl-Record", noRecord));
  const bool isScf = in.menuOption("Infl-Type", {"SCF", "Influence"}, scf) == scf;
  const int count = std::clamp(in.integerOption("Infl-Number", 0), 0, mostCoefficients);
  interpolation_ = static_cast<TransferInterpolation>(
      in.menuOption("TRF-Interpol", {"Linear", "Quadratic", "Cubic"}, 1));
  isStochastic_ = in.menuOption("TRF-TypLin", {"Wave-Height", "Stochastic"}, 1) == stochastic;
  linearisations_ = std::clamp(in.integerOption("TRF-NumLin", 0), 0, int{mostSeaStates});
  if (arguments == Arguments::None) return;

  in.group({"force data", "FSI"});
  constexpr const char* ofHeight = "Transfer function factor: a + b*Hs + c*Hs^2";
  in.argument(factors_.a, {"TRF-a", ofHeight, "aTRF"});
  in.argument(factors_.b, {"TRF-b", ofHeight, "bTRF"});
  in.argument(factors_.c, {"TRF-c", ofHeight, "cTRF"});
  in.argument(factors_.response, {"RSP-Factor", "Stress response factor", "RSP",
                                  positive("The stress response factor must be positive. It is")});
  const ForceDataType type = isScf ? ForceDataType::Scf : ForceDataType::Influence;
  in.argument(factors_.common,
              {"Infl-Factor", "Common SCF or Infl.Coef. factor", commonFactorParameter(type)});
  factors_.coefficients.resize(static_cast<std::size_t>(count));
  const std::vector<std::string_view> parameters = coefficientParameters(type, count);
  for (int i = 0; i < count; ++i) {
    const auto index = static_cast<std::size_t>(i);
    auto [name, description] = coefficientTexts(isScf, i + 1);
    in.argument(factors_.coefficients[index],
                {std::move(name), std::move(description),
                 index < parameters.size() ? parameters[index] : std::string_view()});
  }
}

LongTermStress* SeaInput::stress(CallReason reason) {
  if ((reason == CallReason::FirstCall || !isLoaded_) && load() != Status::Ok) return nullptr;
  return &stress_;
}

Status SeaInput::load() {
  isLoaded_ = false;
  StressTransfer transfer{.interpolation = interpolation_};
  std::vector<double> directions;
  // The engine's own models have no sea, and end here.
  if (readTransfer(directions, transfer) != Status::Ok) return refuse("Cannot access force data");
  WaveClimate climate;
  if (readWaveClimate(directions, diagrams_, climate) != Status::Ok)
    return refuse("Cannot access data for wave statistics");
  const Status status = stress_.load(std::move(climate), std::move(transfer));
  isLoaded_ = status == Status::Ok;
  return status;
}

// The options may have been changed by hand, and the record since they were set.
Status SeaInput::readTransfer(std::vector<double>& directions, StressTransfer& transfer) const {
  if (!forceData_.exists()) return refuse("No force data assigned");
  const std::string owner = forceData_.name();
  transfer.coefficientFactors = FSIVAL(forceData_).factors;
  std::vector<ForceFunctions> functions = FSILIN(forceData_);
  const bool isSame = isStochastic_ == (linearisation(forceData_) == Linearisation::Stochastic);
  if (transfer.coefficientFactors.size() != factors_.coefficients.size() || !isSame ||
      functions.size() < static_cast<std::size_t>(linearisations_))
    return refuse("The force data of", owner, "have changed. Update the analysis model.");
  functions.resize(static_cast<std::size_t>(linearisations_));
  directions = directionsWithData(functions);
  for (const auto& [seaState, names] : functions) {
    StressLinearisation& made = transfer.linearisations.emplace_back();
    made.hs = seaState.hs;
    made.tz = seaState.tz;
    for (const std::string& name : names) {
      auto& responses = made.responses.emplace_back();
      for (const double direction : directions) {
        if (EFGTRD(name, direction, 0, responses.emplace_back()) != Status::Ok)
          return Status::Failed;
        if (sameFrequencies(responses.back(), transfer.firstResponse())) continue;
        line("Frequencies must be the same for all wave directions.");
        line("Those of", name, "at", direction, "degrees are others than those of",
             functions.front().names.front(), "at", directions.front());
        return Status::Failed;
      }
    }
  }
  return Status::Ok;
}

}  // namespace korvelt
