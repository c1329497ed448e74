#include "app/tables/weld_effects.h"

#include "app/tables/usual_levels.h"
#include "database/dynamic_arrays.h"
#include "database/settings.h"

namespace korvelt {
namespace {

constexpr FieldDescription fields[] = {
    typeField("Type of Weld effect"),
    ownerField(),
    {"GDP", DynamicKind::DoubleReals, "Depth values used in the fit"},
    {"GMF", DynamicKind::DoubleReals, "Magnification values for depths"},
    {"NDP", DynamicKind::DoubleReals, "Normalised depth values used in the fit"},
    {"NMF", DynamicKind::DoubleReals, "Magnification values for normalised depths"}};

constexpr TypeName types[] = {{"None", "No Weld effect assigned"},
                              {"PD6493", "Weld effect specified in British code PD6493"},
                              {"Kjoint Fit", "Weld effect from FEM analysis of K joint"},
                              {"General Data", "Weld effect fitted to input data"},
                              {"Normalised Data", "Weld effect fitted to normalised input data"}};

constexpr ParameterDescription parameters[] = {{.name = "WFactor",
                                                .description = "Factor on Weld effect",
                                                .levels = usualLevels,
                                                .optimisation = aboveZero},
                                               {.name = "AtLen",
                                                .description = "Length of attachment at weld",
                                                .levels = usualLevels,
                                                .optimisation = {.lower = 0, .upper = {}}}};

// Where the points of each type lie.
struct DataArrays {
  DynamicArray<double> depths, factors;
};
const DataArrays& arraysOf(WeldEffectType type) {
  static const DataArrays general{DynamicArray<double>("CGW.GDP"), DynamicArray<double>("CGW.GMF")};
  static const DataArrays normalised{DynamicArray<double>("CGW.NDP"),
                                     DynamicArray<double>("CGW.NMF")};
  return type == WeldEffectType::NormalisedData ? normalised : general;
}

constexpr TableDescription description{.key = "CGW",
                                       .name = "Weld effect",
                                       .record = "Weld effect record",
                                       .fields = fields,
                                       .types = types,
                                       .parameters = parameters};

}  // namespace

const AppTable weldEffects(description);

WeldEffectData weldEffectData(int weldEffect) {
  return weldEffectData(weldEffect, static_cast<WeldEffectType>(weldEffects.type(weldEffect)));
}

WeldEffectData weldEffectData(int weldEffect, WeldEffectType type) {
  const DataArrays& arrays = arraysOf(type);
  return {get(weldEffect, arrays.depths), get(weldEffect, arrays.factors)};
}

int setWeldEffectData(int weldEffect, WeldEffectType type, const WeldEffectData& data) {
  const DataArrays& arrays = arraysOf(type);
  return put(weldEffect, arrays.depths, data.depths) == 0 &&
                 put(weldEffect, arrays.factors, data.factors) == 0
             ? 0
             : 1;
}

int CGWINI() { return DAINDC("CGW PD6493 CUTOF", 0) == 0 ? weldEffects.install() : 1; }

}  // namespace korvelt
