#include "engine/form/search_problem.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "base/messages.h"
#include "base/numbers.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

std::vector<double> offOrigin(const SearchStart& start) {
  std::vector<double> v = start.v;
  if (std::any_of(v.begin(), v.end(), [](double x) { return x != 0; })) return v;
  if (start.leaveOriginBy.empty())
    std::fill(v.begin(), v.end(), firstDistance / std::sqrt(static_cast<double>(v.size())));
  for (const int i : start.leaveOriginBy)
    v[i] = firstDistance / std::sqrt(static_cast<double>(start.leaveOriginBy.size()));
  return v;
}

}  // namespace

double distanceMeasure(Numbers v) {
  const double length = DNRM2(v);
  return length <= 1 ? length * length : 2 * length - 1;
}

void findDistanceSlope(Numbers v, std::span<double> slope) {
  const double factor = 2 / std::max(1.0, DNRM2(v));
  for (std::size_t i = 0; i < v.size(); ++i) slope[i] = factor * v[i];
}

SearchProblem::SearchProblem(LimitStates& states, const SearchStart& start,
                             const SearchOptions& theOptions, const SearchRules& theRules,
                             RunHistory& theHistory)
    : options(theOptions),
      rules(theRules),
      history(theHistory),
      states_(states),
      all_(states.constraints()),
      scales_(theRules.scales),
      g_(states.constraints()),
      dg_(states.coordinates(), states.constraints()) {
  const std::size_t n = start.v.size();
  std::iota(all_.begin(), all_.end(), 0);
  bounded_.start = offOrigin(start);
  bounded_.lower = start.lower.empty() ? std::vector<double>(n, -options.bound) : start.lower;
  bounded_.upper = start.upper.empty() ? std::vector<double>(n, options.bound) : start.upper;
  bounded_.constraints = states.constraints();
  bounded_.equalities = states.equalities();
}

bool SearchProblem::isWithinBounds(Numbers v) const {
  for (std::size_t i = 0; i < v.size(); ++i)
    if (!(v[i] >= bounded_.lower[i] && v[i] <= bounded_.upper[i])) return false;
  return true;
}

void SearchProblem::chooseScales() {
  scales_.resize(g_.size());
  for (std::size_t j = 0; j < g_.size(); ++j) {
    const double size = std::abs(g_[j]);
    scales_[j] = size > 0 && std::isfinite(size) ? std::max(size, std::sqrt(size)) : 1;
  }
}

Status SearchProblem::answer(Request request, Iterate& at) {
  if (request == Request::Iteration) return Status::Ok;
  if (request != Request::Gradients) at.f = distanceMeasure(at.x);
  if (request != Request::Values) findDistanceSlope(at.x, at.df);

  const std::vector<int>& wanted =
      request == Request::Gradients ? at.wantedGradients : at.wantedValues;
  if (request == Request::Gradients)
    for (const int j : all_) g_[j] = at.g[j] * scales_[j];
  if (const Status status = states_.evaluate(at.x, request, wanted, g_, dg_); status != Status::Ok)
    return status;

  if (scales_.empty()) chooseScales();
  if (!firstSlopes_ && request == Request::Both) firstSlopes_ = {g_, dg_};
  for (const int j : wanted) {
    if (request != Request::Gradients) at.g[j] = g_[j] / scales_[j];
    if (request == Request::Values) continue;
    for (int i = 0; i < coordinates(); ++i) at.dg(i, j) = dg_(i, j) / scales_[j];
  }
  return Status::Ok;
}

Status SearchProblem::evaluate(Numbers v, Request request, std::span<double> g, Matrix& dg) {
  const Status status = states_.evaluate(v, request, all_, g, dg);
  if (!firstSlopes_ && request == Request::Both && status == Status::Ok)
    firstSlopes_ = {{g.begin(), g.end()}, dg};
  return status;
}

void SearchProblem::take(const Iterate& at, Numbers multipliers, DesignPoint& point) const {
  point.v = at.x;
  point.beta = DNRM2(at.x);
  point.g = at.g;
  point.dg = at.dg;
  point.multipliers.assign(multipliers.begin(), multipliers.begin() + constraints());
  for (const int j : all_) {
    point.g[j] *= scales_[j];
    DSCAL(scales_[j], point.dg.column(j));
    point.multipliers[j] /= scales_[j];
  }
}

bool SearchProblem::isSolved(const BestIterate& best) const {
  return best.exists && best.kuhnTucker <= attainable() && best.violation <= attainable();
}

std::string SearchProblem::notReached() const {
  const auto isNarrower = [this](double bound) { return std::abs(bound) < options.bound; };
  const bool hasOwnBounds = std::ranges::any_of(bounded_.lower, isNarrower) ||
                            std::ranges::any_of(bounded_.upper, isNarrower);
  return " No point on the limit state was found within the " +
         (hasOwnBounds ? "optimisation bounds" : "U-space bounds, " + asText(options.bound));
}

void SearchProblem::tell(std::string_view reason, std::string_view more) const {
  if (rules.quiet) return;
  for (const std::string_view text : {reason, more}) {
    if (text.empty()) continue;
    line(text);
    if (options.printLevel != PrintLevel::None) history.WRHIST(text);
  }
  MSGUSE(Level::Usual);
}

}  // namespace korvelt
