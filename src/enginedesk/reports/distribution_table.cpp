#include "enginedesk/reports/distribution_table.h"

namespace korvelt {

using Given = DistributionPoints::Given;

std::string titleOf(Given given) {
  switch (given) {
    case Given::UsualProbabilities:
      return "LOW RESOLUTION";
    case Given::Steps:
      return "HIGH RESOLUTION";
    case Given::Samples:
      return "ALL SAMPLES";
    case Given::Probabilities:
      return "CALCULATED FRACTILES";
    case Given::Values:
      return "CALCULATED PROBABILITIES";
  }
  return "";
}

// Only the usual probabilities are never so small that they need exponents.
ReportLayout distributionLayout(const std::string& name, const std::string& header, Given given) {
  const bool isFine = given != Given::UsualProbabilities;
  const FieldForm form = isFine ? FieldForm::Exponent : FieldForm::Fixed;
  const int width = isFine ? 16 : 8, decimals = isFine ? 9 : 6;
  ReportLayout layout = sideBySide(
      {.name = name,
       .header = {header, titleOf(given)},
       .fields = {{"Fractile", "Values or fractiles", FieldForm::Exponent, 16, 9},
                  {"Distr", "Distribution function", form, width, decimals},
                  {"Compl", "Complementary distribution function", form, width, decimals},
                  {"Density", "Density function", FieldForm::Exponent, 16, 9}}});
  layout.isPart = true;
  return layout;
}

}  // namespace korvelt
