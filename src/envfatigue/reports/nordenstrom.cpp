#include "envfatigue/reports/nordenstrom.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>
#include <vector>

#include "base/listing/report_table.h"
#include "base/messages.h"
#include "base/number_fields.h"
#include "base/text.h"
#include "envfatigue/data/environment.h"

namespace korvelt {
namespace {

struct VisualPeriod {
  double period, probability, h0, excess, gamma;
};

// The numbers of the model, as they stand in the record's parameters.
struct NordenstromModel {
  explicit NordenstromModel(std::span<const double> p)
      : heights(static_cast<int>(p[4])),
        periods(static_cast<int>(p[5])),
        isLogNormal(p[6] > 0.5),
        deviations(static_cast<int>(p[7])),
        largestHeight(p[8]),
        ah(p[9]),
        bh(p[10]),
        steepness(p[11]),
        at(p[12]),
        bt(p[13]),
        variation(p[14]) {
    constexpr std::size_t first = 15, width = 5;
    const std::size_t count = std::min(static_cast<std::size_t>(p[3]), (p.size() - first) / width);
    for (std::size_t i = 0; i < count; ++i) {
      const double* row = &p[first + i * width];
      visual.push_back({row[0], row[1], row[2], row[3], row[4]});
    }
  }

  int heights, periods;
  bool isLogNormal;
  int deviations;
  double largestHeight, ah, bh, steepness, at, bt, variation;
  std::vector<VisualPeriod> visual;
};

// The zero up-crossing periods that the model uses, evenly spaced on a logarithmic scale; empty
// when so many standard deviations go below a period of 0.
std::vector<double> crossingPeriods(const NordenstromModel& model) {
  if (model.visual.empty()) return {};
  const double spread = model.deviations * model.variation;
  if (!model.isLogNormal && spread >= 1) return {};
  const double lowest =
      model.isLogNormal
          ? std::exp(-model.deviations * std::sqrt(std::log1p(model.variation * model.variation)))
          : 1 - spread;
  const double highest = model.isLogNormal ? 1 / lowest : 2 - lowest;
  const double first = model.at * std::pow(model.visual.front().period, model.bt) * lowest;
  const double last = model.at * std::pow(model.visual.back().period, model.bt) * highest;
  std::vector<double> periods(std::max(model.periods, 1), last);
  for (int i = 0; i + 1 < model.periods; ++i)
    periods[i] = first * std::pow(last / first, double(i) / (model.periods - 1));
  return periods;
}

void writeLines(ReportTable& table, int needed, std::initializer_list<std::string_view> lines) {
  table.need(needed);
  table.space(2);
  for (const std::string_view text : lines) table.line(text);
}

// A line of numbers that end in these columns.
struct PlacedNumber {
  int lastColumn;
  std::string text;
};
void writeNumbers(ReportTable& table, std::initializer_list<PlacedNumber> numbers) {
  std::string text;
  for (const auto& [lastColumn, number] : numbers)
    placeText(text, lastColumn - static_cast<int>(number.size()) + 1, number);
  table.line(text);
}
std::string fixed(double number) { return fixedField(number, 7, 3); }

void writeVisualPeriods(ReportTable& table, const NordenstromModel& model) {
  constexpr double smallest = 0.001;
  writeLines(table, 5,
             {"Parameters of Distributions of Visual Wave Heigths (Hv):",
              "========================================================",
              " Period Tv    Prob(Tv)      H0       HC-H0      Gamma",
              "-----------  ----------  --------  ---------  ---------"});
  for (const auto& [period, probability, h0, excess, gamma] : model.visual) {
    const PlacedNumber likelihood = probability > smallest
                                        ? PlacedNumber{21, fixed(probability)}
                                        : PlacedNumber{23, exponentField(probability, 10, 3)};
    writeNumbers(
        table,
        {{9, fixed(period)}, likelihood, {32, fixed(h0)}, {43, fixed(excess)}, {54, fixed(gamma)}});
  }
}

void writePeriodRelation(ReportTable& table, const NordenstromModel& model) {
  writeLines(table, 11,
             {"Relationship, Zero Upcrossing Period (Tz) & Visual Period (Tv):",
              "===============================================================", ""});
  if (model.isLogNormal) {
    table.line("     Probability Distribution of Tz: Log-Normal");
    table.line("     Standard Formula Used         : Tz = AT * Tv**BT");
  } else {
    table.line("     Probability Distribution of Tz is Normal");
  }
  table.line();
  table.line("NumbOf Tz  NumbOf SD  Cond Coeff     AT        BT");
  table.line("---------  ---------  ----------  --------  --------");
  writeNumbers(table, {{6, std::to_string(model.periods)},
                       {17, std::to_string(model.deviations)},
                       {30, fixed(model.variation)},
                       {41, fixed(model.at)},
                       {51, fixed(model.bt)}});
}

void writeHeightRelation(ReportTable& table, const NordenstromModel& model) {
  writeLines(table, 10,
             {"Significant Wave Heights (Hs) and Wave Height Limitation:",
              "=========================================================", "",
              "     Standard Formula Used: Hs = AH * Hv**BH", "",
              "NumbOf Hs  Max Value  Steepness     AH        BH",
              "---------  ---------  ---------  --------  --------"});
  writeNumbers(table, {{6, std::to_string(model.heights)},
                       {19, fixed(model.largestHeight)},
                       {30, fixed(model.steepness)},
                       {40, fixed(model.ah)},
                       {50, fixed(model.bh)}});
}

void writeLimits(ReportTable& table, const NordenstromModel& model) {
  const std::vector<double> periods = crossingPeriods(model);
  if (periods.empty()) {
    say(Level::Warning,
        "The periods of the model have no lower bound above 0: too many standard deviations");
    return table.line();
  }
  const double gravity = get(seaSettings.gravity);
  writeLines(table, model.periods + 7,
             {"Zero Upcrossing Periods and Limiting Sign. Wave Heigths Used:",
              "=============================================================", "",
              "Period Tz    Limit Of Hs", "---------    -----------"});
  for (const double period : periods) {
    const double limit = model.steepness * gravity * period * period / (2 * std::numbers::pi);
    writeNumbers(table, {{8, fixed(period)}, {22, fixed(limit)}});
  }
  table.line();
}

}  // namespace

Status EFPNOR(const std::string& name, const WaveStatisticsData& statistics) {
  constexpr std::size_t fewestNumbers = 20;
  if (statistics.parameters.size() < fewestNumbers) return Status::Ok;
  const NordenstromModel model(statistics.parameters);
  const int textWidth = std::max(static_cast<int>(statistics.description.size()), 1);
  PTNEWP();
  ReportTable table({.name = "PRINOR",
                     .header = {"Wave statistic using", "Nordenstroems model"},
                     .fields = {{name + " :", "", FieldForm::Text, 10},
                                {statistics.description, "", FieldForm::Text, textWidth}}});
  table.headings();
  writeVisualPeriods(table, model);
  writePeriodRelation(table, model);
  writeHeightRelation(table, model);
  writeLimits(table, model);
  return table.finish();
}

}  // namespace korvelt
