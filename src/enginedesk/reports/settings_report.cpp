#include "enginedesk/reports/settings_report.h"

#include <algorithm>

#include "engine/results/queries.h"
#include "enginedesk/reports/heading.h"
#include "enginedesk/reports/settings_rows.h"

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

Status store(const StoredPart& common, const std::vector<SettingRow>& rows) {
  std::vector<std::string> methods, options, values;
  for (const SettingRow& row : rows) {
    methods.push_back(row.method);
    options.push_back(row.option);
    values.push_back(row.value);
  }
  ResultPart part(common.identification());
  part.put(item::settingMethods, methods);
  part.put(item::settingOptions, options);
  part.put(item::settingValues, values);
  return part.finish();
}

std::vector<SettingRow> rowsOf(const StoredResult& result) {
  const StoredPart common = result.common();
  std::vector<SettingRow> rows = storedSettings(result);
  rows.emplace_back();
  rows.push_back(
      {"General info", "Time of analysis", common.value(item::timeAndDate).value_or("")});
  if (const auto seconds = common.value(item::cpuTime))
    rows.push_back({"", "CPU time used", std::to_string(*seconds) + " seconds"});
  return rows;
}

}  // namespace

Status printAnalysisSettings() {
  ReportTable table = settingsTable();
  table.headings();
  print(table, settingRows());
  return table.finish();
}

Status RPCALS(const StoredResult& result) {
  const StoredPart common = result.common();
  return common.exists() ? store(common, settingRows(result)) : Status::Ok;
}

std::vector<SettingRow> storedSettings(const StoredResult& result) {
  const StoredPart common = result.common();
  const auto methods = common.values(item::settingMethods);
  const auto options = common.values(item::settingOptions);
  const auto values = common.values(item::settingValues);
  std::vector<SettingRow> rows;
  for (std::size_t i = 0; i < std::min({methods.size(), options.size(), values.size()}); ++i)
    rows.push_back({methods[i], options[i], values[i]});
  return rows;
}

Status keepSettings(const StoredResult& result, std::vector<SettingRow> before) {
  const std::vector<SettingRow> present = settingRows(result);
  for (SettingRow& row : before) {
    for (const std::string_view criterion : stopCriteria) {
      const auto isIt = [=](const SettingRow& each) { return each.value.starts_with(criterion); };
      const auto renewed = std::ranges::find_if(present, isIt);
      if (isIt(row) && renewed != present.end()) row.value = renewed->value;
    }
  }
  return store(result.common(), before);
}

Status RPRSHD(const StoredResult& result, WithHeading heading) {
  ReportTable table = settingsTable();
  if (heading == WithHeading::Yes) {
    table.space();
    RPHDOT(table, result);
    table.space(2);
  }
  table.headings();
  print(table, rowsOf(result));
  return table.finish();
}

}  // namespace korvelt
