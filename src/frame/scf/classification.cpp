#include "frame/scf/classification.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <utility>

#include "base/messages.h"
#include "frame/model/members.h"
#include "frame/model/settings.h"
#include "frame/model/tables.h"
#include "frame/scf/brace_gap.h"

namespace korvelt {
namespace {

using Braces = std::vector<ClassifiedBrace*>;  // the analysed one stands first among the near ones

// Whether two angles are the same but for whole turns.
bool sameAngle(double a, double b, double tolerance) {
  return std::abs(std::remainder(a - b, 2 * std::numbers::pi)) < tolerance;
}

// Angles that the last digit tells apart are the same.
bool isSteeper(const ClassifiedBrace* brace, const ClassifiedBrace* other) {
  return brace->angles.theta > other->angles.theta + 1e-4f;
}

bool isMiddle(const Braces& near) {
  return isSteeper(near[0], near[1]) && isSteeper(near[0], near[2]);
}

// Whether the second partner of the analysed brace counts before the first one, whatever their
// order at the joint: the nearer one does; at the same distance the wider one, or else the thicker
// one.
bool isSecondNearer(const Braces& near, int joint, int chord) {
  const auto distance = [&](int k) {
    const auto gap = CJBGCP(near[0]->place.brace, near[k]->place.brace, chord, joint);
    return gap ? gap->gap : std::numeric_limits<float>::max();
  };
  const auto size = [&](int k) {
    const MemberTube tube = CJMDAT(near[k]->place.brace, near[k]->place.position());
    return std::pair(tube.diameter, tube.thickness);
  };
  const float first = distance(1), second = distance(2);
  const bool differ = std::abs(first - second) > 1e-4f * size(0).first;
  return differ ? second < first : size(2) > size(1);
}

std::string typeByGeometry(const Braces& near, bool hasFar) {
  switch (near.size()) {
    case 1:
      return hasFar ? "X" : "YT";
    case 2:
      return "K";
    case 3:
      return isMiddle(near) ? "KTT" : "KTK";
    default:
      return "YT";
  }
}

std::vector<JointShare> sharesByGeometry(const Braces& near, bool hasFar, bool byLoadPath) {
  std::vector<JointShare> shares = {{typeByGeometry(near, hasFar), 100}};
  if (!byLoadPath) return shares;
  if (shares[0].type != "YT") shares.push_back({"YT", 0});
  if (hasFar && (near.size() == 2 || near.size() == 3)) shares.push_back({"X", 0});
  return shares;
}

// Types given by hand must be possible with the braces that are there.
void correct(std::vector<JointShare>& shares, std::size_t near, bool hasFar) {
  for (std::size_t k = 0; k < shares.size(); ++k) {
    const std::string type = shares[k].type;
    const bool three = type == "KTT" || type == "KTK";
    std::string possible = type;
    if (three && near != 3) possible = near == 2 ? "K" : "YT";
    if (type == "K" && (near < 2 || near > 3)) possible = "YT";
    if (possible != type) {
      fill("Joint type is reset from $$$ to $$$ since only $$ near braces", type, possible,
           static_cast<int>(near));
      MSGUSE(Level::Note);
    } else if (type == "X" && !hasFar && frameInteger(frame::checksFarBraces) == 1) {
      possible = "YT";
      fill("Joint type is reset from $$$ to $$$ since no far braces", type, possible);
      MSGUSE(Level::Note);
    }
    if (possible == type) continue;
    if (k == 0) {
      shares = {{possible, 100}};
      return;
    }
    shares[k].type = possible;
  }
}

}  // namespace

const ClassifiedBrace* JointClasses::find(BraceCode code) const {
  const auto found = std::ranges::find(braces, code, &ClassifiedBrace::code);
  return found == braces.end() ? nullptr : &*found;
}

JointDefinition CJBGAP(int brace, int end) {
  JointDefinition definition{.text = get(brace, frame::members.jointDefinitions)[end - 1],
                             .shares = {}};
  const std::vector<float> gaps = get(brace, frame::members.gaps);
  std::copy_n(gaps.begin() + 7 * (end - 1), 7, definition.gaps.begin());
  const int type = get(brace, frame::members.jointTypes)[end - 1];
  if (type == noRecord) return definition;
  const std::vector<std::string> names = get(type, frame::jointTypes.names);
  const std::vector<float> percentages = get(type, frame::jointTypes.shares);
  for (std::size_t k = 0; k < names.size(); ++k) {
    const bool isUnused = names[k].empty() && percentages[k] == 0;  // of a list with a fixed length
    if (!isUnused) definition.shares.push_back({names[k], percentages[k]});
  }
  return definition;
}

JointClasses JCLASS(int joint, int brace, float tolerance) {
  JointClasses classes;
  const int chord = CJACRC(joint).first, below = chordsBelow(joint, brace).first;
  for (const BraceEnd& each : FGTJBR(joint)) {
    if (!isTube(each.brace, each.position())) continue;  // the equations know no others
    classes.braces.push_back({each, CJBANG(joint, each.brace, chord == noRecord ? below : chord)});
  }
  const auto placeOf = [](const ClassifiedBrace& each) { return each.place.brace; };
  const auto analysed = std::ranges::find(classes.braces, brace, placeOf);
  if (analysed == classes.braces.end()) MSGSYS("JCLASS");

  Braces near = {&*analysed};  // then its partners
  bool hasFar = false;
  for (ClassifiedBrace& each : classes.braces) {
    const double phi = each.angles.phi, own = analysed->angles.phi;
    if (&each == &*analysed) continue;
    if (sameAngle(phi, own, tolerance)) {
      near.push_back(&each);
    } else if (sameAngle(phi, own + std::numbers::pi, tolerance)) {
      each.code = BraceCode::Far;
      hasFar = true;
    }
  }

  const JointDefinition definition = CJBGAP(brace, analysed->place.end);
  classes.byLoadPath = definition.text == "LOADPATH";
  if (definition.text == "MANUAL" && !definition.shares.empty()) {
    classes.shares = definition.shares;
    correct(classes.shares, near.size(), hasFar);
  } else {
    classes.shares = sharesByGeometry(near, hasFar, classes.byLoadPath);
  }

  if (near.size() == 3) {
    // An outer brace of three has the middle one, which is the steeper, as its partner.
    const bool isOuter =
        std::ranges::count(classes.shares, std::string("KTK"), &JointShare::type) > 0;
    const bool differ = isSteeper(near[1], near[2]) || isSteeper(near[2], near[1]);
    const bool isSecondFirst =
        isOuter && differ ? isSteeper(near[2], near[1]) : isSecondNearer(near, joint, chord);
    if (isSecondFirst) std::swap(near[1], near[2]);
  }
  analysed->code = BraceCode::Analysed;
  if (near.size() == 2 || near.size() == 3) near[1]->code = BraceCode::Second;
  if (near.size() == 3) near[2]->code = BraceCode::Third;

  if (below != chord) {  // it overlaps another brace and is welded to that one
    analysed->angles = CJBANG(joint, brace, below);
    classes.shares = {{"YT", 100}};
  }
  return classes;
}

ChordEnds CJCLEN(int chord) {
  const std::vector<std::string> texts = get(chord, frame::members.texts);
  const std::vector<float> numbers = get(chord, frame::members.reals);
  const float own = FGTMLN(chord);
  const auto length = [&](int end) {
    const bool isGiven = texts[4 + end] != "LENGTH-BETWEEN-JOINTS" && numbers[5 + end] > 0;
    return isGiven ? numbers[5 + end] : own;
  };
  constexpr float usualFixity = 0.7f;
  const float fixity = std::max(numbers[3], numbers[4]);
  return {std::max(length(0), length(1)), fixity > 0 ? fixity : usualFixity};
}

}  // namespace korvelt
