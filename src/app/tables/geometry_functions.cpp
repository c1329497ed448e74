#include "app/tables/geometry_functions.h"

#include "app/tables/usual_levels.h"
#include "database/dynamic_arrays.h"

namespace korvelt {
namespace {

constinit const struct : TableDefinition {
  TypeField type{*this, "Type of Geometry function"};
  OwnerField owner{*this};
  Field<std::string> direction{*this, "CCD", kind::text(16), "Critical crack direction"};
  DynamicArray<double> sizes{*this, "DFX", "Depth or length values used in the fit"};
  DynamicArray<double> values{*this, "DFY", "Geometry function values used in the fit"};
} table{{"CGF", "Geometry function"}};

constexpr TypeName types[] = {{"None", "No Geometry function assigned"},
                              {"Plate Center", "Centered crack through plate"},
                              {"Plate Edge", "Edge crack through plate"},
                              {"Plate Surface 1D", "Surface crack in plate, 1D crack growth"},
                              {"Plate Surface 2D", "Surface crack in plate, 2D crack growth"},
                              {"Tube Surface", "Surface crack in tube, 1D crack growth"},
                              {"Polynomial", "Polynomial geometry function"},
                              {"Data Fit", "Geometry function fitted to input data"}};

constexpr Bounds fromZero{.lower = 0, .upper = {}};
constexpr UncertaintyLevels ratio{.deviation = {}, .cov = {0.01, 0.05, 0.1}};

constexpr ParameterDescription initialSize(std::string_view name, std::string_view description) {
  return {.name = name,
          .description = description,
          .family = family::exponential,
          .bounds = fromZero,
          .levels = usualLevels,
          .uncertainty = {Uncertainty::Known},
          .optimisation = aboveZero};
}
constexpr ParameterDescription coefficient(std::string_view name, std::string_view description) {
  return {.name = name,
          .description = description,
          .levels = {.deviation = {0.0005, 0.001, 0.002}, .cov = {0.05, 0.1, 0.2}}};
}

constexpr ParameterDescription parameters[] = {
    {.name = "GFactor",
     .description = "Factor on geometry function",
     .levels = usualLevels,
     .optimisation = aboveZero},
    initialSize("a0", "Initial crack depth"),
    {.name = "acrit",
     .description = "Critical crack depth",
     .levels = usualLevels,
     .optimisation = aboveZero},
    initialSize("c0", "Half initial crack length"),
    {.name = "ccrit",
     .description = "Half critical crack length",
     .levels = usualLevels,
     .optimisation = aboveZero},
    {.name = "acRatio",
     .description = "Aspect ratio (a/c)",
     .levels = usualLevels,
     .uncertainty = {Uncertainty::Medium},
     .optimisation = {.lower = 0.01, .upper = {}}},  // no crack is so long
    {.name = "MSRatio",
     .description = "Membrane stress ratio: m/(m+b)",
     .levels = ratio,
     .optimisation = {.lower = 1e-10, .upper = 1}},
    coefficient("c1Pol", "Polynomium coefficient 1"),
    coefficient("c2Pol", "Polynomium coefficient 2"),
    coefficient("c3Pol", "Polynomium coefficient 3"),
    coefficient("c4Pol", "Polynomium coefficient 4"),
    coefficient("c5Pol", "Polynomium coefficient 5"),
    coefficient("c6Pol", "Polynomium coefficient 6"),
    coefficient("c7Pol", "Polynomium coefficient 7"),
    coefficient("c8Pol", "Polynomium coefficient 8")};

constexpr std::string_view directions[] = {"None", "Depth", "Length"};

Status fillGeometryFunction(int record) {
  put(record, table.direction, "None");
  return Status::Ok;
}

constexpr TableDescription description{.table = table,
                                       .record = "Geometry function record",
                                       .types = types,
                                       .parameters = parameters,
                                       .fill = fillGeometryFunction};

}  // namespace

const AppTable geometryFunctions(description);

CriticalDirection criticalDirection(Record<geometryFunctions> record) {
  const std::string name = get(record, table.direction);
  return name == "Depth"    ? CriticalDirection::Depth
         : name == "Length" ? CriticalDirection::Length
                            : CriticalDirection::None;
}

void setCriticalDirection(Record<geometryFunctions> record, CriticalDirection direction) {
  put(record, table.direction, directions[static_cast<int>(direction) - 1]);
}

GeometryFitPoints CGFFXY(Record<geometryFunctions> record) {
  return {get(record, table.sizes), get(record, table.values)};
}

Status setCGFFXY(Record<geometryFunctions> record, const GeometryFitPoints& points) {
  if (put(record, table.sizes, points.sizes) != Status::Ok) return Status::Failed;
  return put(record, table.values, points.values);
}

}  // namespace korvelt
