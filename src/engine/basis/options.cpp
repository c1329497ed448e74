#include "engine/basis/options.h"

#include <algorithm>

#include "base/messages.h"
#include "database/settings.h"
#include "engine/basis/option_table.h"

namespace korvelt {
namespace {

// What a run decides: its type, and which settings choose its method and its kind of SORM. The
// method stands here where nobody can choose it, and as the default where somebody can.
struct RunRow {
  AnalysisType type;
  AnalysisMethod method;
  std::string_view methodSetting = "";
  std::string_view sormSetting = "";
};

// In the order of RunType.
constexpr RunRow runs[] = {
    {AnalysisType::Probability, AnalysisMethod::Form, "CAL MET PROB", "CAL MET PRSO"},
    {AnalysisType::ProcessProbability, AnalysisMethod::Form, "CAL MET CPRB", "CAL MET CPSO"},
    {AnalysisType::CrossingRate, AnalysisMethod::Form, "CAL MET CRAT", "CAL MET CRSO"},
    {AnalysisType::Distribution, AnalysisMethod::MonteCarlo, "CAL MET DIST"},
    {AnalysisType::ProcessDistribution, AnalysisMethod::MonteCarlo, "CAL MET DPCD"},
    {AnalysisType::Deterministic, AnalysisMethod::Form},
    {AnalysisType::DeterministicRun, AnalysisMethod::DeterministicUfpc},
    {AnalysisType::DeterministicRun, AnalysisMethod::DeterministicFcg},
    {AnalysisType::DeterministicRun, AnalysisMethod::DeterministicCombination},
};

SormMethod sormMethod(std::string_view setting) {
  const int chosen = DAGEIC(setting);
  return chosen >= 1 && chosen <= static_cast<int>(std::size(sormChoices)) ? sormChoices[chosen - 1]
                                                                           : SormMethod::None;
}

void readSetting(const OptionRow& row, AnalysisOptions& options) {
  if (row.isReal())
    row.write(options, DAGEDC(row.setting));
  else
    row.write(options, row.fromSetting(DAGEIC(row.setting)));
}

bool hasParameterStudy() { return DAGEIC("CAL PAR STUD") == 1 && DANVDA("PARAMETER STUDY") > 0; }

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
    if (!row.setting.empty()) readSetting(row, options);

  const RunRow& chosen = runs[static_cast<int>(run)];
  if (!chosen.methodSetting.empty())
    options.method = static_cast<AnalysisMethod>(DAGEIC(chosen.methodSetting));
  if (options.method == AnalysisMethod::Sorm && !chosen.sormSetting.empty())
    options.sorm = sormMethod(chosen.sormSetting);
  if (options.method != AnalysisMethod::MonteCarlo) options.adjustedMonteCarlo = false;

  using Start = AnalysisOptions::Start;
  if (hasParameterStudy() && DAGEIC("FOSO PST STP") == 1)
    options.start =
        options.start == Start::Standard ? Start::LastOrStandard : Start::LastOrAssigned;
  constexpr int fromTheClock = 1;
  if (options.seedOption == fromTheClock) options.seeds = RNDCLK();
  return options;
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
    line("The result does not hold the option", row.name);
    MSGUSE(5);
    return false;
  }
  options = read;
  return true;
}

}  // namespace korvelt
