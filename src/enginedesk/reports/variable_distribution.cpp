// A variable's distribution at given probabilities or values.
#include <cmath>
#include <optional>
#include <utility>

#include "base/number_fields.h"
#include "base/refusal.h"
#include "base/text.h"
#include "distributions/distribution.h"
#include "distributions/extremes.h"
#include "distributions/tables.h"
#include "engine/objects/assignments.h"
#include "enginedesk/reports/distribution_table.h"

namespace korvelt {
namespace {

using Given = DistributionPoints::Given;

ReportLayout definitionLayout(Given given) {
  return sideBySide({.name = "DISTB1",
                     .header = {"UNI-VARIATE DISTRIBUTION", titleOf(given)},
                     .fields = {{"Variable", "Name of distribution variable", FieldForm::Text, 12},
                                {"Type", "Type of distribution", FieldForm::Text, 12},
                                {"Parameter", "Input parameter", FieldForm::Text, 12},
                                {"Value", "Input value", FieldForm::Exponent, 16, 9}},
                     // The columns of the table that follows
                     .notes = {"Fractile     Fractilies", "Distr        Distribution function",
                               "Compl        Complementary distribution function",
                               "Density      Density function"}});
}

class ValueTable {
 public:
  ValueTable(const Distribution& distribution, Given given)
      : distribution_(distribution),
        isDiscrete_(DISPRP(distribution.family(), FamilyProperty::Discrete)),
        table_(distributionLayout("DISTB2", "UNI-VARIATE DISTRIBUTION", given)) {
    table_.space();
    table_.headings();
  }

  void print(const DistributionPoints& points) {
    switch (points.given) {
      case Given::UsualProbabilities:
        for (const double probability : usualProbabilities)
          if (!atProbability(probability, true)) return;
        return;
      case Given::Probabilities:
        for (const double probability : points.points)
          if (probability > 0 && probability < 1 && !atProbability(probability, false)) return;
        return;
      case Given::Values:
        for (const double value : points.points)
          if (!atValue(value)) return;
        return;
      case Given::Steps:
        return inSteps(points.steps);
      case Given::Samples:  // a variable has none
        return;
    }
  }

  Status finish() {
    table_.space();
    return table_.finish();
  }

 private:
  enum Column { Fractile = 1, Distr, Compl, Density };

  static void put(Column column, bool isKnown, double value) {
    if (isKnown)
      PTPDVA(column, value);
    else
      PTPFTX(column, "Error");
  }

  // Whether a row would only repeat the value before it.
  bool isRepeated(double value) {
    if (last_ == value) return true;
    last_ = value;
    return false;
  }

  bool atProbability(double probability, bool skipsRepeated) {
    double value = 0;
    const bool isKnown = DISPTZ(distribution_, probability, value) == Status::Ok;
    if (isKnown && isDiscrete_) return (skipsRepeated && isRepeated(value)) || atValue(value);
    put(Fractile, isKnown, value);
    PTPDVA(Distr, probability);
    PTPDVA(Compl, 1 - probability);
    if (isKnown) putDensity(value);
    return table_.record();
  }

  bool compute(DensityMode mode, double value, DensityResult& result) const {
    return DISDDI(distribution_, mode, value, result, Report::Off) == Status::Ok;
  }

  void putDensity(double value) {
    DensityResult result;
    const bool isKnown = compute(DensityMode::Density, value, result);
    put(Density, isKnown, result.density);
  }

  // Far out, what is too small for a number is 0.
  bool atValue(double value) {
    lower_ = upper_ = {};
    DensityResult logarithm;
    const bool hasDensity =
        compute(DensityMode::Density, value, lower_) ||
        (compute(DensityMode::LogDensity, value, logarithm) && logarithm.density < 0);
    const bool hasLower = compute(DensityMode::Lower, value, lower_);
    const bool hasUpper = compute(DensityMode::Upper, value, upper_);
    PTPDVA(Fractile, value);
    put(Distr, hasLower || upper_.probability == 1, lower_.probability);
    put(Compl, hasUpper || lower_.probability == 1, upper_.probability);
    put(Density, hasDensity, lower_.density);
    return table_.record();
  }

  void warn(const std::string& text) {
    PTPFTX(Fractile, " ** Warning: " + text, TextRoom::RestOfLine);
    table_.record();
  }

  static std::string numberOf(double value) { return exponentField(value, 16, 9); }

  // The density of so many steps should have the integral 1, and each probability be that of the
  // normal fractile.
  void inSteps(int steps) {
    constexpr double widest = 4, closeEnough = 1e-5, fewForIntegral = 100, roughly = 0.01;
    double integral = 0;
    std::optional<std::pair<double, double>> before;  // value and density
    for (int i = 0; i < steps; ++i) {
      const double z = steps == 1 ? 0 : 2 * widest * i / (steps - 1) - widest;
      double value = 0;
      if (DISVTZ(distribution_, z, value, Report::Off) != Status::Ok) {
        PTPFTX(Fractile, "Error", TextRoom::RestOfLine);
        if (!table_.record()) return;
        continue;
      }
      if (isRepeated(value)) continue;
      if (!atValue(value)) return;
      if (isDiscrete_) continue;
      const double below = normalProbability(z), above = normalProbability(-z);
      if (std::abs(lower_.probability / below - 1) > closeEnough)
        warn("    " + numberOf(below) + " is the correct distribution");
      if (std::abs(upper_.probability / above - 1) > closeEnough)
        warn("Correct value is     " + numberOf(above));
      if (before) integral += (value - before->first) * (lower_.density + before->second) / 2;
      before = {value, lower_.density};
    }
    if (!isDiscrete_ && steps >= fewForIntegral && std::abs(integral - 1) > roughly)
      warn("Integral under density is " + numberOf(integral));
  }

  const Distribution& distribution_;
  bool isDiscrete_;
  ReportTable table_;
  std::optional<double> last_;
  DensityResult lower_, upper_;  // of the last value
};

Status printDefinition(const std::string& variable, const Distribution& distribution, Given given) {
  enum Column { Variable = 1, Type, Parameter, Value };
  ReportTable table(definitionLayout(given));
  table.explainFields();
  table.space(2);
  table.box({"Distribution of " + variable});
  table.space();
  table.headings();
  PTPCVA(Variable, variable);
  PTPCVA(Type, DISNAM(distribution.family()));
  int position = 0;
  const std::size_t shown = distribution.family() == family::spline
                                ? std::min<std::size_t>(2, distribution.input().size())
                                : distribution.input().size();
  for (const double value : distribution.input().first(shown)) {
    PTPCVA(Parameter, DISPNM(distribution.sequence(), distribution.dimension(), ++position));
    PTPDVA(Value, value);
    if (!table.record()) break;
  }
  int extreme = 0;
  if (table.goesOn() && PIEXTV(variable, extreme) == Status::Ok && isExtreme(extreme)) {
    PTPCVA(Parameter, extreme > 0 ? "Max of" : "Min of");
    PTPFTX(Value, ' ' + std::to_string(std::abs(extreme)));
    table.record();
  }
  return table.finish();
}

}  // namespace

Status RPDIST(const std::string& variable, const DistributionPoints& points) {
  PTNEWP();
  Distribution distribution;
  if (PIGECP(variable, distribution) != Status::Ok)
    return refuseAt(Level::Note, "It is not possible to print variable:", variable);
  if (distribution.dimension() != 1)
    return refuseAt(Level::Note, variable, "is not univariate and will not be printed");
  if (const Status status = printDefinition(variable, distribution, points.given);
      status != Status::Ok)
    return status;
  if (PTPEND()) return Status::Ok;
  ValueTable values(distribution, points.given);
  values.print(points);
  return values.finish();
}

}  // namespace korvelt
