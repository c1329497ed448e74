#include "envfatigue/reports/spectra.h"

#include <algorithm>
#include <iterator>
#include <optional>

#include "base/listing/report_table.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "envfatigue/data/functions.h"

namespace korvelt {
namespace {

// ---- Parameters

constexpr FieldForm fixed = FieldForm::Fixed, exponent = FieldForm::Exponent;

struct SpectrumTable {
  std::string_view type, title;
  std::vector<PrintField> fields;       // behind name, height and period
  std::vector<std::size_t> parameters;  // of each of them, counted from 1
};

const PrintField peakFrequency{"OmgP", "Angular peak frequency", fixed, 6, 3};
const SpectrumTable spectrumTables[] = {
    {"WAV-SPC-PM", "Pierson-Moskowitz Wave Spectra", {peakFrequency}, {4}},
    {"WAV-SPC-JONSWAP",
     "Jonswap Wave Spectra",
     {peakFrequency,
      {"Alhpa", "Slope parameter", exponent, 9, 3},
      {"Gamma", "Peak enhancement factor", fixed, 7, 3},
      {"SigmaA", "Left width", fixed, 7, 3},
      {"SigmaB", "Right width", fixed, 7, 3}},
     {4, 5, 6, 7, 8}},
    {"WAV-SPC-GAMMA",
     "General Gamma Wave Spectra",
     {{"L-para", "L-parameter", fixed, 6, 3}, {"N-para", "N-parameter", fixed, 6, 3}},
     {5, 6}},
    {"WAV-SPC-USER", "User-Specified Wave Spectra", {}, {}},
    {"WAV-SPC-TH",
     "Thorsethaugen Wave Spectra",
     {peakFrequency, {"Tp", "Peak period", fixed, 6, 3}},
     {4, 5}},
    {"WAV-SPC-OCHIHUBB",
     "Ochi-Hubble Wave Spectra",
     {{"HsS", "Significant wave height of swell-part", fixed, 6, 3},
      {"TpS", "Peak period of swell-part", fixed, 6, 3},
      {"GammS", "Shape parameter of swell-part", exponent, 9, 3},
      {"HsW", "Significant wave height of wind-part", fixed, 6, 3},
      {"TpW", "Peak period of wind-part", fixed, 6, 3},
      {"GammW", "Shape parameter of wind-part", exponent, 9, 3}},
     {4, 5, 6, 7, 8, 9}},
    {"WAV-SPC-ISSC", "ISSC Wave Spectra", {peakFrequency}, {4}}};

ReportTable startSpectrumTable(const SpectrumTable& spectrum) {
  ReportLayout layout{.name = "WSPFUN",
                      .header = {std::string(spectrum.title)},
                      .fields = {{"Name", "Name of the wave spectrum", FieldForm::Text, 8},
                                 {"Hs", "Significant wave height", exponent, 9, 3}}};
  if (spectrum.type == "WAV-SPC-ISSC")
    layout.fields.push_back({"T1", "Mean period", fixed, 7, 3});
  else
    layout.fields.push_back({"Tz", "Zero upcrossing period", fixed, 7, 3});
  std::ranges::copy(spectrum.fields, std::back_inserter(layout.fields));
  ReportTable table(layout);
  table.begin();
  return table;
}

void writeSpectrum(ReportTable& table, const SpectrumTable& spectrum, const std::string& name,
                   const SeaFunction& function) {
  const auto put = [&](int field, std::size_t parameter) {
    if (parameter <= function.parameters.size()) PTPDVA(field, function.parameters[parameter - 1]);
  };
  PTPCVA(1, name);
  put(2, 2);
  put(3, 3);
  int field = 4;
  for (const std::size_t parameter : spectrum.parameters) put(field++, parameter);
  table.record();
}

// Prints those of the names that are spectra of this type.
Status printSpectra(const SpectrumTable& spectrum, const std::vector<std::string>& names) {
  std::optional<ReportTable> table;
  for (const std::string& name : names) {
    SeaFunction function;
    if (table && !table->goesOn()) break;
    if (!functionExists(name, spectrum.type) || EFTFUN(name, function) != Status::Ok) continue;
    if (!table) table = startSpectrumTable(spectrum);
    writeSpectrum(*table, spectrum, name, function);
  }
  return table ? table->finish() : Status::Ok;
}

// ---- Points

constexpr std::size_t longestHeading = 44;

Status printPoints(const std::string& name, const std::string& what, const SeaFunction& function) {
  const int perRow = isPrintedOnScreen() ? 3 : 1;
  ReportLayout layout{.name = "DMPSPC", .header = {"Print of " + what + ": " + name}, .fields = {}};
  std::vector<std::string> titles{"", "   Print of " + what + ": " + name};
  if (const std::string& text = function.texts[0]; !text.empty()) {
    layout.header.push_back(text.substr(0, longestHeading));
    titles.push_back("   " + text);
  }
  for (int i = 0; i < perRow; ++i) {
    layout.fields.push_back({"Freq", "Angular frequency", exponent, 10, 3});
    layout.fields.push_back({"Ordinate", "Spectrum/function ordinate", exponent, 10, 3});
  }
  ReportTable table(layout);
  table.onScreen(titles);
  table.line();
  table.headings();
  if (function.type == "WAV-SPC-GAMMA") {
    table.line("No spectrum ordinates exist for a general gamma spectrum");
    table.line();
    return table.finish();
  }
  const int count =
      static_cast<int>(std::min(function.abscissae.size(), function.ordinates.size()));
  for (int i = 0; i < count && table.goesOn(); ++i) {
    const int field = 2 * (i % perRow) + 1;
    PTPDVA(field, function.abscissae[i]);
    PTPDVA(field + 1, function.ordinates[i]);
    if ((i + 1) % perRow == 0 || i + 1 == count) table.record();
  }
  table.line();
  return table.finish();
}

Status printConstantDamping(const std::string& name, const SeaFunction& function) {
  // The table has no rows: it only gives the page its heading.
  ReportTable table({.name = "EQUDAM",
                     .header = {"Print of constant damping: " + name},
                     .fields = {{"Freq", "", exponent, 10, 3}}});
  table.line();
  table.line("Print of constant damping function: " + name);
  if (!function.texts[0].empty()) table.line(function.texts[0]);
  table.line();
  table.line("Damping as fraction of critical damping:  " +
             CSDBLT(function.parameters.at(0), 3, 10));
  table.line();
  return table.finish();
}

// Prints functions one after the other. 1 after an error, whose message is there.
Status printFunctions(const std::vector<std::string>& names, const std::string& what) {
  PTNEWP();
  for (const std::string& name : names) {
    SeaFunction function;
    if (PTPEND()) return Status::Ok;
    if (EFTFUN(name, function) != Status::Ok) return Status::Failed;
    const bool isConstant = function.type == functionType::constantDamping;
    const Status status =
        isConstant ? printConstantDamping(name, function) : printPoints(name, what, function);
    if (status != Status::Ok) return status;
  }
  return Status::Ok;
}

}  // namespace

Status EFPWSP(const std::vector<std::string>& names) {
  PTNEWP();
  for (const SpectrumTable& spectrum : spectrumTables) {
    if (printSpectra(spectrum, names) != Status::Ok) return Status::Failed;
    if (PTPEND()) break;
  }
  return Status::Ok;
}

Status EFPRSP(const std::vector<std::string>& names, const std::string& what) {
  return printFunctions(names, what);
}

Status EFPDMP(const std::vector<std::string>& names) {
  return printFunctions(names, "response spectrum/function");
}

}  // namespace korvelt
