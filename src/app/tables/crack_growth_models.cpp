#include "app/tables/crack_growth_models.h"

#include "app/tables/usual_levels.h"

namespace korvelt {
namespace {

constinit const struct : TableDefinition {
  TypeField type{*this, "Type of Crack growth model"};
  OwnerField owner{*this};
  Field<int> threshold{*this, "THR", "Threshold used (1: Yes. 0: No)"};
} table{{"CGM", "Crack growth model"}};

constexpr TypeName types[] = {{"None", "No crack growth model assigned"},
                              {"Paris 1Dim", "Paris law, one dimensional crack growth"},
                              {"Paris 2Dim", "Paris law, two dimensional crack growth"},
                              {"Shang", "Shang model, simulated 2D crack growth"}};

constexpr UncertaintyChoice scatter{Uncertainty::Deviation, 0.77};

constexpr ParameterDescription parameters[] = {{.name = "ITime",
                                                .description = "Crack initiation time",
                                                .levels = usualLevels,
                                                .optimisation = {.lower = 0, .upper = {}}},
                                               {.name = "m",
                                                .description = "m, material parameter",
                                                .levels = usualLevels,
                                                .optimisation = {.lower = 1e-4, .upper = {}}},
                                               {.name = "lnC",
                                                .description = "ln(C), material parameter",
                                                .levels = usualLevels,
                                                .uncertainty = scatter},
                                               {.name = "lCa",
                                                .description = "ln(Ca), material parameter",
                                                .levels = usualLevels,
                                                .uncertainty = scatter},
                                               {.name = "CaCc",
                                                .description = "(Ca/Cc)^(1/m)",
                                                .levels = usualLevels,
                                                .optimisation = aboveZero},
                                               {.name = "DK0",
                                                .description = "Delta K0, threshold value",
                                                .levels = usualLevels,
                                                .optimisation = aboveZero}};

constexpr TableDescription description{.table = table,
                                       .record = "Crack growth model record",
                                       .types = types,
                                       .parameters = parameters};

}  // namespace

const AppTable crackGrowthModels(description);

bool hasThreshold(Record<crackGrowthModels> record) { return get(record, table.threshold) == 1; }

void setThreshold(Record<crackGrowthModels> record, bool on) {
  put(record, table.threshold, on ? 1 : 0);
}

Status CGMINI() {
  return crackGrowthSettings.install() == Status::Ok ? crackGrowthModels.install() : Status::Failed;
}

}  // namespace korvelt
