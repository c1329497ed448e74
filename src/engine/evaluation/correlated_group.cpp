// Correlated variables in the Nataf model: the fractiles u of the members are jointly normal, with
// the correlation matrix R = L L'. A point v of independent coordinates gives u = L v, and each
// member its value at its own fractile.
#include <cmath>

#include "base/messages.h"
#include "distributions/correlation.h"
#include "distributions/numbers.h"
#include "engine/evaluation/random_variable.h"
#include "engine/evaluation/variable_kinds.h"
#include "numerics/linear_systems.h"

namespace korvelt {
namespace {

class CorrelatedGroup final : public EvaluatedVariable {
 public:
  CorrelatedGroup(EvaluationSpace& space, int index)
      : EvaluatedVariable(space, index), rule_(std::get<ModelVariable::Group>(model().kind)) {
    for (const int each : rule_.members) {
      auto& member = *space.variables[static_cast<std::size_t>(each)];
      members_.push_back(&static_cast<RandomVariable&>(member));
      firstInputs_.push_back(addInputs(member));
    }
    u_.resize(members_.size());
  }

  int numberOf(int position, int input) const {
    return firstInputs_[static_cast<std::size_t>(position)] + input;
  }

  Status prepare() override {
    announces_ = true;
    const Status status = EvaluatedVariable::prepare();
    announces_ = false;
    return status;
  }

  Status refresh() override {
    int versions = 0;
    for (RandomVariable* member : members_) {
      if (const Status status = member->refresh(); status != Status::Ok) return status;
      versions += member->version();
    }
    if (versions != versions_) outdate();
    versions_ = versions;
    return refreshOwn();
  }

  double input(int number) const override {
    const auto [member, own] = ownerOf(number);
    return member < 0 ? EvaluatedVariable::input(number) : at(member).input(own);
  }
  void setInput(int number, double value) override {
    const auto [member, own] = ownerOf(number);
    member < 0 ? EvaluatedVariable::setInput(number, value) : at(member).setInput(own, value);
  }

  void holdInputs(bool held) override {
    EvaluatedVariable::holdInputs(held);
    for (RandomVariable* member : members_) member->holdInputs(held);
  }

  Status evaluate() override {
    if (const Status status = refresh(); status != Status::Ok) return status;
    for (int k = 0; k < size(); ++k) {
      u(k) = fractile(k);
      if (const Status status = at(k).valueAt(u(k), zOf(k)); status != Status::Ok) return status;
    }
    return Status::Ok;
  }

  // In the order of the members: each depends on those before it.
  Status place(std::span<const Anchor> anchors) override {
    if (const Status status = refresh(); status != Status::Ok) return status;
    for (int k = 0; k < size(); ++k) {
      const Anchor anchor = anchors[static_cast<std::size_t>(k)];
      double& v = this->v()[static_cast<std::size_t>(k)];
      u(k) = anchor == Anchor::Normal ? fractile(k) : v;
      if (const Status status = at(k).place(anchor, u(k), zOf(k)); status != Status::Ok)
        return status;
      if (anchor != Anchor::Normal) v = (u(k) - fractileFromV(k, k)) / factor_(k, k);
    }
    return Status::Ok;
  }

  double increment(int coordinate) override {
    return at(coordinate).incrementAt(fractile(coordinate), zOf(coordinate));
  }
  double fractile(int coordinate) override { return fractileFromV(coordinate, coordinate + 1); }

 protected:
  Status make() override {
    const Report report = announces_ ? Report::On : space_.report;
    correlations_ = Matrix::identity(size());
    for (int i = 0, pair = 0; i < size(); ++i) {
      for (int j = i + 1; j < size(); ++j, ++pair) {
        double& r = correlations_(i, j);
        if (const Status status = correlationOfFractiles(pair, i, j, r, report);
            status != Status::Ok)
          return status;
        correlations_(j, i) = r;
      }
    }
    factor_ = correlations_;
    if (DPOFA(factor_) == 0) return Status::Ok;
    if (report == Report::On) reportMembers();
    return Status::Failed;
  }

  Status computeByV(Matrix& dz) override {
    for (int k = 0; k < size(); ++k) {
      double dzdu = 0;
      if (const Status status = slopeOf(k, dzdu); status != Status::Ok) return status;
      for (int j = 0; j <= k; ++j) dz(k, j) = dzdu * factor_(j, k);
    }
    return Status::Ok;
  }

  Status computeByInputs(std::span<const int> numbers, Matrix& dz) override {
    for (std::size_t c = 0; c < numbers.size(); ++c) {
      const auto [member, own] = ownerOf(numbers[c]);
      const std::span<double> column = dz.column(static_cast<int>(c));
      const Status status = member < 0 ? deriveByCoefficient(numbers[c], column)
                                       : deriveByMember(member, own, column);
      if (status != Status::Ok) return status;
    }
    return Status::Ok;
  }

  double smallStep(int number) const override {
    const auto [member, own] = ownerOf(number);
    return member < 0 ? 1e-5 : at(member).smallStep(own);
  }

 private:
  int size() const { return static_cast<int>(members_.size()); }
  RandomVariable& at(int position) const { return *members_[static_cast<std::size_t>(position)]; }
  double& u(int position) { return u_[static_cast<std::size_t>(position)]; }
  double& zOf(int position) { return z()[static_cast<std::size_t>(position)]; }

  struct Owner {
    int member, input;  // -1: the number of a coefficient
  };
  Owner ownerOf(int number) const {
    int member = size() - 1;
    while (member >= 0 && firstInputs_[static_cast<std::size_t>(member)] > number) --member;
    return {member, member < 0 ? number : number - firstInputs_[static_cast<std::size_t>(member)]};
  }

  // The part of the fractile of member k that the first coordinates of V give. The factor is the
  // transpose of L, so this runs down a column.
  double fractileFromV(int k, int coordinates) {
    const std::span<const double> row = factor_.column(k), v = this->v();
    double sum = 0;
    for (std::size_t j = 0; j < static_cast<std::size_t>(coordinates); ++j) sum += row[j] * v[j];
    return sum;
  }

  // ---- Correlations

  // Of two normal variables it is the same for values and for fractiles.
  bool isConverted(int pair, int i, int j) const {
    const Distribution *first = at(i).distribution(), *second = at(j).distribution();
    return rule_.ofFractiles[static_cast<std::size_t>(pair)] == 0 &&
           !(first && second && first->family() == family::normal &&
             second->family() == family::normal);
  }

  Status correlationOfFractiles(int pair, int i, int j, double& r, Report report) const {
    const double given = inputs()[static_cast<std::size_t>(pair)];
    if (given == 0 || !isConverted(pair, i, j)) {
      r = given;
      return Status::Ok;
    }
    const Distribution *first = at(i).distribution(), *second = at(j).distribution();
    if (first && second &&
        DISCOR(CorrelationOf::Fractiles, *first, *second, given, r) == Status::Ok)
      return Status::Ok;
    if (report == Report::On)
      say(Level::Warning, "Variables", at(i).model().name, "and", at(j).model().name,
          "cannot have values with the correlation", given);
    return Status::Failed;
  }

  void reportMembers() const {
    line("Error from NTFNCO: Invalid correlation matrix for variables:");
    for (int k = 0; k < size(); ++k) {
      MSGTXT(1, at(k).model().name);
      if (k % 15 == 14 || k == size() - 1) MSGUSE(k < 15 ? Level::Warning : Level::Information);
    }
  }

  // ---- Derivatives

  Status slopeOf(int k, double& dzdu) { return at(k).slope(fractile(k), zOf(k), dzdu); }

  // The derivative of R = L L' by r(i, j), solved for that of L:
  //
  //   dL = L D,  D = the lower triangle of w(i) w(j)' + w(j) w(i)' with half its diagonal,
  //
  // where w(i) is column i of the inverse of L. Adds `weight` times diag(dz/du) dL v.
  Status addByCorrelation(int i, int j, double weight, std::span<double> dz) {
    if (weight == 0) return Status::Ok;
    solveUnit(i, wi_);
    solveUnit(j, wj_);
    const std::span<const double> v = this->v();
    dv_.resize(v.size());  // D v
    double byI = 0, byJ = 0;
    for (std::size_t k = 0; k < v.size(); ++k) {
      dv_[k] = wj_[k] * byI + wi_[k] * byJ + wi_[k] * wj_[k] * v[k];
      byI += wi_[k] * v[k];
      byJ += wj_[k] * v[k];
    }
    for (int k = std::min(i, j); k < size(); ++k) {
      double du = 0, dzdu = 0;
      for (int l = 0; l <= k; ++l) du += factor_(l, k) * dv_[static_cast<std::size_t>(l)];
      if (du == 0) continue;
      if (const Status status = slopeOf(k, dzdu); status != Status::Ok) return status;
      dz[static_cast<std::size_t>(k)] += weight * dzdu * du;
    }
    return Status::Ok;
  }

  // L w = unit vector i.
  void solveUnit(int i, std::vector<double>& w) const {
    w.assign(members_.size(), 0);
    for (int k = i; k < size(); ++k) {
      double sum = k == i ? 1 : 0;
      for (int l = i; l < k; ++l) sum -= factor_(l, k) * w[static_cast<std::size_t>(l)];
      w[static_cast<std::size_t>(k)] = sum / factor_(k, k);
    }
  }

  Status deriveByCoefficient(int number, std::span<double> dz) {
    int i = 0, first = 0;  // the pairs (0, 1), (0, 2), ... (1, 2), ...
    while (number >= first + size() - 1 - i) first += size() - 1 - i++;
    const int j = i + 1 + number - first;
    double weight = 1;
    if (isConverted(number, i, j) && !fractileByValue(i, j, weight)) return Status::Failed;
    return addByCorrelation(i, j, weight, dz);
  }

  // The derivative of the correlation of the fractiles by that of the values.
  bool fractileByValue(int i, int j, double& derivative) const {
    const Distribution *first = at(i).distribution(), *second = at(j).distribution();
    double slope = 0;
    if (!first || !second ||
        correlationSlope(*first, *second, correlations_(i, j), slope) != Status::Ok)
      return false;
    derivative = 1 / slope;
    return std::isfinite(derivative);
  }

  // An input of a member moves its own value, and the correlations of its fractile where those of
  // the values are given.
  Status deriveByMember(int position, int input, std::span<double> dz) {
    RandomVariable& member = at(position);
    const double u = fractile(position);
    if (const Status status = member.slopes(u, zOf(position), {&input, 1},
                                            dz.subspan(static_cast<std::size_t>(position), 1));
        status != Status::Ok)
      return status;
    for (int i = 0, pair = 0; i < size(); ++i) {
      for (int j = i + 1; j < size(); ++j, ++pair) {
        if ((i != position && j != position) || !isConverted(pair, i, j) ||
            inputs()[static_cast<std::size_t>(pair)] == 0)
          continue;
        double slope = 0;
        if (!correlationByInput(pair, i, j, member, input, slope)) return Status::Failed;
        if (const Status status = addByCorrelation(i, j, slope, dz); status != Status::Ok)
          return status;
      }
    }
    return Status::Ok;
  }

  bool correlationByInput(int pair, int i, int j, RandomVariable& member, int input,
                          double& slope) {
    const double value = member.input(input), step = 10 * member.smallStep(input);
    const auto correlationAt = [&](double shifted, double& r) {
      member.setInput(input, shifted);
      return member.refresh() == Status::Ok &&
             correlationOfFractiles(pair, i, j, r, Report::Off) == Status::Ok;
    };
    double above = correlations_(i, j), below = above;
    member.holdInputs(true);
    const bool isAbove = correlationAt(value + step, above);
    const bool isBelow = correlationAt(value - step, below);
    member.setInput(input, value);
    member.holdInputs(false);
    if (member.refresh() != Status::Ok || !(isAbove || isBelow)) return false;
    slope = (above - below) / (step * (isAbove + isBelow));
    return true;
  }

  const ModelVariable::Group& rule_;
  std::vector<RandomVariable*> members_;
  std::vector<int> firstInputs_;  // of each member
  int versions_ = 0;              // sum of those of the members
  bool announces_ = false;        // at the set-up; later like all failed evaluations
  Matrix correlations_, factor_;  // R, and in the upper triangle the transpose of L
  std::vector<double> u_, wi_, wj_, dv_;
};

}  // namespace

std::unique_ptr<EvaluatedVariable> makeGroup(EvaluationSpace& space, int index) {
  return std::make_unique<CorrelatedGroup>(space, index);
}

int numberInGroup(const EvaluatedVariable& group, int position, int input) {
  return static_cast<const CorrelatedGroup&>(group).numberOf(position, input);
}

}  // namespace korvelt
