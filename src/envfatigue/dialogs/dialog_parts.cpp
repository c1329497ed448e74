#include "envfatigue/dialogs/dialog_parts.h"

#include <algorithm>

#include "base/messages.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "envfatigue/data/reals.h"
#include "ui/dialogs/dialog_values.h"

namespace korvelt {
bool getColumn(std::string_view ident, std::vector<double>& numbers) {
  numbers.clear();
  if (XSTEST(Inquiry::Ivc, ident)) {
    std::vector<int> integers;
    if (XSGIVC(ident, integers)) numbers.assign(integers.begin(), integers.end());
  } else if (XSTEST(Inquiry::Rvc, ident)) {
    std::vector<float> reals;
    if (XSGRVC(ident, reals)) numbers = asDoubles(reals);
  }
  return !numbers.empty();
}

bool getColumns(std::initializer_list<NumberColumn> columns) {
  std::size_t rows = 0;
  for (const NumberColumn& column : columns) {
    getColumn(column.ident, column.numbers);
    rows = std::max(rows, column.numbers.size());
  }
  return rows > 0 && std::ranges::all_of(columns, [&](const NumberColumn& column) {
           return column.numbers.size() == rows;
         });
}

bool getPoints(std::string_view abscissa, std::string_view ordinate, SeaFunction& function) {
  std::vector<double> abscissae, ordinates;
  if (!getColumns({{abscissa, abscissae}, {ordinate, ordinates}})) return false;
  std::vector<std::pair<double, double>> points;
  for (std::size_t i = 0; i < abscissae.size(); ++i)
    points.emplace_back(abscissae[i], ordinates[i]);
  std::ranges::stable_sort(points, {}, &std::pair<double, double>::first);
  function.abscissae.clear();
  function.ordinates.clear();
  for (const auto& [x, y] : points) {
    function.abscissae.push_back(x);
    function.ordinates.push_back(y);
  }
  function.parameters = {double(points.size())};
  return true;
}

Status functionIsTaken(const std::string& name) {
  SeaFunction function;
  if (EFTFUN(name, function) != Status::Ok) return Status::Failed;
  fill("Function $$$$$$$$$$$$ already exists", name);
  fill("as function type: $$$$$$$$$$$$$$$$", function.type);
  MSGUSE(Level::Warning);
  return Status::Failed;
}

void showReals(std::string_view ident, const std::vector<double>& numbers) {
  if (numbers.empty())
    XSUNDF(ident);
  else
    XSPRVC(ident, asReals(numbers));
}

Status offerSpace(bool isChosen) {
  constexpr float usualSpace = 30;
  std::string name;
  const bool needsSpace =
      isChosen && XSGTXT("Name", name) && functionExists(name, functionType::cosineSpreading);
  validate("Space", needsSpace);
  if (needsSpace) XSPREA("Space", usualSpace);
  return Status::Ok;
}

Status nothingSelected(std::string_view message) {
  line(message);
  line("");
  return refuseInput();
}

}  // namespace korvelt
