#include <algorithm>
#include <cmath>

#include "base/refusal.h"
#include "physics/joints/joint.h"

namespace korvelt {

namespace {

bool opposed(double a, double b) { return (a >= 0) != (b >= 0); }

// The load that is not balanced yet, and the percentage that is not given away.
struct Balance {
  double load, rest;
  double percent = 100;

  // The share that `force` balances.
  double share(double force) {
    if (!opposed(rest, force)) return 0;
    double part = percent;
    if (std::abs(rest) <= std::abs(force)) {
      rest = 0;
    } else {
      part = std::min(std::abs(force / load) * 100, percent);
      rest += force;
    }
    percent -= part;
    return part;
  }
};

}  // namespace

Status JBALAN(double analysed, double partner, double secondPartner, double opposite,
              std::vector<JointShare>& shares) {
  const auto named = [&](std::string_view type) {
    return std::find_if(shares.begin(), shares.end(),
                        [&](const JointShare& share) { return share.type == type; });
  };
  const auto alone = named("YT");
  if (alone == shares.end())
    return refuse("The joint types have no share for a brace that carries its load alone");
  // Of two partners only those count that pull the other way.
  double partners = 0;
  for (const double force : {partner, secondPartner})
    if (opposed(force, analysed)) partners += force;

  Balance balance{analysed, analysed};
  for (JointShare& share : shares) {
    if (share.type == "K") share.percent = balance.share(partner);
    if (share.type == "KTT" || share.type == "KTK") share.percent = balance.share(partners);
  }
  if (const auto across = named("X"); across != shares.end())
    across->percent = balance.share(opposite);
  alone->percent = balance.percent;
  return Status::Ok;
}

}  // namespace korvelt
