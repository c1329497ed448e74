#include "engine/reports/settings_report.h"

#include <algorithm>

#include "engine/reports/heading.h"
#include "engine/reports/settings_rows.h"
#include "engine/results/queries.h"

namespace korvelt {
namespace {

ReportTable settingsTable() {
  PTNEWP();
  ReportTable table(
      {.name = "ANASET",
       .header = {"ANALYSIS SETTINGS"},
       .fields = {{"Method", "Method", FieldForm::Text, 23, 0, 0},
                  {"Option", "Option", FieldForm::Text, 23, 0, 24},
                  {"Value", "Current values or settings", FieldForm::Text, 30, 0, 48}},
       .width = 78});
  table.explainFields();
  return table;
}

void print(ReportTable& table, const std::vector<SettingRow>& rows) {
  for (const SettingRow& row : rows) {
    PTPCVA(1, row.method);
    PTPCVA(2, row.option);
    PTPCVA(3, row.value);
    if (!table.record()) return;
  }
}

std::vector<SettingRow> storedRows(const StoredPart& common) {
  const auto methods = common.values(item::settingMethods);
  const auto options = common.values(item::settingOptions);
  const auto values = common.values(item::settingValues);
  std::vector<SettingRow> rows;
  for (std::size_t i = 0; i < std::min({methods.size(), options.size(), values.size()}); ++i) {
    rows.push_back({methods[i], options[i], values[i]});
  }
  rows.emplace_back();
  rows.push_back(
      {"General info", "Time of analysis", common.value(item::timeAndDate).value_or("")});
  if (const auto seconds = common.value(item::cpuTime)) {
    rows.push_back({"", "CPU time used", std::to_string(*seconds) + " seconds"});
  }
  return rows;
}

}  // namespace

int printAnalysisSettings() {
  ReportTable table = settingsTable();
  table.headings();
  print(table, settingRows(SettingsOf::AllAnalyses));
  return table.finish();
}

int RPCALS() {
  const StoredPart common = commonPart();
  if (!common.exists()) return 0;
  std::vector<std::string> methods, options, values;
  for (SettingRow& row : settingRows(SettingsOf::CurrentResult)) {
    methods.push_back(std::move(row.method));
    options.push_back(std::move(row.option));
    values.push_back(std::move(row.value));
  }
  ResultPart part(common.identification());
  part.put(item::settingMethods, methods);
  part.put(item::settingOptions, options);
  part.put(item::settingValues, values);
  return static_cast<int>(part.finish());
}

int RPRSHD(WithHeading heading) {
  ReportTable table = settingsTable();
  if (heading == WithHeading::Yes) {
    table.space();
    RPHDOT(table, {});
    table.space(2);
  }
  table.headings();
  print(table, storedRows(commonPart()));
  return table.finish();
}

}  // namespace korvelt
