#include "app/tables/wave_models.h"

#include <algorithm>

#include "app/parameters/values.h"
#include "app/tables/stress_ranges.h"
#include "app/tables/usual_levels.h"
#include "base/call_registry.h"
#include "base/messages.h"
#include "base/short_list.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/data/wave_directions.h"
#include "envfatigue/data/wave_statistics.h"
#include "ui/dialogs/dialog_values.h"

namespace korvelt {
namespace {

constinit const struct : TableDefinition {
  TypeField type{*this, "Type of distribution fit"};
  Field<std::string> owner{*this, "OWN", kind::textKey(8, 500),
                           "Name of owner (WST record from VERUR)"};
} table{{"WSS", "Wave statistics, Stress fit data"}};

constexpr TypeName types[] = {{"None", "No distribution fitted"},
                              {"Lognormal", "Lognormal distribution"},
                              {"Fang Hogben", "Fang Hogben distribution"}};

constexpr UncertaintyLevels spectrumLevels{.deviation = {}, .cov = {0.02, 0.05, 0.1}};

constexpr ParameterDescription factors[] = {
    {.name = "EHS", .description = "Factor on mean of Hs", .levels = usualLevels},
    {.name = "SHS", .description = "Factor on standard dev. of Hs", .levels = usualLevels},
    {.name = "ETZ", .description = "Factor on mean of Tz", .levels = usualLevels},
    {.name = "STZ", .description = "Factor on standard dev. of Tz", .levels = usualLevels},
    {.name = "CHT", .description = "Factor on correlation (Hs,Tz)", .levels = usualLevels},
    {.name = "FHS", .description = "Factor on Fang & Hogben skewness", .levels = usualLevels},
    {.name = "GWS", .description = "Factor on Gamma in Jonswap sp.", .levels = spectrumLevels},
    {.name = "AWS", .description = "Factor on sigmaA in Jonswap sp.", .levels = spectrumLevels},
    {.name = "BWS",
     .description = "Factor on sigmaB in Jonswap sp.",
     .levels = {.deviation = {}, .cov = {0.02, 0.5, 0.1}}},
    {.name = "LWS", .description = "Factor on L (Ksi) in G.Gamma sp.", .levels = spectrumLevels},
    {.name = "NWS", .description = "Factor on N (Zeta) in G.Gamma sp", .levels = spectrumLevels},
    {.name = "PWS", .description = "Factor on Power in wave spread.", .levels = usualLevels}};

Status fillWaveModel(int record) {
  for (const ParameterDescription& factor : factors)
    if (waveModels.setValue(record, factor.name, 1) != Status::Ok) return Status::Failed;
  return Status::Ok;
}

constexpr TableDescription description{.table = table,
                                       .record = "WSS data record",
                                       .owner = OwnedBy::ScatterDiagram,
                                       .types = types,
                                       .parameterOwner = "WaveStat",
                                       .parameters = factors,
                                       .fill = fillWaveModel};

// ---- What a factor needs to have an effect

enum class Need { Fit, Skewness, Jonswap, Gamma, PowerOfCosine };

constexpr struct {
  Need need;
  std::string_view text;
} needs[] = {
    {Need::Fit, "a distribution that is fitted to it: ASSIGN WAVE-SCATTER-DISTRIBUTION."},
    {Need::Skewness, "the distribution FANG-HOGBEN: ASSIGN WAVE-SCATTER-DISTRIBUTION."},
    {Need::Jonswap, "a JONSWAP spectrum: ASSIGN WAVE-SPECTRUM-SHAPE."},
    {Need::Gamma, "a Pierson-Moskowitz or gamma spectrum: ASSIGN WAVE-SPECTRUM-SHAPE."},
    {Need::PowerOfCosine, "spreading by a power of cosine: ASSIGN WAVE-SPREADING-FUNCTION."}};

Need needOf(std::string_view factor) {
  if (factor == "FHS") return Need::Skewness;
  if (factor == "GWS" || factor == "AWS" || factor == "BWS") return Need::Jonswap;
  if (factor == "LWS" || factor == "NWS") return Need::Gamma;
  return factor == "PWS" ? Need::PowerOfCosine : Need::Fit;
}

bool has(Record<waveModels> record, const WaveStatisticsData& sea, Need need) {
  const auto any = [&](std::string SeaStateCell::*function, std::string_view type) {
    return std::ranges::any_of(
        sea.cells, [&](const SeaStateCell& cell) { return functionExists(cell.*function, type); });
  };
  switch (need) {
    case Need::Fit:
      return !record.is(ScatterFit::None);
    case Need::Skewness:
      return record.is(ScatterFit::FangHogben);
    case Need::Jonswap:
      return any(&SeaStateCell::shape, functionType::jonswap);
    case Need::Gamma:
      return any(&SeaStateCell::shape, functionType::generalGamma) ||
             any(&SeaStateCell::shape, functionType::piersonMoskowitz);
    case Need::PowerOfCosine:
      return any(&SeaStateCell::spreading, functionType::cosineSpreading);
  }
  return true;
}

// What the wave statistics call after a diagram was created or changed, and before one is deleted.

constexpr std::string_view uncertainValues = "SDVunc";  // a list that then needs filling again

Answer WSSNEW(std::string_view diagram) {
  int record;
  if (recordOf<waveModels>(diagram) != noRecord) return Answer::Done;
  XSPINT(uncertainValues, 1);
  const Status status = waveModels.create(diagram, ScatterFit::None, record);
  MSGUST(BoxFor::Errors);
  return status == Status::Ok ? Answer::Done : Answer::Refused;
}

void tellWhoLosesWaves(std::string_view diagram) {
  const auto isFor = [&](double angle) { return EFGFDR(angle)->statistics == diagram; };
  if (std::ranges::none_of(EFGFDL(), isFor)) return;
  std::vector<std::string> welds;
  for (const int each : recordsOf(stressRanges.description().table))
    if (isFromSea(Record<stressRanges>(each)))  // the next fit needs it, too
      welds.push_back(stressRanges.name(each));
  if (!welds.empty())
    say(Level::Warning, {"The sea of these welds lacks wave statistics now: " + shortList(welds),
                         "New ones need their spectra, spreading and factors assigned again."});
}

Answer WSSDEN(std::string_view diagram) {
  auto record = recordOf<waveModels>(diagram);
  XSPINT(uncertainValues, 1);
  Status status = Status::Ok;
  {
    const HiddenMessages quiet(Hidden::Notes);  // of the inputs that each weld's analyses lose
    status = waveModels.remove(record);
  }
  MSGUST(BoxFor::Errors);
  tellWhoLosesWaves(diagram);
  return status == Status::Ok ? Answer::Done : Answer::Refused;
}

}  // namespace

const AppTable waveModels(description);

void tellWithoutEffect(Record<waveModels> record, const std::vector<int>& values) {
  const std::string diagram = record.name();
  WaveStatisticsData sea;
  if (readWaveStatistics(diagram, sea) != Status::Ok) return;
  for (const auto& [need, text] : needs) {
    std::string names;
    for (const int value : values) {
      const ParameterNumbers numbers = SDVVAL(value);
      const bool changes = numbers.value != 1 || numbers.uncertainty != Uncertainty::None;
      const std::string factor = SDPTXT(definitionOf(value), DefinitionText::Parameter);
      if (changes && needOf(factor) == need) names += " " + SDVTXT(value, ValueText::Name);
    }
    if (names.empty() || has(record, sea, need)) continue;
    line("No effect yet:", names.substr(1) + ".");
    line(diagram, "has not got", text);
    MSGUSE(Level::Note);
  }
}

void setScatterFit(Record<waveModels> record, ScatterFit fit) {
  record.setType(fit);
  line(fit == ScatterFit::None ? "No" : record.typeName(), "distribution fit will be used for");
  line("the scatter diagram", record.name());
}

Status WSSINI() {
  CbRegister("WSSNEW", WSSNEW);
  CbRegister("WSSDEN", WSSDEN);
  if (waveModels.install() != Status::Ok) return Status::Failed;
  for (const std::string& diagram : waveStatisticsNames()) (void)WSSNEW(diagram);
  return Status::Ok;
}

}  // namespace korvelt
