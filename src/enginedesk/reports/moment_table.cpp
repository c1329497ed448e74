#include "enginedesk/reports/moment_table.h"

namespace korvelt {

ReportLayout momentLayout(const std::string& name, const PrintField& first, ReportPart what,
                          bool isPart) {
  ReportLayout layout =
      sideBySide({.name = name,
                  .header = {"DISTRIBUTION SIMULATION"},
                  .fields = {first,
                             {"Mean", "Mean value", FieldForm::Exponent, 12, 5},
                             {"Standard-Dev", "Standard deviation", FieldForm::Exponent, 12, 5},
                             {"Skewness", "Skewness", FieldForm::Fixed, 9, 4},
                             {"Kurtosis", "Kurtosis", FieldForm::Fixed, 9, 4}}});
  layout.isPart = isPart;
  if (what == ReportPart::Summary) layout.header.emplace_back("SUMMARY TABLE");
  return layout;
}

}  // namespace korvelt
