#include "engine/system/line_directions.h"

#include <algorithm>

#include "numerics/vectors.h"

namespace korvelt {

std::vector<double> mainDirection(const std::vector<std::vector<double>>& vectors) {
  constexpr double shortest = 1e-3;
  std::vector<double> main =
      *std::ranges::max_element(vectors, {}, [](const auto& each) { return DNRM2(each); });
  if (DNRM2(main) < shortest) return std::vector<double>(main.size());
  for (int i = 0; i < 20; ++i) {
    std::vector<double> next(main.size());
    for (const std::vector<double>& each : vectors) DAXPY(DDOT(each, main), each, next);
    DSCAL(1 / DNRM2(next), next);
    main = std::move(next);
  }
  return main;
}

void takeOut(const std::vector<double>& direction, std::vector<std::vector<double>>& vectors) {
  for (std::vector<double>& each : vectors) DAXPY(-DDOT(each, direction), direction, each);
}

bool findLines(std::vector<std::vector<double>> normals, ParallelLines& lines) {
  auto& [along, across, aside] = lines;
  along.assign(normals[0].size(), 0);
  for (const std::vector<double>& each : normals) DAXPY(1, each, along);
  DSCAL(1 / DNRM2(along), along);
  constexpr double flattest = 0.25;
  for (const std::vector<double>& each : normals)
    if (DDOT(each, along) < flattest) return false;
  takeOut(along, normals);
  across = mainDirection(normals);
  takeOut(across, normals);
  aside = mainDirection(normals);
  return true;
}

double distanceFrom(const ParallelLines& lines, std::vector<double> vector) {
  for (const std::vector<double>* each : {&lines.along, &lines.across, &lines.aside})
    DAXPY(-DDOT(vector, *each), *each, vector);
  return DNRM2(vector);
}

}  // namespace korvelt
