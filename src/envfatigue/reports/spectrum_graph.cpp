#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "base/refusal.h"
#include "base/text.h"
#include "drawing/graph.h"
#include "drawing/graph_display.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/reports/graph_abscissa.h"
#include "envfatigue/reports/graphs.h"

namespace korvelt {
namespace {

// How the messages and titles name what is drawn.
struct SpectrumWords {
  std::string_view singular, title;
};

struct NamedSpectrum {
  std::string name;
  SeaFunction function;
};

std::vector<NamedSpectrum> readSpectra(const std::vector<std::string>& names,
                                       const SpectrumWords& words) {
  std::vector<NamedSpectrum> spectra;
  for (const std::string& name : names) {
    SeaFunction function;
    if (!functionExists(name)) {
      line(words.singular, name, "does not exist.");
    } else if (EFTFUN(name, function) != Status::Ok || function.ordinates.empty() ||
               function.ordinates.size() != function.abscissae.size()) {
      line(words.singular, name, "has not been calculated.");
    } else {
      spectra.push_back({name, std::move(function)});
      continue;
    }
    MSGUSE(Level::Note);
  }
  return spectra;
}

Status drawSpectra(const std::vector<NamedSpectrum>& spectra, const SpectrumWords& words) {
  int shown = 0;
  for (const auto& [name, function] : spectra) {
    int curve;
    if (PVCUR2(function.abscissae, function.ordinates, name, CurveType::Points, curve)) {
      ++shown;
      continue;
    }
    fill("Too many curves. Display of $$$$$$$$ ignored.", name);
    MSGUSE(Level::Note);
  }
  setPVOATI(Axis::Y, spectra.back().function.texts[2]);
  setPVOTIT(5, words.title);
  return shown > 0 ? PVDGRA() : Status::Failed;
}

// ---- The box with the parameters of wave spectra

struct LabelledParameter {
  std::string_view label;
  std::size_t parameter;  // counted from 1
};
using LabelledParameters = std::vector<LabelledParameter>;

const LabelledParameters& parametersOf(std::string_view type) {
  static const LabelledParameters gamma{{"Hs", 2}, {"Tz", 3}, {"Omega-P", 4}, {"l", 5}, {"n", 6}},
      twoParts{{"Hs", 2}, {"Omega-P", 4}},
      twoPeaks{{"Hs swell", 4}, {"Tp swell", 5}, {"Sh swell", 6},
               {"Hs wind", 7},  {"Tp wind", 8},  {"Sh wind", 9}},
      issc{{"Hs", 2}, {"T1", 3}, {"Omega-P", 4}},
      other{{"Hs", 2},    {"Tz", 3},      {"Omega-P", 4}, {"Alpha", 5},
            {"Gamma", 6}, {"Sigma-A", 7}, {"Sigma-B", 8}};
  if (type == "WAV-SPC-GAMMA") return gamma;
  if (type == "WAV-SPC-TH") return twoParts;
  if (type == "WAV-SPC-OCHIHUBB") return twoPeaks;
  return type == "WAV-SPC-ISSC" ? issc : other;
}

// The value that a labelled parameter has in a spectrum; NaN where it has none.
double valueOf(const SeaFunction& spectrum, std::string_view label) {
  for (const auto& [each, parameter] : parametersOf(spectrum.type))
    if (each == label && parameter <= spectrum.parameters.size())
      return spectrum.parameters[parameter - 1];
  return std::nan("");
}

// Those that all spectra have in common.
std::vector<std::string> parameterBox(const std::vector<NamedSpectrum>& spectra) {
  constexpr int labelWidth = 9, valueWidth = 11, digits = 5;
  std::vector<std::string> box{spectra.size() == 1 ? "Parameter values" : "Identical parameters"};
  for (const auto& [label, parameter] : parametersOf(spectra.front().function.type)) {
    const double value = valueOf(spectra.front().function, label);
    const auto hasIt = [&, label = label](const NamedSpectrum& spectrum) {
      return std::abs(valueOf(spectrum.function, label) - value) <= 1e-6 * std::abs(value);
    };
    if (!std::ranges::all_of(spectra, hasIt)) continue;
    box.push_back(padded(label, labelWidth) +
                  CSEDIT(CSDBLT(value, digits, valueWidth), Edit::Right, valueWidth));
  }
  if (box.size() == 1) box.clear();
  return box;
}

}  // namespace

Status EFDSPC(const std::vector<std::string>& names) {
  constexpr SpectrumWords words{"Wave spectrum", "Wave Spectrum"};
  const std::vector<NamedSpectrum> spectra = readSpectra(names, words);
  if (spectra.empty()) return refuseNow("No wave spectrum is displayed");
  return showPicture([=] {
    constexpr double deepWater = 0;
    std::vector<NamedSpectrum> shown = spectra;
    for (auto& [name, function] : shown)
      EFCAXS(deepWater, function.abscissae, {&function.ordinates});
    setPVOPTX(parameterBox(shown));
    setPVOATI(Axis::X, abscissaTitle(shown.back().function.texts[1]));
    return drawSpectra(shown, words);
  });
}

Status EFDEQS(const std::vector<std::string>& names) {
  constexpr SpectrumWords words{"Earthquake spectrum", "Earthquake Spectrum"};
  const std::vector<NamedSpectrum> spectra = readSpectra(names, words);
  if (spectra.empty()) return refuseNow("No Earthquake spectrum is displayed");
  return showPicture([=] {
    for (const Axis axis : {Axis::X, Axis::Y}) setPVOASP(axis, Spacing::Logarithmic);
    setPVOATI(Axis::X, spectra.back().function.texts[1]);
    return drawSpectra(spectra, words);
  });
}

}  // namespace korvelt
