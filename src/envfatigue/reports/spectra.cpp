#include "envfatigue/reports/spectra.h"

#include <algorithm>
#include <cmath>

#include "base/listing/print_table.h"
#include "base/numbers.h"
#include "database/settings.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/reports/table_start.h"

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

int startSpectrumTable(const SpectrumTable& spectrum) {
  constexpr std::string_view table = "WSPFUN";
  (void)PTDELT(table);  // its columns are those of the type
  PTDEFT(table, Placement::Columns);
  PTTHDR(spectrum.title);
  PTDFLD({"Name", "Name of the wave spectrum", FieldForm::Text, 8});
  PTDFLD({"Hs", "Significant wave height", exponent, 9, 3});
  if (spectrum.type == "WAV-SPC-ISSC") {
    PTDFLD({"T1", "Mean period", fixed, 7, 3});
  } else {
    PTDFLD({"Tz", "Zero upcrossing period", fixed, 7, 3});
  }
  for (const PrintField& field : spectrum.fields) PTDFLD(field);
  if (const int status = PTTEND()) return status;
  return startListing(table);
}

int writeSpectrum(const SpectrumTable& spectrum, const std::string& name,
                  const SeaFunction& function) {
  const auto put = [&](int field, std::size_t parameter) {
    if (parameter <= function.parameters.size()) PTPDVA(field, function.parameters[parameter - 1]);
  };
  PTPCVA(1, name);
  put(2, 2);
  put(3, 3);
  int field = 4;
  for (const std::size_t parameter : spectrum.parameters) put(field++, parameter);
  return PTWREC();
}

// ---- Points

constexpr std::size_t longestHeading = 44;

int printPoints(const std::string& name, const std::string& what, const SeaFunction& function) {
  constexpr std::string_view table = "DMPSPC";
  constexpr int screen = 1;
  const int perRow = DAGEIC("PRINT DESTIN") == screen ? 3 : 1;
  (void)PTDELT(table);  // its heading names the function
  PTDEFT(table, Placement::Columns);
  PTTHDR("Print of " + what + ": " + name);
  if (!function.texts[0].empty()) PTTHDR(function.texts[0].substr(0, longestHeading));
  for (int i = 0; i < perRow; ++i) {
    PTDFLD({"Freq", "Angular frequency", exponent, 10, 3});
    PTDFLD({"Ordinate", "Spectrum/function ordinate", exponent, 10, 3});
  }
  if (const int status = PTTEND()) return status;
  if (const int status = PTACTV(table)) return status;
  std::vector<std::string> titles{"   Print of " + what + ": " + name};
  if (!function.texts[0].empty()) titles.push_back("   " + function.texts[0]);
  tellOnScreen(titles);
  PTWLIN();
  if (const int status = PTNPAG(PageStep::ColumnHeadings)) return status;
  if (function.type == "WAV-SPC-GAMMA") {
    PTWLIN("No spectrum ordinates exist for a general gamma spectrum");
    return PTWLIN();
  }
  const int count =
      static_cast<int>(std::min(function.abscissae.size(), function.ordinates.size()));
  for (int i = 0; i < count; ++i) {
    const int field = 2 * (i % perRow) + 1;
    PTPDVA(field, function.abscissae[i]);
    PTPDVA(field + 1, function.ordinates[i]);
    if ((i + 1) % perRow != 0 && i + 1 < count) continue;
    const int status = PTWREC();
    if (status != 0 || PTPEND()) return status;
  }
  return PTWLIN();
}

int printConstantDamping(const std::string& name, const SeaFunction& function) {
  PTWLIN();
  PTWLIN("Print of constant damping function: " + name);
  if (!function.texts[0].empty()) PTWLIN(function.texts[0]);
  PTWLIN();
  PTWLIN("Damping as fraction of critical damping:  " + CSDBLT(function.parameters.at(0), 3, 10));
  return PTWLIN();
}

}  // namespace

int EFPWSP(const std::vector<std::string>& names) {
  PTNEWP();
  int status = 0;
  for (const SpectrumTable& spectrum : spectrumTables) {
    bool isStarted = false;
    for (const std::string& name : names) {
      SeaFunction function;
      if (status != 0 || PTPEND()) break;
      if (!functionExists(name, spectrum.type) || EFTFUN(name, function) != 0) continue;
      if (!isStarted) status = startSpectrumTable(spectrum);
      isStarted = true;
      if (status == 0) status = writeSpectrum(spectrum, name, function);
    }
  }
  return endOfReport("EFPWSP", status);
}

int EFPRSP(const std::vector<std::string>& names, const std::string& what) {
  PTNEWP();
  int status = 0;
  for (const std::string& name : names) {
    SeaFunction function;
    if (status != 0 || PTPEND()) break;
    if (EFTFUN(name, function) != 0) return 1;
    status = printPoints(name, what, function);
  }
  return endOfReport("EFPRSP", status);
}

int EFPDMP(const std::vector<std::string>& names) {
  constexpr std::string_view table = "EQUDAM";
  PTNEWP();
  int status = 0;
  for (const std::string& name : names) {
    SeaFunction function;
    if (status != 0 || PTPEND()) break;
    if (EFTFUN(name, function) != 0) return 1;
    if (function.type != functionType::constantDamping) {
      status = printPoints(name, "response spectrum/function", function);
      continue;
    }
    // The table has no rows: it only gives the page its heading.
    (void)PTDELT(table);
    PTDEFT(table, Placement::Columns);
    PTTHDR("Print of constant damping: " + name);
    PTDFLD({"Freq", "", exponent, 10, 3});
    status = PTTEND();
    if (status == 0) status = PTACTV(table);
    if (status == 0) status = printConstantDamping(name, function);
  }
  return endOfReport("EFPDMP", status);
}

}  // namespace korvelt
