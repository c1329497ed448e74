#include "frame/scf/joint_checks.h"

#include <algorithm>
#include <span>

#include "base/refusal.h"
#include "frame/model/members.h"
#include "frame/model/tables.h"
#include "frame/scf/classification.h"
#include "numerics/geometry.h"

namespace korvelt {
namespace {

// Its section, and that the local x axis leads from end 1 to end 2: the angles come from there.
Status checkTube(int member, float position) {
  const std::vector<float> axes = get(member, frame::members.axes);
  const float along = GRSDOT(std::span(axes).first<3>(), wayAlong(member));
  if (along < 0.7f * FGTMLN(member))
    return refuse("The local axes of member", FGTMJN(member).member, "don't lie along it");
  return checkSection(member, position);
}

Status checkTubes(int joint, int brace) {
  const JointChords chords = chordsBelow(joint, brace);
  if (checkTube(chords.first, chords.position) != Status::Ok) return Status::Failed;
  for (const BraceEnd& each : FGTJBR(joint)) {
    const bool counts = isTube(each.brace, each.position());
    if (counts && checkTube(each.brace, each.position()) != Status::Ok) return Status::Failed;
  }
  return Status::Ok;
}

// Those that are given by hand.
Status checkTypes(int joint, int brace) {
  const JointDefinition definition = CJBGAP(brace, MEMEND(brace, joint));
  if (definition.text != "MANUAL" || definition.shares.empty()) return Status::Ok;
  const std::string place = FGTMJN(brace).member + " at joint " + FGTJNM(joint);
  double least = 0, most = 0;
  for (const JointShare& share : definition.shares) {
    least = std::min(least, share.percent);
    most = std::max(most, share.percent);
    if (std::ranges::count(jointTypeNames, share.type) > 0) continue;
    line("The frame gives brace", place, "the joint type", share.type);
    return refuse("There are the types YT, X, K, KTT and KTK");
  }
  if (least == 0 && most > 0) return Status::Ok;
  return refuse("The joint types of brace", place, "have wrong shares");
}

}  // namespace

Status checkTubularJoint(int joint, int brace) {
  const Status tubes = checkTubes(joint, brace);
  return tubes == Status::Ok ? checkTypes(joint, brace) : tubes;
}

}  // namespace korvelt
