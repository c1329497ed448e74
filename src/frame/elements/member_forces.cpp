#include "frame/elements/member_forces.h"

#include <algorithm>
#include <cmath>
#include <complex>

#include "base/refusal.h"
#include "fefiles/result_definitions.h"
#include "frame/elements/beam_geometry.h"
#include "frame/model/joints.h"
#include "frame/model/members.h"
#include "frame/model/result_cases.h"
#include "frame/model/settings.h"
#include "frame/model/superelements.h"
#include "frame/model/tables.h"

namespace korvelt {
namespace {

Status noForces(const MemberPlace& place, const ResultCase& data) {
  return refuse("No forces of member", FGTMJN(place.member).member, "for result case", data.number);
}

// What stresses come from: a file may hold other components only.
bool hasAxialForceAndMoments(const FileResult& result) {
  int found = 0;
  for (int k = 0; k < result.componentCount(); ++k) {
    const int component = result.component(k);
    if (component == 0 || component == 4 || component == 5) ++found;
  }
  return found == 3;
}

std::vector<ComplexForces> pointsOf(const FileResult& result) {
  std::vector<ComplexForces> points(result.pointCount());
  for (int point = 0; point < result.pointCount(); ++point) {
    for (int k = 0; k < result.componentCount(); ++k) {
      const std::complex<float> force = result.value(point, k);
      points[point][0][result.component(k)] = force.real();
      points[point][1][result.component(k)] = force.imag();
    }
  }
  return points;
}

// By the polynomial through all points: each counts with the value that it has where all others are
// 0 and this one is 1.
bool interpolate(const std::vector<ComplexForces>& points, float xi, ComplexForces& forces) {
  std::vector<float> places;
  for (std::size_t k = 0; k < points.size(); ++k)
    places.push_back(points.size() == 1 ? 0 : 2.0f * k / (points.size() - 1) - 1);
  ComplexForces sum{};
  for (std::size_t k = 0; k < points.size(); ++k) {
    std::vector<float> only(points.size());
    only[k] = 1;
    const std::vector<float> coefficients = PLYFIT(places, only);
    if (coefficients.empty()) return false;
    const float weight = PLYVAL(coefficients, xi);
    for (int part = 0; part < 2; ++part)
      for (int component = 0; component < 6; ++component)
        sum[part][component] += weight * points[k][part][component];
  }
  forces = sum;
  return true;
}

// Qy and My have the other sign than the components of a vector: a positive My compresses +z.
void changeSigns(SectionForces& forces) {
  for (const int k : {1, 4}) forces[k] = -forces[k];
}

// The member's axes, but along the element itself: its forces act on cuts across it, also where it
// isn't quite parallel to the member.
ElementAxes memberAxesAlong(const ElementAxes& element, int member) {
  std::array<float, 9> rows{};
  get(member, frame::members.axes, rows);
  ElementAxes axes = {
      {rows[0], rows[1], rows[2]}, {rows[3], rows[4], rows[5]}, {rows[6], rows[7], rows[8]}};
  const float along = GRSDOT(axes.x, element.x);
  constexpr float parallel = 0.99999f;
  if (std::abs(along) > parallel) return axes;
  for (int k = 0; k < 3; ++k) axes.x[k] = std::copysign(1.0f, along) * element.x[k];
  axes.y = GRUNIT(GRCROS(axes.z, axes.x));
  axes.z = GRCROS(axes.x, axes.y);
  return axes;
}

// Turns forces from the element's axes into these. Where the element runs the other way, they act
// on the other side of the section.
void turn(const ElementAxes& element, const ElementAxes& axes, ComplexForces& forces) {
  const float side = GRSDOT(axes.x, element.x) < 0 ? -1 : 1;
  for (SectionForces& part : forces) {
    changeSigns(part);
    const SectionForces old = part;
    int row = 0;
    for (const Point& axis : {axes.x, axes.y, axes.z}) {
      const float x = GRSDOT(axis, element.x), y = GRSDOT(axis, element.y),
                  z = GRSDOT(axis, element.z);
      for (const int k : {0, 3})
        part[k + row] = side * (x * old[k] + y * old[k + 1] + z * old[k + 2]);
      ++row;
    }
    changeSigns(part);
  }
}

Status basicForces(const MemberPlace& place, const ResultCase& data, bool& isComplex,
                   ComplexForces& forces) {
  FileResult result;
  if (!selectResults(data.file) ||
      readResult(ResultKind::Force, data.number, place.element, result) != ResultStatus::Found)
    return noForces(place, data);
  if (!hasAxialForceAndMoments(result)) {
    line("The results file lacks the axial force or a bending moment of its elements");
    return noForces(place, data);
  }
  isComplex = result.isComplex();
  const std::vector<ComplexForces> points = pointsOf(result);

  ElementAxes axes;
  const Status axesFound = ELMAXS(place.element, axes);
  const bool hasAxes = axesFound == Status::Ok;
  if (!hasAxes) {
    line("Result transformation not defined.");
    line("Using element transformation failed.");
    if (axesFound == Status::Error) return Status::Failed;
    MSGUSE(Level::Warning);
  }
  const ElementAxes memberAxes = memberAxesAlong(axes, place.member);
  const float xi = GRSDOT(memberAxes.x, axes.x) < 0 ? -place.xi : place.xi;

  ResultRecord combination;
  if (frameInteger(frame::hasElementLoads) == 1 &&
      GRES73("RBLODCMB", {data.number}, combination) == ResultStatus::Found) {
    ElementLoads loads;
    if (!BMLOAD(place.element, combination, isComplex, loads)) return noForces(place, data);
    forces = BMSECF(points.front(), xi, loads.geometry.flexibleLength, loads);
  } else if (!interpolate(points, xi, forces)) {
    return noForces(place, data);
  }
  if (hasAxes) turn(axes, memberAxes, forces);
  return Status::Ok;
}

// Adds a basic case to a combination: real cases to the fixed forces where there are some.
void add(const ComplexForces& basic, bool isComplex, std::complex<float> factor,
         MemberForces& sum) {
  for (int k = 0; k < 6; ++k) {
    const std::complex<float> value = factor * std::complex(basic[0][k], basic[1][k]);
    if (sum.mode == 0 || (!isComplex && sum.mode != 1)) {
      sum.fixed[k] += value.real();
    } else {
      sum.real[k] += value.real();
      sum.imaginary[k] += value.imag();
    }
  }
}

// Where the nodes of a member lie. Between eccentric ends they may stand beside it.
Point betweenJoints(int member, float part) {
  const std::vector<int> joints = get(member, frame::members.joints);
  const Point from = FGTJXY(joints[0]), to = FGTJXY(joints[1]);
  Point place{};
  for (int k = 0; k < 3; ++k) place[k] = from[k] + part * (to[k] - from[k]);
  return place;
}

float largestEccentricity(int member) {
  const std::vector<float> both = get(member, frame::members.eccentricities);
  return std::max(std::hypot(both[0], both[1], both[2]), std::hypot(both[3], both[4], both[5]));
}

}  // namespace

MemberPlace LBMPOS(int member, float position) {
  const std::vector<MemberElement> elements = GTELEN(member);
  const auto reaches = [&](const MemberElement& each) { return position <= each.end; };
  auto found = std::ranges::find_if(elements, reaches);
  if (found == elements.end()) --found;
  const float length = found->end - found->start;
  const float part = length > 0 ? (position - found->start) / length : 0;
  return {member, found->number, std::clamp(2 * part - 1, -1.0f, 1.0f)};
}

bool isInResultsFile(const MemberPlace& place) {
  const std::vector<MemberElement> elements = GTELEN(place.member);
  const auto own = std::ranges::find(elements, place.element, &MemberElement::number);
  BeamGeometry beam;
  if (own != elements.end() && BMGEOM(place.element, beam) != Status::Error) {
    const Point start = betweenJoints(place.member, own->start),
                end = betweenJoints(place.member, own->end);
    const float near = GRDIST(start, end) / 4 + largestEccentricity(place.member);
    const auto& [first, second] = beam.nodes;  // an element may run against its member
    if ((GRDIST(start, first) <= near && GRDIST(end, second) <= near) ||
        (GRDIST(start, second) <= near && GRDIST(end, first) <= near))
      return true;
  }
  line("Element", GTEEXT(place.element), "of the results file is no part of member",
       FGTMJN(place.member).member);
  line("The file belongs to another frame");
  return false;
}

Status LBGRES(const MemberPlace& place, int resultCase, MemberForces& forces) {
  const ResultCase data = readResultCase(resultCase);
  bool isComplex = false;
  ComplexForces basic{};
  MemberForces sum;
  if (data.basics.empty()) {
    if (basicForces(place, data, isComplex, basic) != Status::Ok) return Status::Failed;
    sum.mode = isComplex ? 1 : 0;
    add(basic, isComplex, 1, sum);
  } else {
    sum.mode = std::clamp(data.complexKind, 0, 3);
  }
  for (std::size_t k = 0; k < data.basics.size(); ++k) {
    if (basicForces(place, readResultCase(data.basics[k]), isComplex, basic) != Status::Ok)
      return Status::Failed;
    if (isComplex && sum.mode == 0) sum.mode = 2;  // whatever the frame says of the combination
    add(basic, isComplex, std::polar(1.0f, data.phases[k]) * data.factors[k], sum);
  }
  forces = sum;
  return Status::Ok;
}

SectionForces LBFPHA(const MemberForces& forces, double phase) {
  const float c = static_cast<float>(std::cos(phase)), s = static_cast<float>(std::sin(phase));
  SectionForces result = forces.fixed;
  for (int k = 0; k < 6; ++k) {
    const float wave = forces.real[k] * c - forces.imaginary[k] * s;
    switch (forces.mode) {
      case 1:
        result[k] = wave;
        break;
      case 2:
        result[k] += wave;
        break;
      case 3:
        result[k] += forces.fixed[k] >= 0 ? forces.real[k] : -forces.real[k];
        break;
      default:
        break;
    }
  }
  return result;
}

Status JNTFRC(int joint, int resultCase, const std::vector<int>& members,
              std::vector<MemberForces>& forces) {
  std::vector<MemberForces> all;
  for (const int member : members) {
    MemberForces& each = all.emplace_back();
    const int end = MEMEND(member, joint);
    if (end == 0) continue;
    const MemberPlace place = LBMPOS(member, end == 1 ? 0.0f : 1.0f);
    if (LBGRES(place, resultCase, each) != Status::Ok || !isInResultsFile(place))
      return Status::Failed;
  }
  forces = std::move(all);
  return Status::Ok;
}

}  // namespace korvelt
