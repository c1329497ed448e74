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

// N, Qy, Qz, Mx, My, Mz at both ends.
using EndForces = std::array<std::array<double, components>, 2>;

EndForces endForces(const ForcesText& given, double length) {
  const double shearY = (given.momentZ[1] - given.momentZ[0]) / length,
               shearZ = (given.momentY[0] - given.momentY[1]) / length;
  EndForces forces{};
  for (int end = 0; end < 2; ++end)
    forces[end] = {given.axial, shearY, shearZ, 0, given.momentY[end], given.momentZ[end]};
  return forces;
}

void writeStructure(const FrameText& frame, ResultsWriter& file) {
  float number = 0;
  for (const JointText& joint : frame.joints) {
    ++number;
    file.record("GNODE", {number, number});
    file.record("GCOORD", {number, joint.place[0], joint.place[1], joint.place[2]});
  }
  number = 0;
  for (const MemberText& member : frame.members) {
    ++number;
    file.record("GELMNT1",
                {number, number, beamType, 0, member.joints[0] + 1.0f, member.joints[1] + 1.0f});
    file.record("GELREF1", {number, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, number});
    const std::array<float, 3> up = upward(axesOf(frame, member));
    file.record("GUNIVEC", {number, up[0], up[1], up[2]});
  }
}

void writeForces(const FrameText& frame, double direction, float resultCase,
                 std::complex<double> factor, ResultsWriter& file) {
  std::vector<ForcesText> given(frame.members.size());
  for (const ForcesText& each : frame.forces)
    if (each.direction == direction) given[static_cast<std::size_t>(each.member)] = each;
  for (std::size_t k = 0; k < frame.members.size(); ++k) {
    std::vector<float> values = {resultCase, k + 1.0f, 0, 1};
    for (const auto& end : endForces(given[k], axesOf(frame, frame.members[k]).length)) {
      for (const double force : end) {
        values.push_back(static_cast<float>(force * factor.real()));
        values.push_back(static_cast<float>(force * factor.imag()));
      }
    }
    file.record("RVFORCES", values);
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
    for (const ResponseText& response : frame.responses) {
      ++resultCase;
      constexpr float frequencyDomain = 2, isComplex = 1, frequencyCode = 1, directionCode = 5;
      file.record("RDRESREF", {resultCase, 0, 0, frequencyDomain, isComplex, 2, frequencyCode, 0,
                               static_cast<float>(response.frequency), directionCode, 0,
                               static_cast<float>(direction * korvelt::degree)});
      writeForces(frame, direction, resultCase, {response.real, response.imaginary}, file);
    }
  }
  for (const RecordText& record : frame.records) file.record(record.name, record.values);
  return file.finish();
}

}  // namespace makeframe
