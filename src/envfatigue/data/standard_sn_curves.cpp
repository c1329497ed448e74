// The curves of published design standards, in N and m. Standards give the design curve; where they
// tell the scatter of the tests behind it, it is kept as well.
#include "envfatigue/data/standard_sn_curves.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "envfatigue/data/sn_curves.h"

namespace korvelt {
namespace {

// The last stress range and the logarithm of the cycles on the first line, then on the second: it
// is the end of the first line, and any point of the second.
struct StandardCurve {
  std::string_view name, description;
  double m0, s0, logN0;
  double m1, s1, logN1;  // 0: no second line; s1 0: it goes on with the first
  ThicknessCorrection thickness;
  double deviation;  // of log10 K0
};

// clang-format off
constexpr StandardCurve curves[] = {
    {"ZEM-X", "ZEM X-curve (Units: N/m**2)", 4.1, 3.4e7, 8.30103, 0, 0, 0, {}, 0.4},
    {"NS-B-SEA", "NS 3472 B-curve sea cathodic (Units:N/m**2)", 4, 4.7437e7, 8.30103, 0, 0, 0, {}, 0.1821},
    {"NS-C-SEA", "NS 3472 C-curve sea cathodic (Units:N/m**2)", 3.5, 3.3221e7, 8.30103, 0, 0, 0, {}, 0.2041},
    {"NS-D-SEA", "NS 3472 D-curve sea cathodic (Units:N/m**2)", 3, 1.9659e7, 8.30103, 0, 0, 0, {}, 0.2095},
    {"NS-E-SEA", "NS 3472 E-curve sea cathodic (Units:N/m**2)", 3, 1.7299e7, 8.30103, 0, 0, 0, {}, 0.2509},
    {"NS-F-SEA", "NS 3472 F-curve sea cathodic (Units:N/m**2)", 3, 1.4671e7, 8.30103, 0, 0, 0, {}, 0.2183},
    {"NS-F2-SE", "NS 3472 F2-curve sea cathodic(Units:N/m**2)", 3, 1.2914e7, 8.30103, 0, 0, 0, {}, 0.2279},
    {"NS-G-SEA", "NS 3472 G-curve sea cathodic (Units:N/m**2)", 3, 1.0738e7, 8.30103, 0, 0, 0, {}, 0.1793},
    {"NS-T-SEA", "NS 3472 T-curve sea cathodic (Units:N/m**2)", 3, 1.939e7, 8.30103, 0, 0, 0, {}, 0.2484},
    {"NS-W-SEA", "NS 3472 W-curve sea cathodic (Units:N/m**2)", 3, 9.233e6, 8.30103, 0, 0, 0, {}, 0.1846},
    {"API-X", "API X-curve                 (Units: N/m**2)", 4.38, 3.5e7, 8.30103, 0, 0, 0, {}, 0.2838},
    {"API-XP", "API X`-curve                (Units: N/m**2)", 3.74, 2.3e7, 8.30103, 0, 0, 0, {}, 0},
    {"NO-B1-S", "NORSOK curve B1 sea cathodic (Units:N/m**2)", 3, 1.483e8, 6, 5, 5.904e7, 8, {}, 0},
    {"NO-B2-S", "NORSOK curve B2 sea cathodic (Units:N/m**2)", 3, 1.2976e8, 6, 5, 5.166e7, 8, {}, 0},
    {"NO-C-S", "NORSOK curve C sea cathodic (Units: N/m**2)", 3, 1.1586e8, 6, 5, 4.612e7, 8, {0.025, 0.025, 0.15}, 0},
    {"NO-C1-S", "NORSOK curve C1 sea cathodic (Units:N/m**2)", 3, 1.0381e8, 6, 5, 4.133e7, 8, {0.025, 0.025, 0.15}, 0},
    {"NO-C2-S", "NORSOK curve C2 sea cathodic (Units:N/m**2)", 3, 9.268e7, 6, 5, 3.69e7, 8, {0.025, 0.025, 0.15}, 0},
    {"NO-D-S", "NORSOK curve D sea cathodic (Units: N/m**2)", 3, 8.341e7, 6, 5, 3.321e7, 8, {0.025, 0.025, 0.2}, 0},
    {"NO-E-S", "NORSOK curve E sea cathodic (Units: N/m**2)", 3, 7.414e7, 6, 5, 2.952e7, 8, {0.025, 0.025, 0.2}, 0},
    {"NO-F-S", "NORSOK curve F sea cathodic (Units: N/m**2)", 3, 6.58e7, 6, 5, 2.62e7, 8, {0.025, 0.0249, 0.25}, 0},
    {"NO-F1-S", "NORSOK curve F1 sea cathodic (Units:N/m**2)", 3, 5.839e7, 6, 5, 2.324e7, 8, {0.025, 0.0249, 0.25}, 0},
    {"NO-F3-S", "NORSOK curve F3 sea cathodic (Units:N/m**2)", 3, 5.191e7, 6, 5, 2.066e7, 8, {0.025, 0.0249, 0.25}, 0},
    {"NO-G-S", "NORSOK curve G sea cathodic (Units: N/m**2)", 3, 4.634e7, 6, 5, 1.845e7, 8, {0.025, 0.0249, 0.25}, 0},
    {"NO-W1-S", "NORSOK curve W1 sea cathodic (Units:N/m**2)", 3, 4.171e7, 6, 5, 1.661e7, 8, {0.025, 0.0249, 0.25}, 0},
    {"NO-W2-S", "NORSOK curve W2 sea cathodic (Units:N/m**2)", 3, 3.707e7, 6, 5, 1.476e7, 8, {0.025, 0.0249, 0.25}, 0},
    {"NO-W3-S", "NORSOK curve W3 sea cathodic (Units:N/m**2)", 3, 3.336e7, 6, 5, 1.328e7, 8, {0.025, 0.0249, 0.25}, 0},
    {"NO-T-S", "NORSOK curve T sea cathodic (Units: N/m**2)", 3, 8.341e7, 6, 5, 2.095e7, 9, {0.032, 0.032, 0.25}, 0},
    {"HSE-T-IA", "HSE curve T in Air (Units: N/m**2)", 3, 6.7e7, 7, 5, 4.221e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-T-FC", "HSE curve T sea FC (Units: N/m**2)", 3, 2.154e7, 8, 3, 0, 0, {0.016, 0.016, 0.3}, 0},
    {"HSE-T-CP", "HSE curve T sea CP (Units: N/m**2)", 3, 9.5e7, 6.242, 5, 4.221e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-P-CP", "HSE curve P(D) sea CP (Units: N/m**2)", 3, 8.4e7, 6.011, 5, 3.368e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-E-CP", "HSE curve E (1.14P) sea CP (Units: N/m**2)", 3, 7.368e7, 6.011, 5, 2.955e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-F-CP", "HSE curve F (1.34P) sea CP (Units: N/m**2)", 3, 6.269e7, 6.011, 5, 2.514e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-F2CP", "HSE curve F2 (1.52P) sea CP (Units: N/m**2)", 3, 5.526e7, 6.011, 5, 2.216e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-G-CP", "HSE curve G (1.83P) sea CP (Units: N/m**2)", 3, 4.59e7, 6.011, 5, 1.841e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-W-CP", "HSE curve W (2.54P) sea CP (Units: N/m**2)", 3, 3.307e7, 6.011, 5, 1.326e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-C-CP", "HSE curve C (0.76P) sea CP (Units: N/m**2)", 3, 1.1053e8, 6.011, 5, 4.432e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-P-FC", "HSE curve P(D) sea FC (Units: N/m**2)", 3, 1.718e7, 8, 3, 0, 0, {0.016, 0.016, 0.3}, 0},
    {"HSE-E-FC", "HSE curve E (1.14P) sea FC (Units: N/m**2)", 3, 1.507e7, 8, 3, 0, 0, {0.016, 0.016, 0.3}, 0},
    {"HSE-F-FC", "HSE curve F (1.34P) sea FC (Units: N/m**2)", 3, 1.282e7, 8, 3, 0, 0, {0.016, 0.016, 0.3}, 0},
    {"HSE-F2FC", "HSE curve F2 (1.52P) sea FC (Units: N/m**2)", 3, 1.13e7, 8, 3, 0, 0, {0.016, 0.016, 0.3}, 0},
    {"HSE-G-FC", "HSE curve G (1.83P) sea FC (Units: N/m**2)", 3, 9.39e6, 8, 3, 0, 0, {0.016, 0.016, 0.3}, 0},
    {"HSE-W-FC", "HSE curve W (2.54P) sea FC (Units: N/m**2)", 3, 6.76e6, 8, 3, 0, 0, {0.016, 0.016, 0.3}, 0},
    {"HSE-C-FC", "HSE curve C (0.76P) sea FC (Units: N/m**2)", 3, 2.26e7, 8, 3, 0, 0, {0.016, 0.016, 0.3}, 0},
    {"HSE-P-IA", "HSE curve P(D) in Air (Units: N/m**2)", 3, 5.3e7, 7, 5, 3.368e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-E-IA", "HSE curve E (1.14P) in Air (Units: N/m**2)", 3, 4.649e7, 7, 5, 2.955e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-F-IA", "HSE curve F (1.34P) in Air (Units: N/m**2)", 3, 3.955e7, 7, 5, 2.514e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-F2IA", "HSE curve F2 (1.52P) in Air (Units: N/m**2)", 3, 3.487e7, 7, 5, 2.216e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-G-IA", "HSE curve G (1.83P) in Air (Units: N/m**2)", 3, 2.896e7, 7, 5, 1.841e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-W-IA", "HSE curve W (2.54P) in Air (Units: N/m**2)", 3, 2.087e7, 7, 5, 1.326e7, 8, {0.016, 0.016, 0.3}, 0},
    {"HSE-C-IA", "HSE curve C (0.76P) in Air (Units: N/m**2)", 3, 6.974e7, 7, 5, 4.432e7, 8, {0.016, 0.016, 0.3}, 0},
    {"DOE-E", "DOE curve E in Air (Units: N/m**2)", 3, 4.696e7, 7, 5, 2.963e7, 8, {0.022, 0.022, 0.25}, 0},
    {"DOE-F", "DOE curve F in Air (Units: N/m**2)", 3, 3.962e7, 7, 5, 2.5e7, 8, {0.022, 0.022, 0.25}, 0},
    {"DOE-F2", "DOE curve F2 in Air (Units: N/m**2)", 3, 3.505e7, 7, 5, 2.212e7, 8, {0.022, 0.022, 0.25}, 0},
    {"DOE-T", "DOE curve T in Air (Units: N/m**2)", 3, 5.263e7, 7, 5, 3.321e7, 8, {0.032, 0.032, 0.25}, 0},
    {"ABS-T-A", "ABS curve T in Air (Units: N/m**2)", 3, 5.27e7, 7, 5, 3.323e7, 8, {0.032, 0.022, 0.25}, 0},
    {"ABS-T-FC", "ABS curve T sea FC (Units: N/m**2)", 3, 1.695e7, 8, 3, 0, 0, {0.032, 0.022, 0.25}, 0},
    {"ABS-T-CP", "ABS curve T sea CP (Units: N/m**2)", 3, 7.45e7, 6.248, 5, 3.323e7, 8, {0.032, 0.022, 0.25}, 0},
    {"ABS-B-A", "ABS curve B in Air (Units: N/m**2)", 4, 1.002e8, 7, 6, 6.835e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-C-A", "ABS curve C in Air (Units: N/m**2)", 3.5, 7.82e7, 7, 5.5, 5.146e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-D-A", "ABS curve D in Air (Units: N/m**2)", 3, 5.34e7, 7, 5, 3.367e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-E-A", "ABS curve E in Air (Units: N/m**2)", 3, 4.7e7, 7, 5, 2.967e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-F-A", "ABS curve F in Air (Units: N/m**2)", 3, 3.98e7, 7, 5, 2.51e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-F2A", "ABS curve F2 in Air (Units: N/m**2)", 3, 3.5e7, 7, 5, 2.211e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-G-A", "ABS curve G in Air (Units: N/m**2)", 3, 2.92e7, 7, 5, 1.845e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-W-A", "ABS curve W in Air (Units: N/m**2)", 3, 2.52e7, 7, 5, 1.591e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-B-CP", "ABS curve B, sea Cathodic Protection (Units: N/m**2)", 4, 1.585e8, 5.806, 6, 6.835e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-C-CP", "ABS curve C, sea Cathodic Protection (Units: N/m**2)", 3.5, 1.237e8, 5.908, 5.5, 5.146e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-D-CP", "ABS curve D, sea Cathodic Protection (Units: N/m**2)", 3, 8.44e7, 6.004, 5, 3.367e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-E-CP", "ABS curve E, sea Cathodic Protection (Units: N/m**2)", 3, 7.44e7, 6.004, 5, 2.967e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-F-CP", "ABS curve F, sea Cathodic Protection (Units: N/m**2)", 3, 6.29e7, 6.004, 5, 2.51e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-F2CP", "ABS curve F2, sea Cathodic Protection (Units: N/m**2)", 3, 5.54e7, 6.004, 5, 2.211e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-G-CP", "ABS curve G, sea Cathodic Protection (Units: N/m**2)", 3, 4.62e7, 6.004, 5, 1.845e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-W-CP", "ABS curve W, sea Cathodic Protection (Units: N/m**2)", 3, 3.98e7, 6.004, 5, 1.591e7, 8, {0.022, 0.0219, 0.25}, 0},
    {"ABS-B-FC", "ABS curve B, sea Free Corrosion (Units: N/m**2)", 4, 4.285e7, 8, 4, 0, 0, {0.022, 0.0219, 0.25}, 0},
    {"ABS-C-FC", "ABS curve C, sea Free Corrosion (Units: N/m**2)", 3.5, 2.959e7, 8, 3.5, 0, 0, {0.022, 0.0219, 0.25}, 0},
    {"ABS-D-FC", "ABS curve D, sea Free Corrosion (Units: N/m**2)", 3, 1.718e7, 8, 3, 0, 0, {0.022, 0.0219, 0.25}, 0},
    {"ABS-E-FC", "ABS curve E, sea Free Corrosion (Units: N/m**2)", 3, 1.514e7, 8, 3, 0, 0, {0.022, 0.0219, 0.25}, 0},
    {"ABS-F-FC", "ABS curve F, sea Free Corrosion (Units: N/m**2)", 3, 1.281e7, 8, 3, 0, 0, {0.022, 0.0219, 0.25}, 0},
    {"ABS-F2FC", "ABS curve F2, sea Free Corrosion (Units: N/m**2)", 3, 1.127e7, 8, 3, 0, 0, {0.022, 0.0219, 0.25}, 0},
    {"ABS-G-FC", "ABS curve G, sea Free Corrosion (Units: N/m**2)", 3, 9.41e6, 8, 3, 0, 0, {0.022, 0.0219, 0.25}, 0},
    {"ABS-W-FC", "ABS curve W, sea Free Corrosion (Units: N/m**2)", 3, 8.11e6, 8, 3, 0, 0, {0.022, 0.0219, 0.25}, 0}};
// clang-format on

SnCurveData dataOf(const StandardCurve& curve) {
  SnCurveData data{.type = "LIBRARY",
                   .description = std::string(curve.description),
                   .options = {"Horisontal tail", "Aligned with second"},
                   .m0 = curve.m0,
                   .s0 = curve.s0,
                   .logN0 = curve.logN0,
                   .logA0 = curve.m0 * std::log10(curve.s0) + curve.logN0,
                   .thickness = curve.thickness,
                   .deviation = curve.deviation};
  if (curve.m1 == 0) return data;
  const bool isAligned = curve.s1 == 0;
  data.options[0] = isAligned ? "Aligned with first" : "Arbitrary tail";
  data.m1 = curve.m1;
  data.logA1 = isAligned ? data.logA0 : curve.m1 * std::log10(curve.s1) + curve.logN1;
  return data;
}

}  // namespace

Status EFSNLB() {
  for (const StandardCurve& curve : curves) {
    if (snCurveExists(curve.name)) {
      fill("SN-curve $$$$$$$$$$$$ already exists", curve.name);
      MSGUSE(Level::Warning);
      return Status::Failed;
    }
    if (writeSnCurve(curve.name, dataOf(curve)) != Status::Ok) return Status::Failed;
  }
  return Status::Ok;
}

bool EFSNST(std::string_view name) {
  // The older ones, in front, have no thickness correction.
  const auto first = std::ranges::find(curves, "NO-B1-S", &StandardCurve::name);
  return std::find_if(first, std::end(curves), [&](const StandardCurve& each) {
           return each.name == name;
         }) != std::end(curves);
}

Status thicknessCorrectionFor(std::string_view name, double unitsPerMetre,
                              ThicknessCorrection& correction) {
  ThicknessCorrection found;
  if (EFTSNC(name, found) != Status::Ok) return Status::Failed;
  const auto same = [](double a, double b) { return std::abs(a - b) <= 1e-6 * std::abs(b); };
  const auto standard = std::ranges::find(curves, name, &StandardCurve::name);
  if (standard != std::end(curves) && same(found.reference, standard->thickness.reference) &&
      same(found.cutoff, standard->thickness.cutoff)) {
    found.reference *= unitsPerMetre;
    found.cutoff *= unitsPerMetre;
  }
  correction = found;
  return Status::Ok;
}

}  // namespace korvelt
