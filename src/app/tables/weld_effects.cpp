#include "app/tables/weld_effects.h"

#include "app/tables/usual_levels.h"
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

constexpr TableDescription description{.key = "CGW",
                                       .name = "Weld effect",
                                       .record = "Weld effect record",
                                       .fields = fields,
                                       .types = types,
                                       .parameters = parameters};

}  // namespace

const AppTable weldEffects(description);

int CGWINI() { return DAINDC("CGW PD6493 CUTOF", 0) == 0 ? weldEffects.install() : 1; }

}  // namespace korvelt
