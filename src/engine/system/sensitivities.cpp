// A change of the model moves the planes of a cut set: their distances and normals. How far follows
// from the conditions that hold at every point of linearisation u,
//
//   u + sum of lambda_k grad g_k = 0  and  g_k(u) = 0,
//
// differentiated by the change; what ln P makes of it, from MultinormalSlopes. A constraint that
// held an earlier point takes part in a later one as its plane.
#include "engine/system/sensitivities.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "distributions/standard_normal.h"
#include "engine/model/sources.h"
#include "engine/system/lagrange_multipliers.h"
#include "engine/system/limit_state_curvature.h"
#include "engine/system/multinormal_slopes.h"
#include "numerics/linear_systems.h"
#include "numerics/matrix_products.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

std::size_t at(int index) { return static_cast<std::size_t>(index); }

// How a constraint changes at a fixed point.
struct ConstraintChange {
  double value = 0;
  std::vector<double> gradient;  // empty: not at all
};

class CutSetSensitivities {
 public:
  CutSetSensitivities(Analysis& analysis, const CutSets::CutSet& set, CutSetResult& cutSet)
      : analysis_(analysis),
        system_(analysis.system()),
        set_(set),
        planes_(cutSet.linearisation),
        result_(cutSet),
        coordinates_(system_.problem().vSize),
        // Without second derivatives the normals stay as they are.
        movesNormals_(analysis.options.sensitivities == AnalysisOptions::Sensitivities::Analytical),
        isSingle_(planes_.planes.size() == 1 && planes_.equalities == 0) {}

  Status run(const SensitivityChoice& choice) {
    if (const Status status = prepare(); status != Status::Ok) return status;
    if (choice.importance) {
      result_.byCoordinates.clear();
      for (int i = 0; i < coordinates_; ++i) result_.byCoordinates.push_back(byShift(i));
    }
    result_.byParameters.clear();
    for (const SensitivityParameter& parameter : choice.parameters) {
      double slope = 0;
      const Status status = byParameter(parameter, slope);
      if (status != Status::Ok) return status;
      result_.byParameters.push_back(slope);
    }
    return Status::Ok;
  }

 private:
  // A plane with the constraint behind it, as it stands in the cut set and divided by the length of
  // its gradient, so that units don't matter.
  struct Constraint {
    const ConstraintPlane* plane;
    int event;
    double scale;  // from the limit state of the event
    double beta;   // of the plane without curvature
    Matrix curvature;
  };

  // The conditions of one point, factorised: the coordinates, then the multipliers.
  struct Conditions {
    std::vector<int> active;  // constraints that hold the point
    std::vector<double> multipliers;
    Matrix factors;
    std::vector<int> pivots;
  };

  static Status impossible() {
    say(-1, {"Sensitivity calculation not possible"});
    return Status::Failed;
  }

  const ModelPoint& pointOf(const ConstraintPlane& plane) const {
    return planes_.points[at(plane.point)];
  }

  Status prepare() {
    for (const ConstraintPlane& plane : planes_.planes) {
      const CutSets::Member& member = set_.members[at(plane.member)];
      if (!(plane.gradient > 0)) {
        line("Norm of gradient is zero in sensitivity/importance calculation. Possible reason:",
             "too small differentiation increment.");
        MSGUSE(-1);
        return Status::Failed;
      }
      Constraint constraint{.plane = &plane,
                            .event = member.event,
                            .scale = 1 / plane.gradient,
                            .beta = -DDOT(plane.normal, pointOf(plane).v),
                            .curvature = {}};
      if (member.role == CutSets::Role::Complement) constraint.scale *= -1;
      constraints_.push_back(std::move(constraint));
    }
    if (isSingle_) return Status::Ok;

    std::vector<ConstraintPlane> planes = planes_.planes;
    std::vector<const ConstraintPlane*> pointers;
    for (std::size_t i = 0; i < planes.size(); ++i) {
      planes[i].beta = constraints_[i].beta;
      pointers.push_back(&planes[i]);
    }
    slopes_ = MultinormalSlopes::at(planeVariables(pointers, planes_.equalities));
    if (!slopes_) {
      say(-1, {"FORM sensitivity: Could not calculate probability"});
      return Status::Failed;
    }
    for (Constraint& constraint : constraints_) {
      constraint.curvature.reset(coordinates_, coordinates_);
      if (!movesNormals_) continue;
      const Status status =
          findCurvature(system_, constraint.event, pointOf(*constraint.plane).v,
                        systemSearch(analysis_).differences.normal, constraint.curvature);
      if (status != Status::Ok) return status == Status::Failed ? impossible() : status;
      DSCAL(constraint.scale, constraint.curvature.elements());
    }
    for (int point = 0; point < static_cast<int>(planes_.points.size()); ++point) {
      if (!addConditions(point)) return impossible();
    }
    return Status::Ok;
  }

  bool isFirstAt(const Constraint& constraint, int point) const {
    return constraint.plane->point == point;
  }

  bool addConditions(int point) {
    Conditions conditions;
    const std::vector<int>& holding = planes_.activeAt[at(point)];
    Matrix directions;
    for (int i = 0; i < static_cast<int>(constraints_.size()); ++i) {
      const ConstraintPlane& plane = *constraints_[at(i)].plane;
      const bool isLater = plane.point < point && std::ranges::count(holding, plane.member) > 0;
      if (plane.point != point && !isLater) continue;
      // One that depends on the others, as at a corner of many planes, is not needed to hold it.
      conditions.active.push_back(i);
      directions = normalsOf(conditions.active);
      const auto multipliers = XFSLAG(directions, planes_.points[at(point)].v);
      if (multipliers) {
        conditions.multipliers = *multipliers;
      } else {
        conditions.active.pop_back();
      }
    }
    const int count = static_cast<int>(conditions.active.size());
    directions = normalsOf(conditions.active);

    Matrix& matrix = conditions.factors;
    matrix.reset(coordinates_ + count, coordinates_ + count);
    for (int i = 0; i < coordinates_; ++i) matrix(i, i) = 1;
    for (int j = 0; j < count; ++j) {
      const Constraint& constraint = constraints_[at(conditions.active[at(j)])];
      for (int i = 0; i < coordinates_; ++i) {
        matrix(i, coordinates_ + j) = matrix(coordinates_ + j, i) = directions(i, j);
        for (int k = 0; k < coordinates_ && isFirstAt(constraint, point); ++k) {
          matrix(i, k) += conditions.multipliers[at(j)] * constraint.curvature(i, k);
        }
      }
    }
    conditions.pivots.resize(at(coordinates_ + count));
    if (1 + DGECO(matrix, conditions.pivots) == 1) return false;
    conditions_.push_back(std::move(conditions));
    return true;
  }

  Matrix normalsOf(const std::vector<int>& constraints) const {
    Matrix normals(coordinates_, static_cast<int>(constraints.size()));
    for (int j = 0; j < normals.columns(); ++j) {
      std::ranges::copy(constraints_[at(constraints[at(j)])].plane->normal,
                        normals.column(j).begin());
    }
    return normals;
  }

  // The derivative of ln P when the constraints change like this.
  double slopeOf(const std::vector<ConstraintChange>& changes) const {
    if (isSingle_) {
      const Constraint& only = constraints_[0];
      return -DISMRT(-only.beta) * changes[0].value;
    }
    const int count = static_cast<int>(constraints_.size());
    std::vector<double> bounds(at(count), 0);  // minus beta
    Matrix normals(coordinates_, count);
    double scales = 0;  // of the densities of equalities
    for (int point = 0; point < static_cast<int>(conditions_.size()); ++point) {
      const std::vector<double> moved = movePoint(point, changes, bounds, normals);
      for (int i = 0; i < count; ++i) {
        const Constraint& constraint = constraints_[at(i)];
        if (!isFirstAt(constraint, point)) continue;
        std::vector<double> change = changes[at(i)].gradient;
        change.resize(at(coordinates_), 0);
        FKYPMX(change, constraint.curvature, moved);
        const std::vector<double>& normal = constraint.plane->normal;
        const double stretch = DDOT(change, normal);
        if (i < planes_.equalities) scales += stretch;
        DAXPY(-stretch, normal, change);
        std::ranges::copy(change, normals.column(i).begin());
        bounds[at(i)] = DDOT(change, pointOf(*constraint.plane).v) - changes[at(i)].value;
      }
    }
    Matrix correlations(count, count);
    for (int i = 0; i < count; ++i) {
      for (int j = 0; j < i; ++j) {
        correlations(i, j) = correlations(j, i) =
            DDOT(constraints_[at(i)].plane->normal, normals.column(j)) +
            DDOT(constraints_[at(j)].plane->normal, normals.column(i));
      }
    }
    return slopes_->along(correlations, bounds) - scales;
  }

  // How the point moves. Bounds and normals hold the changes of planes from earlier points.
  std::vector<double> movePoint(int point, const std::vector<ConstraintChange>& changes,
                                const std::vector<double>& bounds, const Matrix& normals) const {
    const Conditions& conditions = conditions_[at(point)];
    std::vector<double> unknowns(conditions.pivots.size(), 0);
    const std::span<double> stationary = std::span(unknowns).first(at(coordinates_));
    for (std::size_t j = 0; j < conditions.active.size(); ++j) {
      const int i = conditions.active[j];
      const double multiplier = conditions.multipliers[j];
      double& met = unknowns[at(coordinates_) + j];
      if (isFirstAt(constraints_[at(i)], point)) {
        met = -changes[at(i)].value;
        if (!changes[at(i)].gradient.empty()) {
          DAXPY(-multiplier, changes[at(i)].gradient, stationary);
        }
      } else {
        met = bounds[at(i)] - DDOT(normals.column(i), planes_.points[at(point)].v);
        DAXPY(-multiplier, normals.column(i), stationary);
      }
    }
    DGESL(conditions.factors, conditions.pivots, unknowns);
    unknowns.resize(at(coordinates_));
    return unknowns;
  }

  // By a shift of all limit states along a coordinate.
  double byShift(int coordinate) const {
    std::vector<ConstraintChange> changes;
    for (const Constraint& constraint : constraints_) {
      ConstraintChange& change = changes.emplace_back();
      change.value = constraint.plane->normal[at(coordinate)];
      if (!isSingle_) {
        const std::span<const double> curvature = constraint.curvature.column(coordinate);
        change.gradient.assign(curvature.begin(), curvature.end());
      }
    }
    return slopeOf(changes);
  }

  Status byParameter(const SensitivityParameter& parameter, double& slope) {
    slope = 0;
    if (!dependsOn(analysis_.model, set_, parameter.place)) return Status::Ok;
    std::vector<ConstraintChange> changes(constraints_.size());
    Status status = findValueChanges(parameter.place, changes);
    if (status == Status::Ok && !isSingle_ && movesNormals_) {
      status = findGradientChanges(parameter, changes);
    }
    if (status != Status::Ok) return status == Status::Failed ? impossible() : status;
    slope = slopeOf(changes);
    return Status::Ok;
  }

  Status findValueChanges(InputPlace place, std::vector<ConstraintChange>& changes) {
    std::vector<double> byInput(at(system_.problem().zSize));
    for (std::size_t i = 0; i < constraints_.size(); ++i) {
      const Constraint& constraint = constraints_[i];
      const SingleEvent& event = system_.problem().events[at(constraint.event)];
      Status status = system_.evaluate(pointOf(*constraint.plane).v, set_.variables);
      if (status == Status::Ok) status = system_.derivatives(place, byInput);
      if (status != Status::Ok) return status;
      const int left = analysis_.model.variables[at(event.left.variable)].z + event.left.index;
      const double side = event.relation == EventRelation::Greater ? -1 : 1;
      changes[i].value = side * constraint.scale * byInput[at(left)];
    }
    return Status::Ok;
  }

  Status findGradientChanges(const SensitivityParameter& parameter,
                             std::vector<ConstraintChange>& changes) {
    const double value = system_.input(parameter.place);
    double step = parameter.increment.value_or(0);
    if (!parameter.increment) {
      const Status status = system_.increment(parameter.place, step);
      if (status != Status::Ok) return status;
      // The usual step of values around 0 tells nothing about one that is merely small.
      const double relative = systemSearch(analysis_).differences.relative;
      if (value != 0 && std::abs(step) > std::abs(value)) step = relative * value;
    }
    if (step == 0) return Status::Failed;
    const double back = analysis_.options.oneWaySensitivities ? 0 : step;
    std::vector<std::vector<double>> up, down;
    Status status = findGradients(parameter.place, value + step, up);
    if (status == Status::Ok) status = findGradients(parameter.place, value - back, down);
    if (status != Status::Ok) return status;
    for (std::size_t i = 0; i < changes.size(); ++i) {
      changes[i].gradient = std::move(up[i]);
      DAXPY(-1, down[i], changes[i].gradient);
      DSCAL(constraints_[i].scale / (step + back), changes[i].gradient);
    }
    return Status::Ok;
  }

  // Of the limit states at their points, with another value of a parameter.
  Status findGradients(InputPlace place, double value,
                       std::vector<std::vector<double>>& gradients) {
    const ShiftedInput shifted(system_, place, value);
    if (shifted.status() != Status::Ok) return shifted.status();
    for (const Constraint& constraint : constraints_) {
      std::vector<double>& gradient = gradients.emplace_back(at(coordinates_));
      Status status =
          system_.evaluate(pointOf(*constraint.plane).v, variablesOf(system_, constraint.event));
      if (status == Status::Ok) status = system_.gradient(constraint.event, gradient);
      if (status != Status::Ok) return status;
    }
    return Status::Ok;
  }

  Analysis& analysis_;
  Evaluator& system_;
  const CutSets::CutSet& set_;
  const CutSetLinearisation& planes_;
  CutSetResult& result_;
  int coordinates_;
  bool movesNormals_, isSingle_;
  std::vector<Constraint> constraints_;
  std::vector<Conditions> conditions_;  // of each point
  std::optional<MultinormalSlopes> slopes_;
};

}  // namespace

bool dependsOn(const AnalysisModel& model, const CutSets::CutSet& set, InputPlace place) {
  const ModelVariable& owner = model.variables[at(place.variable)];
  const int variable = owner.group >= 0 ? owner.group : place.variable;
  return std::ranges::any_of(set.variables, [&](int each) {
    const ModelVariable::Inner* inner = innerRule(model.variables[at(each)]);
    return each == variable || (inner != nullptr && inner->subproblem == owner.subproblem);
  });
}

Status XFSENS(Analysis& analysis, const CutSets::CutSet& set, const SensitivityChoice& choice,
              CutSetResult& cutSet) {
  return CutSetSensitivities(analysis, set, cutSet).run(choice);
}

}  // namespace korvelt
