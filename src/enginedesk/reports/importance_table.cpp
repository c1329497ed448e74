#include <algorithm>
#include <numeric>

#include "base/text.h"
#include "engine/basis/analysis_settings.h"
#include "enginedesk/reports/heading.h"
#include "enginedesk/reports/result_tables.h"

namespace korvelt {
namespace {

// The members of a group, five in a line.
void printGroup(ReportTable& table, const std::string& group,
                const std::vector<std::string>& members) {
  constexpr std::size_t perLine = 5;
  for (std::size_t i = 0; i < members.size() && table.goesOn(); i += perLine) {
    std::string line = i == 0 ? group : "";
    if (i == 0) placeText(line, 13, ":");
    for (std::size_t k = i; k < std::min(i + perLine, members.size()); ++k)
      placeText(line, 16 + 13 * static_cast<int>(k - i), members[k]);
    table.need(1);
    table.line(line);
  }
}

}  // namespace

Status RPIMPF(const StoredPart& part, Within within, const StoredResult& result) {
  const StoredPart common = result.common();
  const bool isRate = PIGEAT(result).type == static_cast<int>(AnalysisType::CrossingRate);
  const std::vector<double> factors =
      part.values(isRate ? item::importanceOfRate : item::importance);
  const std::vector<double> deviations = part.values(item::deviationOfImportance);
  std::vector<std::string> names = common.values(item::importanceLabels);
  names.resize(factors.size());

  std::vector<PrintField> fields{
      {"Variable", "Name of variable or group of variables", FieldForm::Text, 12, 0, 0},
      {"Importance", "Importance factor in percent", FieldForm::Fixed, 10, 1, 13}};
  if (!deviations.empty()) {
    fields.push_back(
        {" StDv(Imp)", "Standard deviation of importance factor", FieldForm::Fixed, 10, 1, 24});
  }
  ReportTable table({.name = "IMPFAC",
                     .header = {within == Within::Report ? std::string(headerOfMethod(result))
                                                         : "IMPORTANCE FACTORS"},
                     .fields = std::move(fields),
                     .width = deviations.empty() ? 23 : 34,
                     .isPart = within == Within::Report});
  table.space();
  if (within == Within::Report) {
    table.space();
  } else {
    RPHDOT(table, result);
    table.space(2);
  }
  if (factors.empty()) {
    table.centred(common.exists() ? "Importance factors have not been calculated"
                                  : "No results have been calculated");
    table.space();
    return table.finish();
  }

  table.need(std::min(static_cast<int>(factors.size()) + 1, 10) + 5);
  table.centred("Importance factors");
  table.space();
  table.headings();
  std::vector<std::size_t> order(factors.size());
  std::iota(order.begin(), order.end(), 0U);
  std::ranges::stable_sort(order, std::greater{}, [&](std::size_t i) { return factors[i]; });
  const double smallest = get(presentationSettings.smallestImportance);
  std::vector<std::string> hidden;
  for (const std::size_t i : order) {
    if (factors[i] < smallest) {
      hidden.push_back(names[i]);
      continue;
    }
    PTPCVA(1, names[i]);
    PTPDVA(2, factors[i]);
    if (i < deviations.size()) PTPDVA(3, deviations[i]);
    if (!table.record()) return table.finish();
  }
  table.space();

  const std::vector<int> groups = common.values(item::importanceGroups);
  const std::vector<std::string> variables = common.values(item::variableName);
  const int last = groups.empty() ? 0 : *std::ranges::max_element(groups);
  for (int group = 1; group <= last; ++group) {
    const std::string name = "ImpGroup-" + std::to_string(group);
    if (std::ranges::count(hidden, name) > 0) continue;
    std::vector<std::string> members;
    for (std::size_t i = 0; i < std::min(groups.size(), variables.size()); ++i)
      if (groups[i] == group) members.push_back(variables[i]);
    printGroup(table, name, members);
  }
  table.space();
  return table.finish();
}

}  // namespace korvelt
