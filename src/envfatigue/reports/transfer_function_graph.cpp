#include "envfatigue/reports/transfer_function_graph.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "base/number_fields.h"
#include "base/numbers.h"
#include "base/refusal.h"
#include "base/text.h"
#include "drawing/displays.h"
#include "drawing/graph.h"
#include "drawing/graph_display.h"
#include "drawing/session.h"
#include "envfatigue/data/environment.h"
#include "envfatigue/data/transfer_functions.h"
#include "envfatigue/reports/graph_abscissa.h"
#include "numerics/angles.h"

namespace korvelt {
namespace {

using Ordinates = SeaSettings::Ordinates;

constexpr int kindLine = 5, contentLine = 6, descriptionLine = 7;  // of the title

struct NamedFunction {
  std::string name;
  TransferFunction function = {};
};

// One response, ready to be drawn.
struct ResponseCurve {
  std::string name, description, abscissaTitle;
  double direction = 0, froude = 0;
  std::vector<double> abscissae{}, amplitudes{}, phases{}, real{}, imaginary{};
};

ResponseCurve curveOf(const std::string& name, const TransferFunction& function,
                      const TransferData& data) {
  ResponseCurve curve{.name = name,
                      .description = function.texts[0],
                      .abscissaTitle = abscissaTitle(function.texts[1]),
                      .direction = data.direction,
                      .froude = data.froude,
                      .abscissae = data.response.frequencies};
  for (const std::complex<double>& value : data.response.values) {
    curve.amplitudes.push_back(std::abs(value));
    curve.phases.push_back(std::arg(value) * degreesPerRadian);
    curve.real.push_back(value.real());
    curve.imaginary.push_back(value.imag());
  }
  EFCAXS(function.depth, curve.abscissae,
         {&curve.amplitudes, &curve.phases, &curve.real, &curve.imaginary});
  return curve;
}

std::vector<NamedFunction> readFunctions(const std::vector<std::string>& names) {
  std::vector<NamedFunction> functions;
  for (const std::string& name : names) {
    NamedFunction each{name};
    if (transferFunctionExists(name) && readTransferFunction(name, each.function) == Status::Ok)
      functions.push_back(std::move(each));
  }
  return functions;
}

// What of the choice there is, in its order.
std::vector<ResponseCurve> chosenCurves(const std::vector<NamedFunction>& functions,
                                        const TransferChoice& choice, Ordinates ordinates) {
  const std::vector<double> froudes =
      choice.froudes.empty() ? std::vector<double>{0} : choice.froudes;
  std::vector<ResponseCurve> curves;
  for (const auto& [name, function] : functions) {
    if (ordinates != Ordinates::Amplitude && !function.isComplex) continue;
    for (const double direction : choice.directions) {
      for (const double froude : froudes) {
        const TransferData* data = findData(function, direction, froude);
        if (data == nullptr || data->response.frequencies.empty()) continue;
        curves.push_back(curveOf(name, function, *data));
      }
    }
  }
  return curves;
}

// ---- Titles

std::string left(const std::string& field) { return std::string(CsTrim(field)); }

void setTitles(std::string_view kind, const ResponseCurve& curve, const TransferChoice& choice,
               bool isOnlyOne) {
  std::string content;
  if (isOnlyOne || choice.names.size() == 1) content = "Name: " + curve.name;
  if (isOnlyOne || choice.directions.size() == 1)
    content += (content.empty() ? "" : "  ") + ("Direction: " + CSDBLT(curve.direction));
  if (isOnlyOne ? !choice.froudes.empty() : choice.froudes.size() == 1)
    content += (content.empty() ? "" : "  ") + ("Froude Number: " + CSDBLT(curve.froude));
  setPVOTIT(kindLine, kind);
  setPVOTIT(contentLine, content);
  const bool isDescribed = choice.names.size() == 1 && CsUpper(curve.description) != "NONE";
  setPVOTIT(descriptionLine, isDescribed ? curve.description : "");
}

// ---- Drawing

bool addCurve(const ResponseCurve& response, const std::vector<double>& ordinates,
              std::string_view label) {
  int curve;
  return PVCUR2(response.abscissae, ordinates, label, CurveType::Points, curve);
}

// Without any response the axis starts at 0.
void setAmplitudeAxis(std::span<const ResponseCurve> curves) {
  constexpr double nothing = 0.0001;
  double largest = 0;
  for (const ResponseCurve& curve : curves)
    for (const double amplitude : curve.amplitudes) largest = std::max(largest, amplitude);
  if (largest <= nothing && !PVOALM(Axis::Y)) setPVOALM(Axis::Y, AxisLimits{0, 1, 0.25});
  setPVOATI(Axis::Y, "Amplitude");
}

Status drawAmplitudes(const std::vector<ResponseCurve>& curves, const TransferChoice& choice) {
  for (const ResponseCurve& curve : curves) {
    std::string label = curve.name + "  Dir=" + left(fixedField(curve.direction, 6, 1));
    if (!choice.froudes.empty()) label += "  Fro=" + left(fixedField(curve.froude, 6, 2));
    if (!addCurve(curve, curve.amplitudes, label)) {
      fill("Too many curves. Display of $$$$$$$$ $$$.$", curve.name, curve.direction);
      if (!choice.froudes.empty()) MSGTXT(1, fixedField(curve.froude, 5, 2));
      MSGTXT(1, "ignored");
      MSGUSE(Level::Note);
    }
  }
  setAmplitudeAxis(curves);
  setPVOATI(Axis::X, curves.back().abscissaTitle);
  return PVDGRA();
}

Status drawParts(const ResponseCurve& curve) {
  if (!addCurve(curve, curve.real, "Real part") ||
      !addCurve(curve, curve.imaginary, "Imaginary part"))
    return Status::Failed;
  setPVOATI(Axis::X, curve.abscissaTitle);
  setPVOATI(Axis::Y, "Real / Imaginary part");
  return PVDGRA();
}

void setPhaseAxis() {
  setPVOALM(Axis::Y, AxisLimits{-180, 180, 90});
  setPVOATI(Axis::Y, "Phase");
}

// Draws one of two graphs that share the page.
Status drawPart(std::string_view display, const ResponseCurve& curve, bool isPhase) {
  if (PVBDIS(DisplayType::Graph, display) != Status::Ok) return Status::Failed;
  Status status = Status::Failed;
  if (addCurve(curve, isPhase ? curve.phases : curve.amplitudes, "")) {
    setPVOATI(Axis::X, curve.abscissaTitle);
    if (isPhase)
      setPhaseAxis();
    else
      setAmplitudeAxis({&curve, 1});
    status = PVDGRA();
  }
  PVEDIS();
  return status;
}

// The phase stands above the amplitude, and has all titles above it.
Status drawPhaseAndAmplitude(const ResponseCurve& curve, const TransferChoice& choice) {
  constexpr std::string_view amplitudes = "VERUR GRAPH", phases = "VERUR PHASE";
  constexpr int userLines = 4;
  PVKCUR();
  for (const std::string_view display : {amplitudes, phases}) {
    const bool isKnown = hasDisplay(DisplayType::Graph, display);
    if ((isKnown ? PVIDIS : PVNDIS)(DisplayType::Graph, display) != Status::Ok)
      return Status::Failed;
  }
  if (PVGSET() != Status::Ok) return Status::Failed;
  std::vector<std::string> userTitles;
  for (int i = 1; i <= userLines; ++i) userTitles.push_back(PVOTIT(i));
  const auto used = std::ranges::count_if(userTitles, [](const auto& t) { return !t.empty(); });
  const double border = 0.6 - 0.05 * static_cast<double>(used);
  if (PVSVPT(DisplayType::Graph, amplitudes, {{0, 1}, {0, border}}) != Status::Ok ||
      PVSVPT(DisplayType::Graph, phases, {{0, 1}, {border, 1}}) != Status::Ok ||
      PVBDRW() != Status::Ok)
    return Status::Failed;
  for (int i = 1; i <= descriptionLine; ++i) setPVOTIT(i, "");
  Status status = drawPart(amplitudes, curve, false);
  for (int i = 1; i <= userLines; ++i) setPVOTIT(i, userTitles[i - 1]);
  setTitles("Phase and Amplitude of Transfer Function", curve, choice, true);
  if (status == Status::Ok) status = drawPart(phases, curve, true);
  return PVEDRW(status);
}

Status draw(const std::vector<NamedFunction>& functions, const TransferChoice& choice) {
  const auto ordinates = get(seaSettings.ordinates);
  const std::vector<ResponseCurve> curves = chosenCurves(functions, choice, ordinates);
  if (curves.empty()) return refuseNow("No Transfer function is displayed");
  if (ordinates != Ordinates::Amplitude && curves.size() > 1)
    say(Level::Note, "Phases and parts are shown of one response at a time: of",
        curves.front().name, "for the wave direction", curves.front().direction);
  if (ordinates == Ordinates::PhaseAndAmplitude)
    return drawPhaseAndAmplitude(curves.front(), choice);
  return drawGraph([&] {
    const bool hasParts = ordinates == Ordinates::RealAndImaginary;
    setTitles(hasParts ? "Real and Imaginary part of Transfer Function"
                       : "Amplitude of Transfer Function",
              curves.front(), choice, hasParts);
    return hasParts ? drawParts(curves.front()) : drawAmplitudes(curves, choice);
  });
}

}  // namespace

Status EFDGRA(const TransferChoice& choice) {
  const std::vector<NamedFunction> functions = readFunctions(choice.names);
  return showDrawing([=] { return draw(functions, choice); });
}

}  // namespace korvelt
