#include "envfatigue/reports/wave_statistics.h"

#include <algorithm>
#include <cmath>

#include "base/listing/report_table.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/data/wave_statistics.h"
#include "envfatigue/reports/nordenstrom.h"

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

ReportTable startTable(const DiagramTable& diagram, const std::string& name,
                       const WaveStatisticsData& statistics) {
  constexpr std::size_t longestHeading = 44;
  ReportLayout layout{.name = std::string(diagram.name),
                      .header = {"Print of scatter diagram: " + name},
                      .fields = {diagram.height, diagram.period}};
  std::vector<std::string> titles{"", "Name:       " + name};
  if (!statistics.description.empty()) {
    layout.header.push_back(statistics.description.substr(0, longestHeading));
    titles.push_back("Decription: " + statistics.description);
  }
  const bool numbersFirst = DiagramFields(diagram).firstNumber == 3;
  const auto defineNumbers = [&] {
    for (const ShapeColumn& column : diagram.shape) layout.fields.push_back(column.field);
  };
  if (numbersFirst) defineNumbers();
  if (isCounted(statistics))
    layout.fields.push_back({"Occur", "Number of occurences", FieldForm::Integer, 8});
  else
    layout.fields.push_back({"Prob", "Probability of occurence", FieldForm::Exponent, 10, 3});
  layout.fields.push_back(diagram.spectrum);
  if (!numbersFirst) defineNumbers();
  if (diagram.hasSpreading) {
    layout.fields.push_back(
        {"WaveSpr", "Name of the spreading function if short crested", FieldForm::Text, 8});
  }
  PTNEWP();
  ReportTable table(layout);
  table.explainFields();
  table.onScreen(titles);
  table.line();
  table.headings();
  return table;
}

// ---- Rows

Status putShape(const DiagramTable& diagram, const std::string& name) {
  SeaFunction shape;
  if (EFTFUN(name, shape) != Status::Ok) return Status::Failed;
  const DiagramFields fields(diagram);
  PTPCVA(fields.type, shortName(shape.type));
  for (std::size_t i = 0; i < diagram.shape.size(); ++i) {
    const ShapeColumn& column = diagram.shape[i];
    if (column.type != shape.type || column.parameter >= shape.parameters.size()) continue;
    PTPDVA(fields.firstNumber + static_cast<int>(i), shape.parameters[column.parameter]);
  }
  return Status::Ok;
}

void writeTotals(ReportTable& table, const DiagramTable& diagram,
                 const WaveStatisticsData& statistics) {
  double sum = 0;
  for (const SeaStateCell& cell : statistics.cells) sum += cell.probability;
  table.line();
  table.line(isCounted(statistics)
                 ? "Total number of occurences: " + asText(std::lround(statistics.parameters[2]))
                 : "Total probability: " + CSDBLT(sum, 3));
  if (diagram.countsPoints)
    table.line("Number of statistics points: " + asText(statistics.cells.size()));
  table.line();
}

// The spectrum and the spreading are printed where they differ from those of the cell before.
Status printDiagram(const DiagramTable& diagram, const std::string& name,
                    const WaveStatisticsData& statistics) {
  ReportTable table = startTable(diagram, name, statistics);
  const DiagramFields fields(diagram);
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
    if (cell.shape != before->shape && putShape(diagram, cell.shape) != Status::Ok)
      return table.finish();
    if (diagram.hasSpreading && cell.spreading != before->spreading)
      PTPCVA(fields.spreading, cell.spreading);
    if (!table.record()) return table.finish();
    before = &cell;
  }
  writeTotals(table, diagram, statistics);
  return table.finish();
}

}  // namespace

Status printWaveStatistics(const std::vector<std::string>& names) {
  Status status = Status::Ok;
  for (const std::string& name : names) {
    WaveStatisticsData statistics;
    if (status != Status::Ok || PTPEND()) break;
    if (readWaveStatistics(name, statistics) != Status::Ok) continue;
    const auto diagram = std::ranges::find(diagramTables, statistics.type, &DiagramTable::type);
    status = diagram == std::end(diagramTables) ? EFPNOR(name, statistics)
                                                : printDiagram(*diagram, name, statistics);
  }
  return status;
}

}  // namespace korvelt
