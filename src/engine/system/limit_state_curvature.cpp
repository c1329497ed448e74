#include "engine/system/limit_state_curvature.h"

#include "engine/form/search_box.h"
#include "engine/model/search_kind.h"

namespace korvelt {

const std::vector<int>& variablesOf(const Evaluator& system, int event) {
  const SingleEvent& single = system.problem().events[event];
  return system.model().variables[single.left.variable].sources;
}

std::vector<int> coordinatesOf(const Evaluator& system, int event) {
  return coordinatesOf(system.model(), variablesOf(system, event));
}

std::vector<std::string> coordinateNames(const Evaluator& system) {
  const std::vector<ModelVariable>& variables = system.model().variables;
  std::vector<std::string> names(system.problem().vSize);
  for (const int i : system.problem().order) {
    const auto* group = std::get_if<ModelVariable::Group>(&variables[i].kind);
    const std::string& name = variables[group ? group->members[0] : i].name;
    for (int k = 0; variables[i].v >= 0 && k < variables[i].dimension; ++k)
      names[variables[i].v + k] = name + ' ' + std::to_string(k);
  }
  return names;
}

const SearchOptions& systemSearch(const Analysis& analysis) {
  return analysis.options.search(searchKindOf(analysis.model, analysis.model.system));
}

Status findCurvature(Evaluator& system, int event, Numbers v, double step, Matrix& curvature) {
  const int n = static_cast<int>(v.size());
  curvature.reset(n, n);
  std::vector<double> shifted(v.begin(), v.end()), up(v.size()), down(v.size());
  const auto gradientAt = [&](int coordinate, double value, std::vector<double>& gradient) {
    double& place = shifted[coordinate];
    const double before = place;
    place = value;
    Status status = system.evaluate(shifted, variablesOf(system, event));
    if (status == Status::Ok) status = system.gradient(event, gradient);
    place = before;
    return status;
  };
  for (const int j : coordinatesOf(system, event)) {
    const double middle = v[j];
    Status status = gradientAt(j, middle + step, up);
    if (status == Status::Ok) status = gradientAt(j, middle - step, down);
    if (status != Status::Ok) return status;
    for (int i = 0; i < n; ++i) {
      const double half = (up[i] - down[i]) / (4 * step);
      curvature(i, j) += half;  // from both sides, so that it is symmetric
      curvature(j, i) += half;
    }
  }
  return Status::Ok;
}

}  // namespace korvelt
