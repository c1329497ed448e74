// The elements of a results file.
#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "drawing/model_view.h"
#include "fefiles/element_types.h"
#include "fefiles/results_file.h"
#include "frame/display/frame_display.h"

namespace korvelt {
namespace {

struct TypeShape {
  int type;
  ElementShape shape;
};
constexpr TypeShape shapes[] = {
    {15, ElementShape::Line2},           {23, ElementShape::Line3},
    {101, ElementShape::Point},          {103, ElementShape::Triangle3},
    {104, ElementShape::Quadrilateral4}, {106, ElementShape::Triangle6},
    {108, ElementShape::Quadrilateral8}, {204, ElementShape::Tetrahedron4},
    {208, ElementShape::Hexahedron8}};

struct ElementToDraw {
  int number = 0;  // by which people know it
  ElementShape shape{};
  std::vector<int> nodes{};  // internal numbers
  std::vector<SpacePoint> places{};
};

std::optional<SpacePoint> placeOf(int node) {
  ResultRecord record;
  if (GRES73("GCOORD", {node}, record) != ResultStatus::Found) return {};
  return SpacePoint{record[2], record[3], record[4]};
}

std::optional<ElementToDraw> readElement(int element) {
  ResultRecord record;
  int count = 0;
  if (GRES73("GELMNT1", {element}, record) != ResultStatus::Found) return {};
  const auto known = std::ranges::find(shapes, record.integer(3), &TypeShape::type);
  if (known == std::end(shapes) || ELNNOD(known->type, count) != Status::Ok) return {};
  ElementToDraw read{.number = record.integer(1), .shape = known->shape};
  for (int k = 0; k < count; ++k) {
    read.nodes.push_back(record.integer(5 + k));
    const std::optional<SpacePoint> place = placeOf(read.nodes.back());
    if (!place) return {};
    read.places.push_back(*place);
  }
  return read;
}

}  // namespace

bool DSPSEL(const FrameLabels& labels) {
  std::vector<ElementToDraw> elements;
  for (int element = 1; element <= GNRC73("GELMNT1"); ++element)
    if (std::optional<ElementToDraw> read = readElement(element)) elements.push_back(*read);
  if (elements.empty()) return false;
  for (const ElementToDraw& each : elements) {
    if (labels.members) PVSLAB(each.number, 0, {std::to_string(each.number)});
    PVDELE(each.number, {}, each.places, each.shape);
  }
  for (int node = 1; labels.joints && node <= GNRC73("GNODE"); ++node) {
    ResultRecord record;
    const std::optional<SpacePoint> place = placeOf(node);
    if (place && GRES73("GNODE", {node}, record) == ResultStatus::Found)
      PVD3TX(*place, {std::to_string(record.integer(1))});
  }
  return true;
}

std::vector<std::array<float, 3>> placesOfNodes() {
  std::vector<std::array<float, 3>> places;
  for (int node = 1; node <= GNRC73("GNODE"); ++node) {
    ResultRecord record;
    if (GRES73("GCOORD", {node}, record) == ResultStatus::Found)
      places.push_back({record[2], record[3], record[4]});
  }
  return places;
}

}  // namespace korvelt
