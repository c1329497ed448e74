#include "engine/basis/option_table.h"

#include <array>
#include <cstring>
#include <type_traits>

#include "base/text.h"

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

  template <class T>
  void row(T& member, std::string_view name, std::string_view setting, double standard,
           More more = {}) {
    using Holds = OptionRow::Holds;
    static_assert(std::is_same_v<T, double> || std::is_same_v<T, bool> || sizeof(T) == sizeof(int));
    OptionRow added;
    added.name = name;
    added.setting = setting;
    added.standard = standard;
    added.coding = std::move(more.coding);
    added.alsoOnContinue = more.alsoOnContinue;
    added.off = more.off;
    added.on = more.on;
    added.holds = std::is_same_v<T, double> ? Holds::RealNumber
                  : std::is_same_v<T, bool> ? Holds::Flag
                                            : Holds::Number;
    added.place = reinterpret_cast<const char*>(&member) - reinterpret_cast<const char*>(&o);
    rows.push_back(std::move(added));
  }
  // An option that no setting can change.
  template <class T>
  void constant(T& member, std::string_view name, double value) {
    row(member, name, "", value);
  }
};

constexpr std::size_t kinds = 4;  // of searches, in the order of SearchKind

// The same default for all, or one for each.
struct Defaults {
  std::array<double, kinds> values;
  Defaults(double all) { values.fill(all); }
  Defaults(double plain, double global, double system, double generated)
      : values{plain, global, system, generated} {}
};

using Names = std::array<std::string_view, kinds>;
constexpr Names inKeys{"O", "GLB", "SYS", "GDS"};

const OptionCoding printLevels{{1, 0}, {2, 3}, {3, 4}, {4, 6}};

// Options that every kind of search has: their names in results, the key of the setting, the
// defaults.
void searchRows(TableWriter& table, SearchOptions& o, std::size_t kind) {
  const auto with = [&](auto& member, const Names& names, const Names& keys, Defaults standard,
                        More more = {}) {
    table.row(member, names[kind], keys[kind], standard.values[kind], std::move(more));
  };
  const auto row = [&](auto& member, const Names& names, std::string_view key, Defaults standard) {
    if (names[kind].empty()) return;
    const std::string setting = "FOSO " + std::string(inKeys[kind]) + std::string(key);
    table.row(member, names[kind], setting, standard.values[kind]);
  };

  with(o.method, {"OPTMTD", "GBOPMT", "SYOPMT", "GDOPMT"},
       {"FOSO OPT MET", "FOSO GLBOPT MT", "FOSO SYSOPT MT", "FOSO GDSOPT MT"}, {2, 1, 1, 2});
  with(o.bound, {"USPBND", "GBUBND", "SYUBND", "GDUBND"},
       {"FOSO OPT BND", "FOSO GLBOPT BND", "FOSO SYSOPT BND", "FOSO GDSOPT BND"}, {25, 50, 50, 50});
  with(o.gradient, {"IGRAD", "GBGRAD", "SYGRAD", "GDGRAD"},
       {"GRADIENT CAL", "GLBGRADIENT CAL", "SYSGRADIENT CAL", "GDSGRADIENT CAL"}, 1,
       {.coding = kind == 0 ? OptionCoding{{2, 2}, {0, 2}, {4, 2}} : OptionCoding{}});
  with(o.printLevel, {"DEBUGP", "GBDBGP", "SYDBGP", "GDDBGP"},
       {"CAL INTM RES", "CAL GLBINTM RS", "CAL SYSINTM RS", "CAL GDSINTM RS"}, 1,
       {.coding = printLevels, .alsoOnContinue = true});

  row(o.sqp.maxIterations, {"SQPMIT", "GBSQMI", "SYSQMI", "GDSQMI"}, "SQP MI", 40);
  row(o.sqp.maxTrials, {"SQPMFU", "GBSQMF", "SYSQMF", "GDSQMF"}, "SQP MS", 10);
  row(o.sqp.accuracy, {"SQPEPS", "GBSQEP", "SYSQEP", "GDSQEP"}, "SQP CC",
      {0.0025, 0.00172633, 1.72633e-05, 1.72633e-07});

  row(o.sqpal.update, {"NLPMET", "GBNLMT", "SYNLMT", "GDNLMT"}, "NLP MT", 1);
  row(o.sqpal.maxIterations, {"NLPMIT", "GBNLMI", "SYNLMI", "GDNLMI"}, "NLP MI", 40);
  row(o.sqpal.maxTrials, {"NLPMFU", "GBNLMF", "SYNLMF", "GDNLMF"}, "NLP MF", 10);
  row(o.sqpal.accuracy, {"NLPEPS", "GBNLEP", "SYNLEP", "GDNLEP"}, "NLP CC",
      {0.0025, 0.001726335, 1.726335e-05, 1.726335e-07});
  row(o.sqpal.violationTest, {"NLPCVI", "GBNLCV", "SYNLCV", "GDNLCV"}, "NLP CV", 1);
  row(o.sqpal.violation, {"NLPCVL", "GBNLCL", "SYNLCL", "GDNLCL"}, "NLP CT", 0.0001);
  row(o.sqpal.bestPoint, {"NLPBPT", "GBNLBP", "SYNLBP", "GDNLBP"}, "NLP BP", 2);
  row(o.sqpal.stepLimit, {"NLPMSO", "GBNLSO", "SYNLSO", "GDNLSO"}, "NLP SO", {2, 1, 1, 1});
  row(o.sqpal.maxStep, {"NLPMSP", "GBNLMS", "SYNLMS", "GDNLMS"}, "NLP MS", 5);

  row(o.rfcir.method, {"RFCMET", "GBRFMT", "SYRFMT", "GDRFMT"}, "RFC MT", 2);
  row(o.rfcir.maxIterations, {"RFCMIT", "GBRFMI", "SYRFMI", "GDRFMI"}, "RFC MI", 40);
  row(o.rfcir.accuracy, {"RFCEPS", "GBRFEP", "SYRFEP", "GDRFEP"}, "RFC CC",
      {0.001, 0.00172633, 1.72633e-05, 1.72633e-07});
  row(o.rfcir.reduction, {"RFCRTE", "GBRFCT", "SYRFCT", "GDRFCT"}, "RFC CT", 4);

  row(o.surface.terms, {"RSMMET", "GBRSMT", "SYRSMT"}, "RSM MT", {2, 2, 1, 0});
  row(o.surface.contribution, {"RSMPTI", "GBRSPI", "SYRSPI"}, "RSM PI", 2);
  row(o.surface.maxIterations, {"RSMMIT", "GBRSMI", "SYRSMI"}, "RSM MI", 40);
  row(o.surface.accuracy, {"RSMEPS", "GBRSEP", "SYRSEP"}, "RSM CC", 0.01);
  row(o.surface.range, {"RSMRCO", "GBRSRC", "SYRSRC"}, "RSM RC", 0.5);
  row(o.surface.increments, {"RSMOTW", "GBRSOT", "SYRSOT"}, "RSM OT", 2);
  row(o.surface.firstIncrement, {"RSMIDX", "GBRSIX", "SYRSIX"}, "RSM IX", 1);
  row(o.surface.reduction, {"RSMRFC", "GBRSRF", "SYRSRF"}, "RSM RF", 3);
  row(o.surface.smallestIncrement, {"RSMMDX", "GBRSMX", "SYRSMX"}, "RSM MX", 0.1);
  row(o.surface.zeroLimit, {"RSMZLI", "GBRSZL", "SYRSZL"}, "RSM ZL", {0.01, 0.01, 0.1, 0});

  const double root = 3.1622776601683795e-05;  // of 1e-9
  with(o.differences.normal, {"UINC1", "GBUIC1", "SYUIC1", "GDUIC1"},
       {"CAL DIFF US1", "CAL DIFF GLBUS1", "CAL DIFF SYSUS1", "CAL DIFF GDSUS1"},
       {0.001, 0.001, root, 1e-06});
  with(o.differences.hessian, {"UINC2", "GBUIC2", "SYUIC2", "GDUIC2"},
       {"CAL DIFF US2", "CAL DIFF GLBUS2", "CAL DIFF SYSUS2", "CAL DIFF GDSUS2"},
       {0.1, 0.1, 0.01, 0.001});
  with(o.differences.absolute, {"PINCAB", "GBPCAB", "SYPCAB", "GDPCAB"},
       {"CAL DIFF PIA", "CAL DIFF GLBPIA", "CAL DIFF SYSPIA", "CAL DIFF GDSPIA"},
       {0.001, 0.001, root, 1e-06});
  with(o.differences.relative, {"PINCRL", "GBPCRL", "SYPCRL", "GDPCRL"},
       {"CAL DIFF PIR", "CAL DIFF GLBPIR", "CAL DIFF SYSPIR", "CAL DIFF GDSPIR"},
       {0.001, 0.001, root, 1e-06});
  with(o.differences.relativeLimit, {"PINCLM", "GBPCLM", "SYPCLM", "GDPCLM"},
       {"CAL DIFF PIL", "CAL DIFF GLBPIL", "CAL DIFF SYSPIL", "CAL DIFF GDSPIL"}, 1e-10);
}

std::vector<OptionRow> makeTable() {
  TableWriter t;
  AnalysisOptions& o = t.o;
  const More continued{.alsoOnContinue = true};

  // The run decides about these three.
  t.constant(o.type, "ANATYP", 1);
  t.constant(o.method, "CALMTD", 1);
  t.constant(o.sorm, "SORMMT", 0);
  t.constant(o.stored, "STORES", 1);

  for (std::size_t kind = 0; kind < kinds; ++kind)
    searchRows(t, o.search(static_cast<SearchKind>(kind)), kind);

  t.row(o.linearisesInactive, "FSINAC", "FOSO CONSTR", 1,
        {.coding = {{0, 1}, {1, 2}}, .off = 1, .on = 2});
  t.row(o.unionBounds, "FSSERI", "FOSO BOUNDS", 0, {.coding = {{0, 2}}, .off = 2, .on = 1});
  t.row(o.crudeMultinormal, "MULPRB", "FOSO MULTI N", 0, {.coding = {{0, 2}}, .off = 2, .on = 1});
  t.row(o.start, "FSSTRT", "FOSO STAR PT", 2, {.coding = {{1, 0}, {2, 1}}});

  t.row(o.importanceFactors, "IMPFAC", "CAL IMP FACT", 1,
        {.coding = {{1, 3}, {0, 1}}, .off = 1, .on = 3});
  t.constant(o.importanceCut, "IMPCUT", 100);
  t.row(o.sensitivities, "FSSESM", "FOSO SENS", 1, {.coding = {{1, 3}}});
  t.row(o.oneWaySensitivities, "XFS2DI", "FOSO SENS FO", 1, {.coding = {{1, 1}, {2, 0}}});
  t.constant(o.relativeBound, "BOUREL", 0.0001);
  t.constant(o.absoluteBound, "BOUABS", 0);

  t.row(o.timePoints, "TMDNIP", "TIME QUADR", 6);
  t.row(o.limitedTime, "TINTLM", "TIME INT LIM", 2, {.coding = {{2, 0}}});
  t.row(o.timeFrom, "TMILOW", "TIME LOW END", 0);
  t.row(o.timeTo, "TMIUPP", "TIME UPP END", 0);
  t.row(o.poissonFactor, "POISNT", "POISSON NT", 1);
  t.row(o.poissonExponent, "POIMIE", "POISSON MIEX", 1);

  t.row(o.seedOption, "SEEDOP", "CAL SEEDS OP", 1);
  t.row(o.seeds[0], "SEED1", "CAL SEED 1", defaultSeeds[0]);
  t.row(o.seeds[1], "SEED2", "CAL SEED 2", defaultSeeds[1]);
  t.row(o.seeds[2], "SEED3", "CAL SEED 3", defaultSeeds[2]);

  t.row(o.monteCarlo.maxSamples, "MCNSPR", "PROB SIM MCA", 1000, continued);
  t.row(o.monteCarlo.maxSeconds, "MCTIME", "PROB SIM MCT", 60, continued);
  t.row(o.monteCarlo.variation, "MCSCOV", "PROB SIM MCC", 0, continued);
  t.row(o.adjustedMonteCarlo, "MCMETH", "CAL MET MC", 1, {.off = 1, .on = 2});
  t.row(o.designPoint.maxSamples, "DPNSIM", "PROB SIM DPSN", 1000, continued);
  t.row(o.designPoint.maxSeconds, "DPTIME", "PROB SIM DPST", 60, continued);
  t.row(o.designPoint.variation, "DPCOV", "PROB SIM DPSC", 0, continued);
  t.row(o.adjustedDesignPoint, "DPMETH", "CAL MET DP", 1,
        {.alsoOnContinue = true, .off = 1, .on = 2});

  t.row(o.directional.maxSamples, "DSNSIM", "PROB SIM DIN", 50, continued);
  t.row(o.directional.maxSeconds, "DSTIME", "PROB SIM DIT", 60, continued);
  t.row(o.directional.variation, "DSCOV", "PROB SIM DIC", 0, continued);
  auto& directional = o.directionalSearch;
  t.row(directional.directions, "DSMETD", "PROB SIM DIM", 1,
        {.coding = {{1, -1}, {2, 0}, {3, 1}, {4, 2}, {5, 3}}});
  t.row(directional.search, "DSSTPM", "PROB SIM DIS", 2);
  t.row(directional.step, "DSSTEP", "PROB SIM DSTP", 0.5);
  t.row(directional.limitGivenAs, "DSLITY", "PROB SIM DLI", 2);
  t.row(directional.limitArgument, "DSNLIV", "PROB SIM DNLV", 8);
  t.row(directional.limitProbability, "DSPLIV", "PROB SIM DPLV", 1e-12);
  t.constant(directional.excluded, "DSEXCL", 1e-7);

  t.row(o.axisOrthogonal.maxSamples, "AONSIM", "PROB SIM AON", 50, continued);
  t.row(o.axisOrthogonal.maxSeconds, "AOSTIM", "PROB SIM AOT", 60, continued);
  t.row(o.axisOrthogonal.variation, "AOCOV", "PROB SIM AOC", 0, continued);
  auto& axis = o.axisOrthogonalSearch;
  t.row(axis.density, "AOSDNS", "PROB SIM AOD", 1);
  t.row(axis.search, "AOSMTD", "PROB SIM AOS", 2, {.coding = {{3, 4}}});
  t.constant(axis.bounds, "AONSBD", 100);
  t.constant(axis.maxCalls, "AOMAXF", 100);
  t.constant(axis.firstIncrement, "AOXINC", 0.5);
  t.constant(axis.smallestIncrement, "AOXMIN", 0.5);
  t.constant(axis.toleranceX, "AOTOLX", 0.0001);
  t.constant(axis.toleranceF, "AOTOLF", 1e-10);
  t.constant(axis.factor, "AOFACT", 0.001);

  t.row(o.monteCarloSamples, "MCNSIM", "DIST SIM MCA", 1000, continued);
  t.row(o.latinHypercubeSamples, "LHNDIV", "DIST SIM LHS", 100, continued);
  t.row(o.meanValue.points, "FDMNPT", "MV FORM NPT", 19, continued);
  t.row(o.meanValue.gradients, "FDMMTD", "MV FORM GRAD", 1, continued);
  t.row(o.meanValue.from, "FDMFRM", "MV FORM LOW", 0.01, continued);
  t.row(o.meanValue.to, "FDMTO", "MV FORM UPP", 0.99, continued);

  t.row(o.inverse.method, "GDXOMT", "GDS XFPOPT MT", 1);
  t.row(o.inverse.maxIterations, "GDXUMI", "GDS XFPUNM MI", 40);
  t.row(o.inverse.maxTrials, "GDXUMS", "GDS XFPUNM MS", 10);
  t.row(o.inverse.accuracy, "GDXUEP", "GDS XFPUNM CC", 1.726335e-07);

  // Results keep -1 for yes in two of them.
  t.row(o.onScreen, "DBGSCR", "SHO INTM RES", 0, continued);
  t.row(o.printsPoints, "DBGPNT", "SHO INTM PNT", 0,
        {.coding = {{1, -1}}, .alsoOnContinue = true, .on = -1});
  t.row(o.printsGradients, "DBGGRD", "SHO INTM GRD", 0,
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

const OptionRow* optionOfSetting(std::string_view key) {
  for (const OptionRow& row : optionTable())
    if (!row.setting.empty() && row.setting == trimEnd(key)) return &row;
  return nullptr;
}

}  // namespace korvelt
