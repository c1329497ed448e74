#include "drawing/graph_data.h"

#include <algorithm>
#include <map>

#include "base/messages.h"
#include "drawing/graph.h"
#include "drawing/state.h"

namespace korvelt {
namespace {

constexpr std::size_t mostVectors = 100, mostValues = 20000, mostCharacters = 50000;
constexpr std::size_t mostCurves = 100, mostCurvesOfGraph = 50, longestName = 60;

struct Vector {  // of numbers, or of labels
  std::vector<double> values;
  std::vector<std::string> labels;
  bool isText = false;
  std::size_t characters() const {
    std::size_t sum = 0;
    for (const std::string& label : labels) sum += label.size();
    return sum;
  }
};

struct Curve {
  CurveVectors vectors;
  std::string name;
};

struct GraphData {
  std::map<int, Vector> vectors;  // by ident
  int lastIdent = 0;
  std::vector<Curve> curves;  // number 1 is the first
};
GraphData data;

bool store(int& ident, Vector vector) {
  const auto old = data.vectors.find(ident);
  const bool isNew = ident <= newVector;
  if (!isNew && (old == data.vectors.end() || old->second.isText != vector.isText)) return false;
  std::size_t values = vector.values.size(), characters = vector.characters();
  for (const auto& [number, other] : data.vectors) {
    if (number == ident) continue;
    values += other.values.size();
    characters += other.characters();
  }
  if (values > mostValues || characters > mostCharacters ||
      (isNew && data.vectors.size() == mostVectors))
    return false;
  if (isNew) ident = ++data.lastIdent;
  data.vectors[ident] = std::move(vector);
  return true;
}

CurveFill usualFill(CurveType type) {
  switch (type) {
    case CurveType::Histogram:
      return drawing().histogramFill;
    case CurveType::Bar2D:
    case CurveType::Bar3D:
      return drawing().barFill;
    case CurveType::Pie2D:
      return drawing().pieFill;
    default:
      return CurveFill::Default;
  }
}

// Stores vectors and makes a curve of them that the selected graph shows. What was stored is
// deleted when a later step fails.
bool addCurve(std::span<const std::span<const double>> numbers, TextList labels,
              std::string_view name, CurveType type, int& curve) {
  int idents[] = {newVector, newVector, newVector}, labelIdent = newVector, number = 0;
  bool isStored = true;
  for (std::size_t i = 0; i < numbers.size() && isStored; ++i)
    isStored = PVSDAT(idents[i], numbers[i]);
  if (isStored && (labels.size() == 0 || PVSLBL(labelIdent, labels)) &&
      PVNCUR({idents[0], idents[1], idents[2], labelIdent}, name, number) && PVOCUR(number, type)) {
    curve = number;
    return true;
  }
  for (const int ident : {idents[0], idents[1], idents[2], labelIdent}) PVDDAT(ident);
  return false;
}

}  // namespace

bool PVSDAT(int& ident, std::span<const double> values) {
  return store(ident, {.values = {values.begin(), values.end()}, .labels = {}});
}

bool PVSLBL(int& ident, TextList labels) {
  Vector vector{.values = {}, .labels = {}, .isText = true};
  for (std::size_t i = 0; i < labels.size(); ++i) vector.labels.emplace_back(labels[i]);
  return store(ident, std::move(vector));
}

void PVDDAT(int ident) { data.vectors.erase(ident); }

void PVKCUR() { data = {}; }

bool PVNCUR(const CurveVectors& vectors, std::string_view name, int& curve) {
  if (data.curves.size() == mostCurves) return false;
  data.curves.push_back({vectors, std::string(name.substr(0, longestName))});
  curve = static_cast<int>(data.curves.size());
  return true;
}

bool PVOCUR(int curve, CurveType type) {
  if (lacks(Need::GraphSelected, "PVOCUR")) return false;
  if (curve < 1 || curve > static_cast<int>(data.curves.size())) return false;
  std::vector<CurveEntry>& entries = selectedGraph().curves;
  if (entries.size() == mostCurvesOfGraph) return false;
  entries.push_back({.curve = curve, .type = type, .fill = usualFill(type)});
  return true;
}

bool PVCUR2(std::span<const double> x, std::span<const double> y, std::string_view name,
            CurveType type, int& curve) {
  const std::span<const double> numbers[] = {x, y};
  return addCurve(numbers, {}, name, type, curve);
}

bool PVCUR3(std::span<const double> x, std::span<const double> y, std::span<const double> z,
            std::string_view name, CurveType type, int& curve) {
  const std::span<const double> numbers[] = {x, y, z};
  return addCurve(numbers, {}, name, type, curve);
}

bool PVDPIE(std::span<const double> values, TextList labels, std::string_view name, int& curve) {
  if (labels.size() != 0 && labels.size() != values.size()) {
    line("PVDPIE called with illegal value of NLAB.");
    line("NLAB must be = 0 or = NVAL. NVAL is", values.size());
    MSGUSE(Level::Warning);
    return false;
  }
  return addCurve({&values, 1}, labels, name, CurveType::Pie2D, curve);
}

CurveData curveData(int curve) {
  const Curve& c = data.curves[curve - 1];
  const auto vector = [](int ident) -> const Vector& {
    static const Vector none;
    const auto found = data.vectors.find(ident);
    return found == data.vectors.end() ? none : found->second;
  };
  return {vector(c.vectors.x).values,      vector(c.vectors.y).values,
          vector(c.vectors.z).values,      vector(c.vectors.widths).values,
          vector(c.vectors.labels).labels, c.name};
}

}  // namespace korvelt
