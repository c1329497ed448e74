#include "engine/basis/option_table.h"

#include <array>
#include <cstring>
#include <type_traits>

#include "engine/basis/option_settings.h"

namespace korvelt {
namespace {

// Options are copied as they lie in memory, so that a row can tell where its option is in all of
// them.
static_assert(std::is_trivially_copyable_v<AnalysisOptions>);

// What rows can say beyond name, setting and default.
struct More {
  OptionCoding coding = {};
  bool alsoOnContinue = false;  // continued analyses read the setting anew
  int off = 0, on = 1;
};
class TableWriter {
 public:
  std::vector<OptionRow> rows;
  AnalysisOptions o{};  // rows are described by the members of this one

  template <class T, class Chosen>
  void row(T& member, std::string_view name, const Setting<Chosen>& setting, More more = {}) {
    static_assert(std::is_same_v<T, double> == std::is_same_v<Chosen, double>);
    OptionRow& added = add(member, name);
    added.setting = &setting;
    if constexpr (std::is_same_v<T, double>)
      added.standard = std::get<double>(setting.initial());
    else
      added.standard = std::get<int>(setting.initial());
    added.coding = std::move(more.coding);
    added.alsoOnContinue = more.alsoOnContinue;
    added.off = more.off;
    added.on = more.on;
  }
  // An option that no setting can change.
  template <class T>
  void constant(T& member, std::string_view name, double value) {
    add(member, name).standard = value;
  }

 private:
  template <class T>
  OptionRow& add(T& member, std::string_view name) {
    using Holds = OptionRow::Holds;
    static_assert(std::is_same_v<T, double> || std::is_same_v<T, bool> || sizeof(T) == sizeof(int));
    OptionRow& added = rows.emplace_back();
    added.name = name;
    added.holds = std::is_same_v<T, double> ? Holds::RealNumber
                  : std::is_same_v<T, bool> ? Holds::Flag
                                            : Holds::Number;
    added.place = reinterpret_cast<const char*>(&member) - reinterpret_cast<const char*>(&o);
    return added;
  }
};

const OptionCoding printLevels{{1, 0}, {2, 3}, {3, 4}, {4, 6}};

// Options that every kind of search has, with their names in results in the order of SearchKind.
void searchRows(TableWriter& table, SearchOptions& o, const SearchSettings& chosen) {
  using Names = std::array<std::string_view, 4>;
  const auto kind = static_cast<std::size_t>(chosen.kind);
  const auto row = [&](auto& member, const Names& names, const auto& setting, More more = {}) {
    if (!names[kind].empty()) table.row(member, names[kind], setting, std::move(more));
  };

  row(o.method, {"OPTMTD", "GBOPMT", "SYOPMT", "GDOPMT"}, chosen.method);
  row(o.bound, {"USPBND", "GBUBND", "SYUBND", "GDUBND"}, chosen.bound);
  row(o.gradient, {"IGRAD", "GBGRAD", "SYGRAD", "GDGRAD"}, chosen.gradient,
      {.coding = chosen.kind == SearchKind::Plain ? OptionCoding{{2, 2}, {0, 2}, {4, 2}}
                                                  : OptionCoding{}});
  row(o.printLevel, {"DEBUGP", "GBDBGP", "SYDBGP", "GDDBGP"}, chosen.printLevel,
      {.coding = printLevels, .alsoOnContinue = true});

  row(o.sqp.maxIterations, {"SQPMIT", "GBSQMI", "SYSQMI", "GDSQMI"}, chosen.sqpIterations);
  row(o.sqp.maxTrials, {"SQPMFU", "GBSQMF", "SYSQMF", "GDSQMF"}, chosen.sqpTrials);
  row(o.sqp.accuracy, {"SQPEPS", "GBSQEP", "SYSQEP", "GDSQEP"}, chosen.sqpAccuracy);

  row(o.sqpal.update, {"NLPMET", "GBNLMT", "SYNLMT", "GDNLMT"}, chosen.sqpalUpdate);
  row(o.sqpal.maxIterations, {"NLPMIT", "GBNLMI", "SYNLMI", "GDNLMI"}, chosen.sqpalIterations);
  row(o.sqpal.maxTrials, {"NLPMFU", "GBNLMF", "SYNLMF", "GDNLMF"}, chosen.sqpalTrials);
  row(o.sqpal.accuracy, {"NLPEPS", "GBNLEP", "SYNLEP", "GDNLEP"}, chosen.sqpalAccuracy);
  row(o.sqpal.violationTest, {"NLPCVI", "GBNLCV", "SYNLCV", "GDNLCV"}, chosen.sqpalViolationTest);
  row(o.sqpal.violation, {"NLPCVL", "GBNLCL", "SYNLCL", "GDNLCL"}, chosen.sqpalViolation);
  row(o.sqpal.bestPoint, {"NLPBPT", "GBNLBP", "SYNLBP", "GDNLBP"}, chosen.sqpalBestPoint);
  row(o.sqpal.stepLimit, {"NLPMSO", "GBNLSO", "SYNLSO", "GDNLSO"}, chosen.sqpalStepLimit);
  row(o.sqpal.maxStep, {"NLPMSP", "GBNLMS", "SYNLMS", "GDNLMS"}, chosen.sqpalMaxStep);

  row(o.rfcir.method, {"RFCMET", "GBRFMT", "SYRFMT", "GDRFMT"}, chosen.rfcirMethod);
  row(o.rfcir.maxIterations, {"RFCMIT", "GBRFMI", "SYRFMI", "GDRFMI"}, chosen.rfcirIterations);
  row(o.rfcir.accuracy, {"RFCEPS", "GBRFEP", "SYRFEP", "GDRFEP"}, chosen.rfcirAccuracy);
  row(o.rfcir.reduction, {"RFCRTE", "GBRFCT", "SYRFCT", "GDRFCT"}, chosen.rfcirReduction);

  row(o.surface.terms, {"RSMMET", "GBRSMT", "SYRSMT"}, chosen.surfaceTerms);
  row(o.surface.contribution, {"RSMPTI", "GBRSPI", "SYRSPI"}, chosen.surfaceContribution);
  row(o.surface.maxIterations, {"RSMMIT", "GBRSMI", "SYRSMI"}, chosen.surfaceIterations);
  row(o.surface.accuracy, {"RSMEPS", "GBRSEP", "SYRSEP"}, chosen.surfaceAccuracy);
  row(o.surface.range, {"RSMRCO", "GBRSRC", "SYRSRC"}, chosen.surfaceRange);
  row(o.surface.increments, {"RSMOTW", "GBRSOT", "SYRSOT"}, chosen.surfaceIncrements);
  row(o.surface.firstIncrement, {"RSMIDX", "GBRSIX", "SYRSIX"}, chosen.surfaceFirstIncrement);
  row(o.surface.reduction, {"RSMRFC", "GBRSRF", "SYRSRF"}, chosen.surfaceReduction);
  row(o.surface.smallestIncrement, {"RSMMDX", "GBRSMX", "SYRSMX"}, chosen.surfaceSmallestIncrement);
  row(o.surface.zeroLimit, {"RSMZLI", "GBRSZL", "SYRSZL"}, chosen.surfaceZeroLimit);

  row(o.differences.normal, {"UINC1", "GBUIC1", "SYUIC1", "GDUIC1"}, chosen.normalStep);
  row(o.differences.hessian, {"UINC2", "GBUIC2", "SYUIC2", "GDUIC2"}, chosen.hessianStep);
  row(o.differences.absolute, {"PINCAB", "GBPCAB", "SYPCAB", "GDPCAB"}, chosen.absoluteStep);
  row(o.differences.relative, {"PINCRL", "GBPCRL", "SYPCRL", "GDPCRL"}, chosen.relativeStep);
  row(o.differences.relativeLimit, {"PINCLM", "GBPCLM", "SYPCLM", "GDPCLM"}, chosen.relativeLimit);
}

// When a simulation ends: the names are those of its samples, its time and its accuracy.
void stopRows(TableWriter& table, StopRule& rule, const std::array<std::string_view, 3>& names,
              const StopSettings& chosen) {
  const More continued{.alsoOnContinue = true};
  table.row(rule.maxSamples, names[0], chosen.maxSamples, continued);
  table.row(rule.maxSeconds, names[1], chosen.maxSeconds, continued);
  table.row(rule.variation, names[2], chosen.variation, continued);
}

std::vector<OptionRow> makeTable() {
  TableWriter t;
  AnalysisOptions& o = t.o;
  const OptionSettings& chosen = optionSettings;
  const More continued{.alsoOnContinue = true};

  // The run decides about these.
  t.constant(o.type, "ANATYP", 1);
  t.constant(o.method, "CALMTD", 1);
  t.constant(o.sorm, "SORMMT", 0);
  t.constant(o.stored, "STORES", 1);

  for (const SearchSettings* each : {&searchSettings.plain, &searchSettings.global,
                                     &searchSettings.system, &searchSettings.generated})
    searchRows(t, o.search(each->kind), *each);

  t.row(o.linearisesInactive, "FSINAC", chosen.linearisesInactive,
        {.coding = {{0, 1}, {1, 2}}, .off = 1, .on = 2});
  t.row(o.unionBounds, "FSSERI", chosen.unionBounds, {.coding = {{0, 2}}, .off = 2, .on = 1});
  t.row(o.crudeMultinormal, "MULPRB", chosen.crudeMultinormal,
        {.coding = {{0, 2}}, .off = 2, .on = 1});
  t.row(o.start, "FSSTRT", chosen.start, {.coding = {{1, 0}, {2, 1}}});

  t.row(o.importanceFactors, "IMPFAC", chosen.importanceFactors,
        {.coding = {{1, 3}, {0, 1}}, .off = 1, .on = 3});
  t.constant(o.importanceCut, "IMPCUT", 100);
  t.row(o.sensitivities, "FSSESM", chosen.sensitivities, {.coding = {{1, 3}}});
  t.row(o.oneWaySensitivities, "XFS2DI", chosen.sensitivityDifferences,
        {.coding = {{1, 1}, {2, 0}}});
  t.constant(o.relativeBound, "BOUREL", 0.0001);
  t.constant(o.absoluteBound, "BOUABS", 0);

  t.row(o.timePoints, "TMDNIP", chosen.timePoints);
  t.row(o.limitedTime, "TINTLM", chosen.limitedTime, {.coding = {{2, 0}}});
  t.row(o.timeFrom, "TMILOW", chosen.timeFrom);
  t.row(o.timeTo, "TMIUPP", chosen.timeTo);
  t.row(o.poissonFactor, "POISNT", chosen.poissonFactor);
  t.row(o.poissonExponent, "POIMIE", chosen.poissonExponent);

  t.row(o.seedOption, "SEEDOP", chosen.seedOption);
  t.row(o.seeds[0], "SEED1", chosen.seeds[0]);
  t.row(o.seeds[1], "SEED2", chosen.seeds[1]);
  t.row(o.seeds[2], "SEED3", chosen.seeds[2]);

  stopRows(t, o.monteCarlo, {"MCNSPR", "MCTIME", "MCSCOV"}, chosen.monteCarlo);
  t.row(o.adjustedMonteCarlo, "MCMETH", chosen.adjustedMonteCarlo, {.off = 1, .on = 2});
  stopRows(t, o.designPoint, {"DPNSIM", "DPTIME", "DPCOV"}, chosen.designPoint);
  t.row(o.adjustedDesignPoint, "DPMETH", chosen.adjustedDesignPoint,
        {.alsoOnContinue = true, .off = 1, .on = 2});

  stopRows(t, o.directional, {"DSNSIM", "DSTIME", "DSCOV"}, chosen.directional);
  auto& directional = o.directionalSearch;
  t.row(directional.directions, "DSMETD", chosen.directions,
        {.coding = {{1, -1}, {2, 0}, {3, 1}, {4, 2}, {5, 3}}});
  t.row(directional.search, "DSSTPM", chosen.directionalSearch);
  t.row(directional.step, "DSSTEP", chosen.directionalStep);
  t.row(directional.limitGivenAs, "DSLITY", chosen.directionalLimitGivenAs);
  t.row(directional.limitArgument, "DSNLIV", chosen.directionalLimitArgument);
  t.row(directional.limitProbability, "DSPLIV", chosen.directionalLimitProbability);
  t.constant(directional.excluded, "DSEXCL", 1e-7);

  stopRows(t, o.axisOrthogonal, {"AONSIM", "AOSTIM", "AOCOV"}, chosen.axisOrthogonal);
  auto& axis = o.axisOrthogonalSearch;
  t.row(axis.density, "AOSDNS", chosen.axisOrthogonalDensity);
  t.row(axis.search, "AOSMTD", chosen.axisOrthogonalSearch, {.coding = {{3, 4}}});
  t.constant(axis.bounds, "AONSBD", 100);
  t.constant(axis.maxCalls, "AOMAXF", 100);
  t.constant(axis.firstIncrement, "AOXINC", 0.5);
  t.constant(axis.smallestIncrement, "AOXMIN", 0.5);
  t.constant(axis.toleranceX, "AOTOLX", 0.0001);
  t.constant(axis.toleranceF, "AOTOLF", 1e-10);
  t.constant(axis.factor, "AOFACT", 0.001);

  t.row(o.monteCarloSamples, "MCNSIM", chosen.monteCarloSamples, continued);
  t.row(o.latinHypercubeSamples, "LHNDIV", chosen.latinHypercubeSamples, continued);
  t.row(o.meanValue.points, "FDMNPT", chosen.meanValuePoints, continued);
  t.row(o.meanValue.gradients, "FDMMTD", chosen.meanValueGradients, continued);
  t.row(o.meanValue.from, "FDMFRM", chosen.meanValueFrom, continued);
  t.row(o.meanValue.to, "FDMTO", chosen.meanValueTo, continued);

  t.row(o.inverse.method, "GDXOMT", chosen.inverseMethod);
  t.row(o.inverse.maxIterations, "GDXUMI", chosen.inverseIterations);
  t.row(o.inverse.maxTrials, "GDXUMS", chosen.inverseTrials);
  t.row(o.inverse.accuracy, "GDXUEP", chosen.inverseAccuracy);

  // Results keep -1 for yes in two of them.
  t.row(o.onScreen, "DBGSCR", chosen.onScreen, continued);
  t.row(o.printsPoints, "DBGPNT", chosen.printsPoints,
        {.coding = {{1, -1}}, .alsoOnContinue = true, .on = -1});
  t.row(o.printsGradients, "DBGGRD", chosen.printsGradients,
        {.coding = {{1, -1}}, .alsoOnContinue = true, .on = -1});
  // The setting of this one is read with those that choose the method.
  t.constant(o.sensitiveTo, "PARSNS", 2);
  return std::move(t.rows);
}

template <class T>
T load(const AnalysisOptions& options, std::size_t place) {
  T value;
  std::memcpy(&value, reinterpret_cast<const char*>(&options) + place, sizeof value);
  return value;
}
template <class T>
void store(AnalysisOptions& options, std::size_t place, T value) {
  std::memcpy(reinterpret_cast<char*>(&options) + place, &value, sizeof value);
}

}  // namespace

double OptionRow::read(const AnalysisOptions& options) const {
  switch (holds) {
    case Holds::Number:
      return load<int>(options, place);
    case Holds::RealNumber:
      return load<double>(options, place);
    case Holds::Flag:
      return load<bool>(options, place) ? on : off;
  }
  return 0;
}

void OptionRow::write(AnalysisOptions& options, double value) const {
  switch (holds) {
    case Holds::Number:
      return store(options, place, static_cast<int>(value));
    case Holds::RealNumber:
      return store(options, place, value);
    case Holds::Flag:
      return store(options, place, value == on);
  }
}

int OptionRow::fromSetting(int value) const {
  for (const auto& [given, option] : coding)
    if (given == value) return option;
  return value;
}

int OptionRow::toSetting(int value) const {
  for (const auto& [given, option] : coding)
    if (option == value) return given;
  return value;
}

const std::vector<OptionRow>& optionTable() {
  static const std::vector<OptionRow> table = makeTable();
  return table;
}

const OptionRow* optionOfSetting(const SettingHandle& setting) {
  for (const OptionRow& row : optionTable())
    if (row.setting == &setting) return &row;
  return nullptr;
}

}  // namespace korvelt
