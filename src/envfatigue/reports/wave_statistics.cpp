#include "envfatigue/reports/wave_statistics.h"

#include <algorithm>
#include <cmath>

#include "base/listing/print_table.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/data/wave_statistics.h"
#include "envfatigue/reports/nordenstrom.h"
#include "envfatigue/reports/table_start.h"

namespace korvelt {
namespace {

// ---- Columns

// Where the number in a column comes from, beside the cell itself: a parameter of its spectrum.
struct ShapeColumn {
  PrintField field;
  std::string_view type;  // of the spectra that have it
  std::size_t parameter;
};

struct DiagramTable {
  std::string_view type, name;
  PrintField height, period;
  std::vector<ShapeColumn> shape;
  PrintField spectrum;  // its short name
  bool hasSpreading, countsPoints;
};

const DiagramTable diagramTables[] = {
    {statisticsType::scatter,
     "PRISCA",
     {"Hs", "Significant wave height", FieldForm::Exponent, 9, 3},
     {"Tz", "Zero upcrossing period", FieldForm::Fixed, 7, 3},
     {{{"L-param", "L-parameter in the General Gamma spectrum", FieldForm::Fixed, 6, 3},
       functionType::generalGamma,
       1},
      {{"N-param", "N-parameter in the General Gamma spectrum", FieldForm::Fixed, 6, 3},
       functionType::generalGamma,
       2},
      {{"Gamma", "Enhancement factor in the JONSWAP spectrum", FieldForm::Fixed, 7, 3},
       functionType::jonswap,
       1},
      {{"SigmaA", "Left width of the JONSWAP spectrum", FieldForm::Fixed, 6, 3},
       functionType::jonswap,
       2},
      {{"SigmaB", "Right width of the JONSWAP spectrum", FieldForm::Fixed, 6, 3},
       functionType::jonswap,
       3}},
     {"Typ", "Type of wave spectrum shape", FieldForm::Text, 3},
     true,
     true},
    {statisticsType::isscScatter,
     "PRISSC",
     {"Hs", "Significant wave height", FieldForm::Exponent, 9, 3},
     {"T1", "Mean period", FieldForm::Fixed, 8, 4},
     {},
     {"Type", "Type of wave spectrum shape", FieldForm::Text, 4},
     true,
     true},
    {statisticsType::twoPeakScatter,
     "PRIAPS",
     {"Hs swell", "Significant wave height, swell", FieldForm::Exponent, 9, 3},
     {"Tp swell", "Wave height period, swell", FieldForm::Fixed, 7, 3},
     {{{"Sh swell", "Shape factor, swell", FieldForm::Fixed, 7, 3}, functionType::ochiHubble, 1},
      {{"Hs wind", "Significant wave height, wind", FieldForm::Exponent, 9, 3},
       functionType::ochiHubble,
       2},
      {{"Tp wind", "Wave height period, wind", FieldForm::Fixed, 7, 3},
       functionType::ochiHubble,
       3},
      {{"Sh wind", "Shape factor, wind", FieldForm::Fixed, 7, 3}, functionType::ochiHubble, 4}},
     {"Typ", "Type of wave spectrum", FieldForm::Text, 3},
     false,
     false}};

std::string_view shortName(std::string_view shape) {
  constexpr std::pair<std::string_view, std::string_view> names[] = {
      {functionType::piersonMoskowitz, "P-M"},
      {functionType::jonswap, "JON"},
      {functionType::generalGamma, "Gam"},
      {functionType::issc, "ISSC"},
      {functionType::ochiHubble, "O-H"}};
  const auto name =
      std::ranges::find(names, shape, &std::pair<std::string_view, std::string_view>::first);
  return name == std::end(names) ? "" : name->second;
}

// Fields count from 1: height and period, then how likely the cell is and its spectrum, then the
// numbers of the spectrum and the spreading. Of two peaks the numbers come first.
struct DiagramFields {
  explicit DiagramFields(const DiagramTable& table) {
    const int numbers = static_cast<int>(table.shape.size());
    const bool numbersFirst = table.type == statisticsType::twoPeakScatter;
    likelihood = numbersFirst ? 3 + numbers : 3;
    type = likelihood + 1;
    firstNumber = numbersFirst ? 3 : type + 1;
    spreading = firstNumber + numbers;
  }
  int likelihood, type, firstNumber, spreading;
};

bool isCounted(const WaveStatisticsData& statistics) {
  return statistics.parameters.size() > 2 && statistics.parameters[2] >= 2;
}

int startTable(const DiagramTable& table, const std::string& name,
               const WaveStatisticsData& statistics) {
  constexpr std::size_t longestHeading = 44;
  PTNEWP();
  (void)PTDELT(table.name);  // its heading names the diagram
  PTDEFT(table.name, Placement::Columns);
  PTTHDR("Print of scatter diagram: " + name);
  if (!statistics.description.empty()) {
    PTTHDR(std::string_view(statistics.description).substr(0, longestHeading));
  }
  PTDFLD(table.height);
  PTDFLD(table.period);
  const bool numbersFirst = DiagramFields(table).firstNumber == 3;
  const auto defineNumbers = [&] {
    for (const ShapeColumn& column : table.shape) PTDFLD(column.field);
  };
  if (numbersFirst) defineNumbers();
  if (isCounted(statistics)) {
    PTDFLD({"Occur", "Number of occurences", FieldForm::Integer, 8});
  } else {
    PTDFLD({"Prob", "Probability of occurence", FieldForm::Exponent, 10, 3});
  }
  PTDFLD(table.spectrum);
  if (!numbersFirst) defineNumbers();
  if (table.hasSpreading) {
    PTDFLD({"WaveSpr", "Name of the spreading function if short crested", FieldForm::Text, 8});
  }
  if (const int status = PTTEND()) return status;
  std::vector<std::string> titles{"Name:       " + name};
  if (!statistics.description.empty()) titles.push_back("Decription: " + statistics.description);
  return startListing(table.name, titles);
}

// ---- Rows

int putShape(const DiagramTable& table, const std::string& name) {
  SeaFunction shape;
  if (EFTFUN(name, shape) != 0) return 1;
  const DiagramFields fields(table);
  PTPCVA(fields.type, shortName(shape.type));
  for (std::size_t i = 0; i < table.shape.size(); ++i) {
    const ShapeColumn& column = table.shape[i];
    if (column.type != shape.type || column.parameter >= shape.parameters.size()) continue;
    PTPDVA(fields.firstNumber + static_cast<int>(i), shape.parameters[column.parameter]);
  }
  return 0;
}

int writeTotals(const DiagramTable& table, const WaveStatisticsData& statistics) {
  double sum = 0;
  for (const SeaStateCell& cell : statistics.cells) sum += cell.probability;
  PTWLIN();
  PTWLIN(isCounted(statistics)
             ? "Total number of occurences: " + asText(std::lround(statistics.parameters[2]))
             : "Total probability: " + CSDBLT(sum, 3));
  if (table.countsPoints) {
    PTWLIN("Number of statistics points: " + asText(statistics.cells.size()));
  }
  return PTWLIN();
}

// The spectrum and the spreading are printed where they differ from those of the cell before.
int printDiagram(const DiagramTable& table, const std::string& name,
                 const WaveStatisticsData& statistics) {
  if (const int status = startTable(table, name, statistics)) return status;
  const DiagramFields fields(table);
  const SeaStateCell none{.spreading = ""};
  const SeaStateCell* before = &none;
  for (const SeaStateCell& cell : statistics.cells) {
    PTPDVA(1, cell.hs);
    PTPDVA(2, cell.tz);
    if (isCounted(statistics)) {
      PTPIVA(fields.likelihood,
             static_cast<int>(std::lround(cell.probability * statistics.parameters[2])));
    } else {
      PTPDVA(fields.likelihood, cell.probability);
    }
    if (cell.shape != before->shape && putShape(table, cell.shape) != 0) return 0;
    if (table.hasSpreading && cell.spreading != before->spreading) {
      PTPCVA(fields.spreading, cell.spreading);
    }
    const int status = PTWREC();
    if (status != 0 || PTPEND()) return status;
    before = &cell;
  }
  return writeTotals(table, statistics);
}

}  // namespace

int printWaveStatistics(const std::vector<std::string>& names) {
  int status = 0;
  for (const std::string& name : names) {
    WaveStatisticsData statistics;
    if (status != 0 || PTPEND()) break;
    if (readWaveStatistics(name, statistics) != 0) continue;
    const auto table = std::ranges::find(diagramTables, statistics.type, &DiagramTable::type);
    status = table == std::end(diagramTables) ? EFPNOR(name, statistics)
                                              : printDiagram(*table, name, statistics);
  }
  return endOfReport("EFCPRI", status);
}

}  // namespace korvelt
