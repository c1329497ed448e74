// The elements of a results file.
#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "database/records.h"
#include "drawing/model_view.h"
#include "fefiles/element_types.h"
#include "fefiles/results_file.h"
#include "frame/display/frame_display.h"
#include "frame/model/tables.h"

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
    const std::optional<SpacePoint> place = placeOf(record.integer(5 + k));
    if (!place) return {};
    read.places.push_back(*place);
  }
  return read;
}

// What a person can point at in the elements: the frame that was made of them.
struct FrameOfElements {
  std::map<int, int> members;  // by the internal number of the element
  std::map<std::array<double, 3>, int> joints;

  FrameOfElements() {
    if (!frame::members.exists()) return;
    for (const int member : recordsOf(frame::members))
      for (const int element : get(member, frame::members.elements)) members[element] = member;
    for (const int joint : recordsOf(frame::joints)) {
      const std::array<float, 3> place = FGTJXY(joint);
      joints[{place[0], place[1], place[2]}] = joint;
    }
  }
  int jointAt(const SpacePoint& place) const {
    const auto found = joints.find({place.x, place.y, place.z});
    return found == joints.end() ? 0 : found->second;
  }
};

}  // namespace

bool DSPSEL(const FrameLabels& labels) {
  std::map<int, ElementToDraw> elements;  // by their internal numbers
  for (int element = 1; element <= GNRC73("GELMNT1"); ++element)
    if (std::optional<ElementToDraw> read = readElement(element)) elements[element] = *read;
  if (elements.empty() || PVBPCK() != Status::Ok) return false;
  const FrameOfElements frame;
  for (const auto& [element, each] : elements) {
    const auto member = frame.members.find(element);
    const int object = member == frame.members.end() ? -each.number : member->second;
    std::vector<int> joints;
    for (const SpacePoint& place : each.places) joints.push_back(frame.jointAt(place));
    if (labels.members) PVSLAB(object, 0, {std::to_string(each.number)});
    PVDELE(object, joints, each.places, each.shape);
  }
  PVEPCK();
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
