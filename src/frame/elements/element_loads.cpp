#include "frame/elements/element_loads.h"

#include <algorithm>
#include <cmath>

namespace korvelt {
namespace {

constexpr int curvedBeam = 23;

Point toLocal(const ElementAxes& axes, const Point& load, float factor) {
  return {factor * GRSDOT(axes.x, load), factor * GRSDOT(axes.y, load),
          factor * GRSDOT(axes.z, load)};
}

Point pointAt(const ResultRecord& record, int k) {
  return {record[k], record[k + 1], record[k + 2]};
}

// Loads at the three nodes of a curved beam.
bool addNodeLoads(const ResultRecord& record, float factor, bool isComplex, ElementLoads& loads) {
  const int kind = record.integer(6);
  if (isComplex || kind < 9 || kind > 11) return false;
  std::array<Point, 3> at{};
  for (int k = 0; k < 3; ++k)
    at[k] = toLocal(loads.geometry.axes, pointAt(record, 10 + 3 * k), factor);
  const float length = loads.geometry.length;
  loads.lines.push_back({0, length / 2, {at[0]}, {at[1]}});
  loads.lines.push_back({length / 2, length, {at[1]}, {at[2]}});
  return true;
}

bool addLineLoad(const ResultRecord& record, float factor, bool isComplex, ElementLoads& loads) {
  const BeamGeometry& beam = loads.geometry;
  if (record.integer(8) != 6 && record.integer(8) != 7) return false;
  const int type = std::abs(record.integer(2));
  const bool fromNodes = record.integer(4) != 0;
  const float offset1 = fromNodes ? beam.offsets[0] : 0, offset2 = fromNodes ? beam.offsets[1] : 0;
  const float from = record[6] - offset1, to = beam.flexibleLength - record[7] + offset2;
  if (to <= std::max(from, type == 1 ? 0.0f : from)) return true;  // nothing of the beam is loaded

  std::array<Point, 2> start{}, end{};
  for (int part = 0; part < (isComplex ? 2 : 1); ++part) {
    start[part] = toLocal(beam.axes, pointAt(record, 10 + 6 * part), factor);
    end[part] = toLocal(beam.axes, pointAt(record, 13 + 6 * part), factor);
  }
  if (type == 1) loads.lines.push_back({std::max(0.0f, from), to, start, end});
  if (type == 2) {
    ElementLoads::Force resultant{.place = from + (to - from) / 2};
    for (int part = 0; part < 2; ++part)
      for (int k = 0; k < 3; ++k)
        resultant.force[part][k] = (start[part][k] + end[part][k]) * (to - from) / 2;
    loads.forces.push_back(resultant);
  }
  return true;
}

// Adds a force that acts at `distance` before the section.
void carry(const Point& force, const Point& distance, SectionForces& forces) {
  forces[0] -= force[0];
  forces[1] += force[1];
  forces[2] -= force[2];
  forces[4] += force[2] * distance[2];
  forces[5] += force[1] * distance[1];
}

// The part of a line load before x, as two triangles: one with its height at the start, the other
// one at the end.
void carryLine(const ElementLoads::LineLoad& load, int part, float x, SectionForces& forces) {
  const float end = std::min(load.to, x), covered = end - load.from;
  Point first{}, second{}, firstDistance{}, secondDistance{};
  for (int k = 0; k < 3; ++k) {
    const float q1 = load.start[part][k], whole = load.end[part][k];
    const float q2 = q1 + (whole - q1) * covered / (load.to - load.from);
    float base1 = covered, base2 = covered;
    if (q1 * q2 < 0) {  // they meet where the load changes its sign
      const float ratio = std::abs(q1 / q2);
      base1 = covered * ratio / (ratio + 1);
      base2 = covered - base1;
    }
    first[k] = q1 * base1 / 2;
    second[k] = q2 * base2 / 2;
    firstDistance[k] = x - end + covered - base1 / 3;
    secondDistance[k] = x - end + base2 / 3;
  }
  carry(first, firstDistance, forces);
  carry(second, secondDistance, forces);
}

}  // namespace

bool BMLOAD(int element, const ResultRecord& combination, bool isComplex, ElementLoads& loads) {
  loads = {};
  const int count = std::min(combination.integer(3), (combination.size() - 3) / 3);
  const Status geometry = BMGEOM(element, loads.geometry);
  if (count <= 0) return geometry != Status::Error;
  if (geometry != Status::Ok) return false;
  const bool isCurved = loads.geometry.type == curvedBeam;
  for (int k = 0; k < count; ++k) {
    const int basicCase = combination.integer(4 + 3 * k);
    const float factor = combination[5 + 3 * k] * std::cos(combination[6 + 3 * k]);
    ResultRecord record;
    const auto add = isCurved ? addNodeLoads : addLineLoad;
    for (auto status = GRES73(isCurved ? "BELLO2" : "BELOAD1", {basicCase, element}, record);
         hasRecord(status); status = GREC73(record))
      if (!add(record, factor, isComplex, loads)) return false;
  }
  return true;
}

ComplexForces BMSECF(const ComplexForces& first, float xi, float length,
                     const ElementLoads& loads) {
  constexpr float atStart = 1e-12f;
  const float x = (xi + 1) / 2 * length;
  ComplexForces result = first;
  for (int part = 0; part < 2; ++part) {
    SectionForces& forces = result[part];
    forces[5] += forces[1] * x;
    forces[4] -= forces[2] * x;
    for (const ElementLoads::Force& load : loads.forces) {
      if (load.place >= x || load.place < 0) continue;
      Point force = load.force[part];
      float distance = x - load.place;
      if (load.place < atStart) {  // half of it belongs to the element before
        for (float& each : force) each /= 2;
        distance = x - length / 200;
      }
      carry(force, {distance, distance, distance}, forces);
    }
    for (const ElementLoads::LineLoad& load : loads.lines)
      if (load.from < x && load.to >= 0) carryLine(load, part, x, forces);
  }
  return result;
}

}  // namespace korvelt
