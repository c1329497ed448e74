#include <algorithm>
#include <cmath>
#include <complex>

#include "makeframe/make_frame.h"
#include "makeframe/results_writer.h"
#include "numerics/angles.h"

namespace makeframe {
namespace {

constexpr float beamType = 15;
constexpr int components = 6;

// N, Qy, Qz, Mx, My, Mz at both ends of a member.
using Forces = std::array<std::complex<double>, components>;
using EndForces = std::array<Forces, 2>;

void add(const ForcesText& given, double length, EndForces& forces) {
  const std::complex<double> phase = std::polar(1.0, given.phase * korvelt::degree);
  const double shearY = (given.momentZ[1] - given.momentZ[0]) / length,
               shearZ = (given.momentY[0] - given.momentY[1]) / length;
  for (int end = 0; end < 2; ++end) {
    const std::array<double, components> all = {
        given.axial, shearY, shearZ, 0, given.momentY[end], given.momentZ[end]};
    for (int k = 0; k < components; ++k) forces[end][k] += phase * all[k];
  }
}

// Those of all members.
std::vector<EndForces> forcesFrom(const FrameText& frame, double direction) {
  std::vector<EndForces> forces(frame.members.size());
  for (const ForcesText& each : frame.forces) {
    if (each.direction != direction) continue;
    add(each, axesOf(frame, frame.members[each.member]).length, forces[each.member]);
  }
  return forces;
}

// Where the elements of a member begin and end.
struct Stretch {
  double start, end;
};
std::vector<Stretch> elementsOf(const MemberText& member) {
  std::vector<Stretch> elements;
  double start = 0;
  for (const PartText& part : member.parts) {
    if (!part.isElementEnd) continue;
    elements.push_back({start, part.end});
    start = part.end;
  }
  return elements;
}

void writeStructure(const FrameText& frame, ResultsWriter& file) {
  float nodes = 0;
  const auto addNode = [&](const std::array<float, 3>& place) {
    ++nodes;
    file.record("GNODE", {nodes, nodes});
    file.record("GCOORD", {nodes, place[0], place[1], place[2]});
    return nodes;
  };
  for (const JointText& joint : frame.joints) addNode(joint.place);
  float number = 0, offsets = 0;
  const auto addOffset = [&](const std::array<float, 3>& offset) {
    if (offset == std::array<float, 3>{}) return 0.0f;
    file.record("GECCEN", {++offsets, offset[0], offset[1], offset[2]});
    return offsets;
  };
  for (const MemberText& member : frame.members) {
    const auto [from, to] = endsOf(frame, member);
    const float atFrom = addOffset(member.offsets[0]), atTo = addOffset(member.offsets[1]);
    const std::array<float, 3> up = axesOf(frame, member).up;
    float first = member.joints[0] + 1.0f;
    for (const auto& [start, end] : elementsOf(member)) {
      std::array<float, 3> place;
      for (int k = 0; k < 3; ++k) place[k] = static_cast<float>(std::lerp(from[k], to[k], end));
      const float last = end < 1 ? addNode(place) : member.joints[1] + 1.0f;
      ++number;
      file.record("GELMNT1", {number, number, beamType, 0, first, last});
      constexpr float ofEachNode = -1;
      file.record("GELREF1", {number, 0, 0, 0, 0, 0, 0, 0, 0, 0, ofEachNode, number,
                              start > 0 ? 0 : atFrom, end < 1 ? 0 : atTo});
      file.record("GUNIVEC", {number, up[0], up[1], up[2]});
      first = last;
    }
  }
}

void writeForces(const FrameText& frame, const std::vector<EndForces>& forces, float resultCase,
                 std::complex<double> factor, ResultsWriter& file) {
  float number = 0;
  for (std::size_t k = 0; k < frame.members.size(); ++k) {
    for (const auto& [start, end] : elementsOf(frame.members[k])) {
      std::vector<float> values = {resultCase, ++number, 0, 1};
      for (const double place : {start, end}) {
        for (int i = 0; i < components; ++i) {
          const std::complex<double> force =
              factor * ((1 - place) * forces[k][0][i] + place * forces[k][1][i]);
          values.push_back(static_cast<float>(force.real()));
          values.push_back(static_cast<float>(force.imag()));
        }
      }
      file.record("RVFORCES", values);
    }
  }
}

}  // namespace

std::string resultsOf(const FrameText& frame) {
  ResultsWriter file;
  file.record("SUPER", {1});
  if (!frame.joints.empty()) {
    writeStructure(frame, file);
    file.record("RDFORCES", {1, components, 1, 2, 3, 4, 5, 6});
  }
  float resultCase = 0;
  for (const double direction : directionsOf(frame)) {
    const std::vector<EndForces> forces = forcesFrom(frame, direction);
    for (const ResponseText& response : frame.responses) {
      ++resultCase;
      constexpr float frequencyDomain = 2, isComplex = 1, frequencyCode = 1, directionCode = 5;
      file.record("RDRESREF", {resultCase, 0, 0, frequencyDomain, isComplex, 2, frequencyCode, 0,
                               static_cast<float>(response.frequency), directionCode, 0,
                               static_cast<float>(direction * korvelt::degree)});
      writeForces(frame, forces, resultCase, {response.real, response.imaginary}, file);
    }
  }
  for (const RecordText& record : frame.records) file.record(record.name, record.values);
  return file.finish();
}

}  // namespace makeframe
