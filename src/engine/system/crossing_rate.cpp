#include "engine/system/crossing_rate.h"

#include <algorithm>
#include <cmath>

#include "base/interrupt.h"
#include "engine/model/inputs.h"
#include "engine/system/limit_state_curvature.h"
#include "engine/system/multinormal.h"
#include "engine/system/plane_changes.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

// ---- Faces

// A plane as the multinormal integral takes it: the variable normal * v is below -beta.
struct Bound {
  double beta;
  std::vector<double> normal;
};

double correlation(const Bound& a, const Bound& b) {
  return std::clamp(DDOT(a.normal, b.normal), -1.0, 1.0);
}

// The density of the first variables at their bounds times the probability that the others are
// below theirs.
double densityAt(int equalities, const std::vector<const Bound*>& bounds) {
  const int n = static_cast<int>(bounds.size());
  Matrix correlations = Matrix::identity(n);
  std::vector<double> values;
  for (int i = 0; i < n; ++i) {
    values.push_back(-bounds[i]->beta);
    for (int j = 0; j < i; ++j)
      correlations(i, j) = correlations(j, i) = correlation(*bounds[i], *bounds[j]);
  }
  const auto log = YNORE(equalities, correlations, values, MultinormalDigits::OfProbability);
  return log ? std::exp(*log) : 0;
}

// The mean of -G' on the face G = 0, where it counts only while G falls and the other limit states
// are below 0. G' is normal there: the mean of a normal variable over a part of space is its mean
// times the probability of that part, and for each bound its covariance times the density there.
double throughFace(const Bound& face, double gradient, const RateOfChange& change,
                   const std::vector<const Bound*>& others) {
  std::vector<const Bound*> all{&face};
  all.insert(all.end(), others.begin(), others.end());
  const double speed = DNRM2(change.gradient);
  if (speed == 0)  // it changes as fast everywhere
    return change.atOrigin < 0 ? -change.atOrigin / gradient * densityAt(1, all) : 0;
  Bound falls{change.atOrigin / speed, change.gradient};
  DSCAL(1 / speed, falls.normal);
  all.push_back(&falls);

  const double withFace = correlation(face, falls);
  double mean = (withFace * face.beta - falls.beta) * densityAt(1, all);
  for (std::size_t i = 1; i < all.size(); ++i) {
    const double covariance = correlation(*all[i], falls) - correlation(*all[i], face) * withFace;
    if (covariance == 0) continue;
    std::vector<const Bound*> ordered = all;
    std::rotate(ordered.begin() + 1, ordered.begin() + static_cast<std::ptrdiff_t>(i),
                ordered.begin() + static_cast<std::ptrdiff_t>(i) + 1);
    mean += covariance * densityAt(2, ordered);
  }
  return std::max(0.0, mean) * speed / gradient;
}

// ---- Limit states in time

Status findChange(Evaluator& system, int event, Numbers v, RateOfChange& change) {
  const SingleEvent& single = system.problem().events[event];
  const ModelCoordinate derivative = derivativeOf(system.model(), single.left);
  const ModelVariable& variable = system.model().variables[derivative.variable];
  change.gradient.resize(v.size());
  Status status = system.evaluate(v, variable.sources);
  if (status == Status::Ok) status = system.gradient(derivative, change.gradient);
  if (status != Status::Ok) return status;
  change.atOrigin = system.point().z[variable.z + derivative.index] - DDOT(change.gradient, v);
  if (single.relation == EventRelation::Greater) {
    change.atOrigin *= -1;
    DSCAL(-1, change.gradient);
  }
  return Status::Ok;
}

class CutSetCrossings {
 public:
  CutSetCrossings(Analysis& analysis, const CutSets::CutSet& set,
                  const CutSetLinearisation& linearisation)
      : analysis_(analysis),
        system_(analysis.system()),
        set_(withChanges(analysis.model, set)),
        planes_(linearisation) {}

  Status run(const SensitivityChoice& choice, CrossingRate& crossings) {
    if (const Status status = PSMBAS(); status != Status::Ok) return status;
    crossings = {.rate = PSMCRA(base_), .byParameters = {}, .byCoordinates = {}};
    if (XSSTOP()) return Status::Interrupted;
    if (!choice.importance && choice.parameters.empty()) return Status::Ok;
    PlaneChanges changes(analysis_, system_, set_, planes_, PlanesFollow::Everything);
    if (const Status status = changes.prepare(); status != Status::Ok) return status;
    if (choice.importance) {
      const double step = systemSearch(analysis_).differences.normal;
      for (int i = 0; i < system_.problem().vSize; ++i) {
        crossings.byCoordinates.push_back(byShift(changes.byShift(i), i, step));
        if (XSSTOP()) return Status::Interrupted;
      }
    }
    for (const SensitivityParameter& parameter : choice.parameters) {
      const Status status = byParameter(changes, parameter, crossings.byParameters.emplace_back(0));
      if (status != Status::Ok) return status;
      if (XSSTOP()) return Status::Interrupted;
    }
    return Status::Ok;
  }

 private:
  // The planes as they are.
  Status PSMBAS() {
    for (const ConstraintPlane& plane : planes_.planes) {
      MovingPlane& moving =
          base_.emplace_back(MovingPlane{plane.betaForm, plane.normal, plane.gradient, {}});
      const Status status = findChange(system_, set_.members[plane.member].event,
                                       planes_.points[plane.point].v, moving.change);
      if (status != Status::Ok) return status;
    }
    return Status::Ok;
  }

  std::vector<MovingPlane> moved(const std::vector<PlaneChange>& changes, double step) const {
    std::vector<MovingPlane> planes = base_;
    for (std::size_t i = 0; i < planes.size(); ++i) {
      planes[i].beta += step * changes[i].beta;
      planes[i].gradient *= 1 + step * changes[i].stretch;
      DAXPY(step, changes[i].normal, planes[i].normal);
      DSCAL(1 / DNRM2(planes[i].normal), planes[i].normal);
    }
    return planes;
  }

  double byShift(const std::vector<PlaneChange>& changes, int coordinate, double step) const {
    const auto rateAt = [&](double shift) {
      std::vector<MovingPlane> planes = moved(changes, shift);
      for (MovingPlane& plane : planes)
        plane.change.atOrigin += shift * plane.change.gradient[coordinate];
      return PSMCRA(planes);
    };
    return (rateAt(step) - rateAt(-step)) / (2 * step);
  }

  Status byParameter(PlaneChanges& changes, const SensitivityParameter& parameter, double& slope) {
    if (!dependsOn(analysis_.model, set_, parameter.place)) return Status::Ok;
    std::vector<PlaneChange> byParameter;
    double step = 0, up = 0, down = 0;
    Status status = changes.byParameter(parameter, byParameter);
    if (status == Status::Ok) status = changes.increment(parameter, step);
    if (status == Status::Ok) status = rateWith(parameter.place, byParameter, step, up);
    if (status == Status::Ok) status = rateWith(parameter.place, byParameter, -step, down);
    if (status == Status::Ok) slope = (up - down) / (2 * step);
    return status;
  }

  // With another value of a parameter.
  Status rateWith(InputPlace place, const std::vector<PlaneChange>& changes, double step,
                  double& rate) {
    const ShiftedInput shifted(system_, place, system_.input(place) + step);
    if (shifted.status() != Status::Ok) return shifted.status();
    std::vector<MovingPlane> planes = moved(changes, step);
    for (std::size_t i = 0; i < planes.size(); ++i) {
      const ConstraintPlane& plane = planes_.planes[i];
      std::vector<double> point = planes_.points[plane.point].v;
      DAXPY(step, changes[i].point, point);
      const Status status =
          findChange(system_, set_.members[plane.member].event, point, planes[i].change);
      if (status != Status::Ok) return status;
    }
    rate = PSMCRA(planes);
    return Status::Ok;
  }

  Analysis& analysis_;
  Evaluator& system_;
  const CutSets::CutSet set_;
  const CutSetLinearisation& planes_;
  std::vector<MovingPlane> base_;
};

}  // namespace

void CrossingRate::add(double weight, const CrossingRate& other) {
  byParameters.resize(other.byParameters.size());
  byCoordinates.resize(other.byCoordinates.size());
  rate += weight * other.rate;
  DAXPY(weight, other.byParameters, byParameters);
  DAXPY(weight, other.byCoordinates, byCoordinates);
}

void CrossingRate::scale(double factor) {
  rate *= factor;
  DSCAL(factor, byParameters);
  DSCAL(factor, byCoordinates);
}

double PSMCRA(const std::vector<MovingPlane>& planes) {
  // Two events with the same limit are one face.
  constexpr double same = 1e-6;
  std::vector<const MovingPlane*> faces;
  std::vector<Bound> bounds;
  for (const MovingPlane& plane : planes) {
    const Bound bound{plane.beta, plane.normal};
    const bool isRepeated = std::ranges::any_of(bounds, [&](const Bound& other) {
      return correlation(other, bound) > 1 - same &&
             std::abs(other.beta - bound.beta) <= same * std::max(1.0, std::abs(bound.beta));
    });
    if (isRepeated) continue;
    faces.push_back(&plane);
    bounds.push_back(bound);
  }
  double rate = 0;
  for (std::size_t i = 0; i < faces.size(); ++i) {
    std::vector<const Bound*> others;
    for (std::size_t j = 0; j < faces.size(); ++j)
      if (j != i) others.push_back(&bounds[j]);
    rate += throughFace(bounds[i], faces[i]->gradient, faces[i]->change, others);
  }
  return rate;
}

CutSets::CutSet withChanges(const AnalysisModel& model, const CutSets::CutSet& set) {
  const Subproblem& system = model.subproblems[model.system];
  std::vector<char> needed(model.variables.size(), 0);
  const auto need = [&](const std::vector<int>& variables) {
    for (const int each : variables) needed[each] = 1;
  };
  need(set.variables);
  for (const CutSets::Member& member : set.members) {
    const ModelCoordinate derivative = derivativeOf(model, system.events[member.event].left);
    need(model.variables[derivative.variable].sources);
  }
  CutSets::CutSet all{set.members, {}};
  std::ranges::copy_if(system.order, std::back_inserter(all.variables),
                       [&](int variable) { return needed[variable] != 0; });
  return all;
}

CrossingRate sumOf(const CrossingRates& rates) {
  CrossingRate sum;
  for (const CrossingRate& each : rates) sum.add(1, each);
  return sum;
}

Status PSMGO(Analysis& analysis, const SystemResult& system, const SensitivityChoice& choice,
             CrossingRates& rates) {
  const std::vector<CutSets::CutSet>& sets = analysis.model.analysed.sets;
  rates.resize(sets.size());
  for (std::size_t i = 0; i < sets.size(); ++i) {
    CutSetCrossings crossings(analysis, sets[i], system.cutSets[i].linearisation);
    if (const Status status = crossings.run(choice, rates[i]); status != Status::Ok) return status;
  }
  return Status::Ok;
}

}  // namespace korvelt
