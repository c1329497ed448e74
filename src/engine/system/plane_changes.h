// How the planes of a cut set move when the model changes: when a parameter does, or when all limit
// states are shifted along a coordinate. Everything here is a derivative by that change.
#pragma once

#include "engine/system/cut_set.h"

namespace korvelt {

struct PlaneChange {
  double beta = 0;
  // The rest is empty, or 0, where only distances are followed.
  std::vector<double> normal;
  double stretch = 0;         // of the gradient, as a part of its length
  std::vector<double> point;  // at which the plane touches its limit state
};

// Distances are enough for a single plane whose own distance is all that counts.
enum class PlanesFollow { Distances, Everything };

class PlaneChanges {
 public:
  // Of events of this evaluator. The cut set and its planes must live longer.
  PlaneChanges(Analysis& analysis, Evaluator& evaluator, const CutSets::CutSet& set,
               const CutSetLinearisation& planes, PlanesFollow follow);

  // To be called first. Failed: a message tells why.
  Status prepare();

  // One for each plane.
  std::vector<PlaneChange> byShift(int coordinate) const;
  Status byParameter(const SensitivityParameter& parameter, std::vector<PlaneChange>& changes);

  // By how much a parameter moves when a difference by it is formed.
  Status increment(const SensitivityParameter& parameter, double& step);

 private:
  // A plane with the constraint behind it, as it stands in the cut set and divided by the length of
  // its gradient, so that units don't matter.
  struct Constraint {
    const ConstraintPlane* plane;
    int event;
    double scale;  // from the limit state of the event
    // Among the coordinates on which it depends; empty where normals don't move.
    std::vector<int> where = {};
    Matrix curvature = {};
  };

  // How a constraint changes at a fixed point.
  struct ConstraintChange {
    double value = 0;
    std::vector<double> gradient;  // empty: not at all
  };

  // The conditions of one point, factorised: the coordinates on which its constraints depend, then
  // the multipliers.
  struct Conditions {
    std::vector<int> where;
    std::vector<int> active;  // constraints that hold the point
    std::vector<double> multipliers;
    Matrix factors;
    std::vector<int> pivots;
  };

  const ModelPoint& pointOf(const ConstraintPlane& plane) const;
  // The normal of such a plane stays as it is.
  static bool isAtEdge(const Constraint& constraint) { return !constraint.plane->sides.empty(); }
  Status findCurvatures();
  bool addConditions(int point);
  std::vector<int> coordinatesOf(const std::vector<int>& constraints) const;
  Matrix normalsOf(const std::vector<int>& constraints) const;
  std::vector<PlaneChange> follow(const std::vector<ConstraintChange>& changes) const;
  std::vector<double> movePoint(int point, const std::vector<ConstraintChange>& changes,
                                const std::vector<PlaneChange>& planes) const;
  Status findValueChanges(InputPlace place, std::vector<ConstraintChange>& changes);
  Status findSlope(const Constraint& constraint, InputPlace place, double& slope);
  Status findGradientChanges(const SensitivityParameter& parameter,
                             std::vector<ConstraintChange>& changes);
  Status findGradients(InputPlace place, double value, std::vector<std::vector<double>>& gradients);

  const Analysis& analysis_;
  Evaluator& evaluator_;
  const SearchOptions::Differences& differences_;
  const CutSets::CutSet& set_;
  const CutSetLinearisation& planes_;
  int coordinates_;
  bool followsAll_;
  bool movesNormals_;  // without second derivatives the normals stay as they are
  std::vector<Constraint> constraints_;
  std::vector<Conditions> conditions_;  // of each point
};

}  // namespace korvelt
