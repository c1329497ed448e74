#include "engine/basis/options.h"

#include <algorithm>

#include "base/messages.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"
#include "engine/basis/option_table.h"

namespace korvelt {
namespace {

// What a run decides: its type, and which settings choose its method and its kind of SORM. The
// method stands here where nobody can choose it, and as the default where somebody can.
struct RunRow {
  AnalysisType type;
  AnalysisMethod method;
  const Setting<AnalysisMethod>* methodSetting = nullptr;
  const Setting<int>* sormSetting = nullptr;
};

// In the order of RunType.
constexpr RunRow runs[] = {
    {AnalysisType::Probability, AnalysisMethod::Form, &analysisSettings.probability,
     &analysisSettings.probabilitySorm},
    {AnalysisType::ProcessProbability, AnalysisMethod::Form, &analysisSettings.firstPassage,
     &analysisSettings.firstPassageSorm},
    {AnalysisType::CrossingRate, AnalysisMethod::Form, &analysisSettings.crossingRate,
     &analysisSettings.crossingRateSorm},
    {AnalysisType::Distribution, AnalysisMethod::MonteCarlo, &analysisSettings.distribution},
    {AnalysisType::ProcessDistribution, AnalysisMethod::MonteCarlo, &analysisSettings.process},
    {AnalysisType::Deterministic, AnalysisMethod::Form},
    {AnalysisType::DeterministicRun, AnalysisMethod::DeterministicUfpc},
    {AnalysisType::DeterministicRun, AnalysisMethod::DeterministicFcg},
    {AnalysisType::DeterministicRun, AnalysisMethod::DeterministicCombination},
};

SormMethod sormMethod(const Setting<int>& setting) {
  const int chosen = get(setting);
  return chosen >= 1 && chosen <= static_cast<int>(std::size(sormChoices)) ? sormChoices[chosen - 1]
                                                                           : SormMethod::None;
}

void readSetting(const OptionRow& row, AnalysisOptions& options) {
  if (row.isReal())
    row.write(options, DAGEDC(row.setting->key()));
  else
    row.write(options, row.fromSetting(DAGEIC(row.setting->key())));
}

}  // namespace

const SearchOptions& AnalysisOptions::search(SearchKind kind) const {
  switch (kind) {
    case SearchKind::Plain:
      return plain;
    case SearchKind::Global:
      return global;
    case SearchKind::System:
      return system;
    case SearchKind::Generated:
      return generated;
  }
  return plain;
}
SearchOptions& AnalysisOptions::search(SearchKind kind) {
  return const_cast<SearchOptions&>(std::as_const(*this).search(kind));
}

AnalysisOptions standardOptions(RunType run) {
  AnalysisOptions options{};
  for (const OptionRow& row : optionTable())
    row.write(options,
              row.isReal() ? row.standard : row.fromSetting(static_cast<int>(row.standard)));
  const RunRow& chosen = runs[static_cast<int>(run)];
  options.type = chosen.type;
  options.method = chosen.method;
  return options;
}

AnalysisOptions DROPTS(RunType run) {
  AnalysisOptions options = standardOptions(run);
  for (const OptionRow& row : optionTable())
    if (row.setting) readSetting(row, options);

  const RunRow& chosen = runs[static_cast<int>(run)];
  setMethod(options, chosen.methodSetting ? get(*chosen.methodSetting) : options.method,
            chosen.sormSetting ? sormMethod(*chosen.sormSetting) : SormMethod::None);
  options.sensitiveTo = get(analysisSettings.sensitiveTo);

  using Start = AnalysisOptions::Start;
  if (get(analysisSettings.studyStart) == 1)
    options.start =
        options.start == Start::Standard ? Start::LastOrStandard : Start::LastOrAssigned;
  if (get(optionSettings.seedOption) == OptionSettings::Seeds::FromTheClock)
    options.seeds = RNDCLK();
  return options;
}

void setMethod(AnalysisOptions& options, AnalysisMethod method, SormMethod sorm) {
  options.method = method;
  options.sorm = method == AnalysisMethod::Sorm ? sorm : SormMethod::None;
  if (method != AnalysisMethod::MonteCarlo) options.adjustedMonteCarlo = false;
}

void continueOptions(AnalysisOptions& options) {
  for (const OptionRow& row : optionTable())
    if (row.alsoOnContinue) readSetting(row, options);
}

NamedOptions namedOptions(const AnalysisOptions& options) {
  NamedOptions named;
  for (const OptionRow& row : optionTable()) {
    const double value = row.read(options);
    if (row.isReal())
      named.numbers.emplace_back(row.name, value);
    else
      named.integers.emplace_back(row.name, static_cast<int>(value));
  }
  return named;
}

bool readNamedOptions(const NamedOptions& named, AnalysisOptions& options) {
  AnalysisOptions read = options;
  const auto found = [&](const OptionRow& row, const auto& values) {
    const auto value = std::ranges::find(
        values, row.name, [](const auto& each) -> const auto& { return each.first; });
    if (value == values.end()) return false;
    row.write(read, value->second);
    return true;
  };
  for (const OptionRow& row : optionTable()) {
    if (row.isReal() ? found(row, named.numbers) : found(row, named.integers)) continue;
    say(Level::SevereError, "The result does not hold the option", row.name);
    return false;
  }
  options = read;
  return true;
}

}  // namespace korvelt
