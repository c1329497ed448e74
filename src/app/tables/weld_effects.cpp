#include "app/tables/weld_effects.h"

#include "app/tables/usual_levels.h"
#include "database/dynamic_arrays.h"

namespace korvelt {
namespace {

constinit const struct : TableDefinition {
  TypeField type{*this, "Type of Weld effect"};
  OwnerField owner{*this};
  DynamicArray<double> depths{*this, "GDP", "Depth values used in the fit"};
  DynamicArray<double> factors{*this, "GMF", "Magnification values for depths"};
  DynamicArray<double> normalisedDepths{*this, "NDP", "Normalised depth values used in the fit"};
  DynamicArray<double> normalisedFactors{*this, "NMF",
                                         "Magnification values for normalised depths"};
} table{{"CGW", "Weld effect"}};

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
  const DynamicArray<double>& depths;
  const DynamicArray<double>& factors;
};
DataArrays arraysOf(WeldEffectType type) {
  if (type == WeldEffectType::NormalisedData)
    return {table.normalisedDepths, table.normalisedFactors};
  return {table.depths, table.factors};
}

constexpr TableDescription description{
    .table = table, .record = "Weld effect record", .types = types, .parameters = parameters};

}  // namespace

const AppTable weldEffects(description);

WeldEffectData weldEffectData(Record<weldEffects> record) {
  return weldEffectData(record, static_cast<WeldEffectType>(record.type()));
}

WeldEffectData weldEffectData(Record<weldEffects> record, WeldEffectType type) {
  const DataArrays arrays = arraysOf(type);
  return {get(record, arrays.depths), get(record, arrays.factors)};
}

Status setWeldEffectData(Record<weldEffects> record, WeldEffectType type,
                         const WeldEffectData& data) {
  const DataArrays arrays = arraysOf(type);
  if (put(record, arrays.depths, data.depths) != Status::Ok) return Status::Failed;
  return put(record, arrays.factors, data.factors);
}

Status CGWINI() {
  return weldEffectSettings.install() == Status::Ok ? weldEffects.install() : Status::Failed;
}

}  // namespace korvelt
