#include "app/tables/force_data.h"

#include <array>

#include "app/tables/usual_levels.h"
#include "database/dynamic_arrays.h"

namespace korvelt {
namespace {

constexpr FieldDescription fields[] = {
    typeField("Type of Force data coefficients"),
    ownerField(),
    {"CRS", DynamicKind::Reals, "Cross section properties (axi,ipb,opb)"},
    {"FAC", DynamicKind::Reals, "Factors applied to the influence coefficients"},
    {"LIN", kind::text(16), "Type of linearisation"},
    {"HS", DynamicKind::Reals, "The value of Hs in a stochastic linearisation"},
    {"TZ", DynamicKind::Reals, "The value of Tz in a stochastic linearisation"},
    {"TRF", DynamicKind::Texts, "Names of the transfer functions"}};

constexpr TypeName types[] = {{"None", "No transfer functions assigned"},
                              {"SCF", "Stress Concentration Factors"},
                              {"INF", "Influence coefficients"}};

constexpr int mostCoefficients = 99;

// "I01" and "Influence coefficient 01", up to 99.
struct CoefficientTexts {
  std::array<char, 3> name{};
  std::array<char, 24> description{};
};
constexpr auto coefficientTexts = [] {
  constexpr std::string_view begin = "Influence coefficient ";
  std::array<CoefficientTexts, mostCoefficients> texts{};
  for (int i = 1; i <= mostCoefficients; ++i) {
    auto& [name, description] = texts[static_cast<std::size_t>(i - 1)];
    const char tens = static_cast<char>('0' + i / 10), ones = static_cast<char>('0' + i % 10);
    name = {'I', tens, ones};
    std::copy(begin.begin(), begin.end(), description.begin());
    description[begin.size()] = tens;
    description[begin.size() + 1] = ones;
  }
  return texts;
}();

constexpr UncertaintyLevels small{.deviation = {0.0005, 0.001, 0.002}, .cov = {0.05, 0.1, 0.2}};
constexpr UncertaintyLevels response{.deviation = {}, .cov = {0.02, 0.05, 0.1}};
constexpr UncertaintyChoice medium{Uncertainty::Medium};

constexpr auto parameters = [] {
  constexpr std::string_view factor = "TRF factor = a + b*Hs + c*Hs^2";
  constexpr ParameterDescription first[] = {
      {.name = "aTRF", .description = factor, .levels = usualLevels},
      {.name = "bTRF", .description = factor, .levels = small},
      {.name = "cTRF", .description = factor, .levels = small},
      {.name = "RSP", .description = "Factor on square modulus of TRF", .levels = response},
      {.name = "SFactor",
       .description = "Common factor on all SCF values",
       .levels = usualLevels,
       .uncertainty = medium},
      {.name = "ASCF", .description = "SCF value, Axial", .levels = usualLevels},
      {.name = "ISCF", .description = "SCF value, In plane bending", .levels = usualLevels},
      {.name = "OSCF", .description = "SCF value, Out of plane bending", .levels = usualLevels},
      {.name = "IFactor",
       .description = "Common factor on influence coef",
       .levels = usualLevels,
       .uncertainty = medium}};
  std::array<ParameterDescription, std::size(first) + mostCoefficients> all{};
  auto next = std::copy(std::begin(first), std::end(first), all.begin());
  for (const CoefficientTexts& texts : coefficientTexts) {
    *next++ = {.name = {texts.name.data(), texts.name.size()},
               .description = {texts.description.data(), texts.description.size()},
               .levels = usualLevels};
  }
  return all;
}();

const Field<std::string> linearisationType("FSI.LIN");

int fillForceData(int record) {
  put(record, linearisationType, "None");
  constexpr std::pair<std::string_view, double> standard[] = {
      {"aTRF", 1}, {"bTRF", 0}, {"cTRF", 0}, {"RSP", 1}, {"SFactor", 1}, {"IFactor", 1}};
  for (const auto& [parameter, number] : standard) {
    if (forceData.setValue(record, parameter, number) != 0) return 1;
  }
  return 0;
}

constexpr TableDescription description{.key = "FSI",
                                       .name = "Force data coefficients",
                                       .record = "force data record",
                                       .fields = fields,
                                       .types = types,
                                       .parameters = parameters,
                                       .fill = fillForceData};

}  // namespace

const AppTable forceData(description);

}  // namespace korvelt
