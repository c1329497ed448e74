// With v(r) the crossing rate of the system for the values r of the variables that stay, and b(r)
// its reliability index at the moment, the rate of the whole is the mean of v(r). Near the design
// point of the global event v(r) is taken as proportional to the density phi(b(r)); then the mean
// is
//
//   v phi(b_g) / (phi(b) |grad g|)
//
// with v and b at the design point, b_g its distance and g the limit state of the global event.
#include "engine/system/global_crossings.h"

#include <cmath>
#include <utility>

#include "engine/system/global_event.h"
#include "engine/system/passage_report.h"
#include "engine/system/plane_changes.h"
#include "engine/system/process_span.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

class GlobalCrossings {
 public:
  GlobalCrossings(Analysis& analysis, const SystemRequest& request)
      : analysis_(analysis), top_(analysis.top()), request_(request) {
    for (const int variable : top_.problem().order) {
      const auto* kind =
          std::get_if<ModelVariable::EventProbability>(&analysis.model.variables[variable].kind);
      if (kind == nullptr) continue;
      inner_ = variable;
      rule_ = kind;
    }
    event_.members.push_back({0, CutSets::Role::Inequality});
    event_.variables = top_.problem().order;
  }

  Status run(const ProcessSpan& span, std::optional<SystemResult>& last, CrossingRate& mean) {
    CrossingRates rates;
    const Status status = span.mean(
        [&](double time, CrossingRates& now) {
          return rateAt(time, span.parameters(), last, now.emplace_back());
        },
        rates);
    if (status == Status::Ok) mean = std::move(rates[0]);
    return status;
  }

  // The system gets what the outer variables at the present point give it.
  void passOnInputs() {
    const ModelVariable& inner = analysis_.model.variables[inner_];
    std::vector<double> inputs;
    for (std::size_t i = 0; i < inner.inputs.size(); ++i) {
      const auto& source = inner.inputs[i].source;
      if (source) {
        const int z = analysis_.model.variables[source->variable].z;
        inputs.push_back(top_.point().z[z + source->index]);
      } else {
        inputs.push_back(top_.input({inner_, static_cast<int>(i)}));
      }
    }
    analysis_.system().setInputs(rule_->users, inputs);
  }

  // The times that outer variables give are those at their medians.
  Status findSpan(ProcessSpan& span) {
    const std::vector<double> origin(top_.problem().vSize, 0);
    std::vector<int> outside = analysis_.model.variables[inner_].sources;
    outside.pop_back();  // without the analysis of the system
    return span.find(top_, [&] {
      const Status status = top_.evaluate(origin, outside);
      if (status == Status::Ok) passOnInputs();
      return status;
    });
  }

 private:
  Status rateAt(double time, const std::vector<SensitivityParameter>& parameters,
                std::optional<SystemResult>& last, CrossingRate& crossings) {
    std::optional<ShiftedInput> clock;
    if (!analysis_.model.process.stationary) clock.emplace(top_, timeOf(analysis_.model), time);
    SystemResult found;
    const bool stores = request_.stores && !std::exchange(hasStored_, true);  // the first point
    Status status = DRGBFM(analysis_, {.stores = stores, .prints = false, .atStart = true},
                           last ? &*last : nullptr, found);
    if (status != Status::Ok) return status;
    const CutSetLinearisation& linearisation = found.cutSets[0].linearisation;
    const std::vector<double> point = linearisation.points[0].v;
    status = rateFrom(point, crossings.rate);
    if (status != Status::Ok) return status;

    const ConstraintPlane& plane = linearisation.planes[0];
    if (request_.importance) {
      crossings.byCoordinates = plane.normal;
      DSCAL(-crossings.rate * plane.beta, crossings.byCoordinates);
    }
    if (request_.sensitivities && !parameters.empty()) {
      PlaneChanges changes(analysis_, top_, event_, linearisation, PlanesFollow::Everything);
      status = changes.prepare();
      for (const SensitivityParameter& parameter : parameters) {
        if (status != Status::Ok) return status;
        status = rateBy(changes, parameter, point, crossings.byParameters.emplace_back(0));
      }
    }
    last = std::move(found);
    return status;
  }

  // The mean rate, were this the design point.
  Status rateFrom(const std::vector<double>& point, double& rate) {
    std::vector<double> gradient(point.size());
    Status status = top_.evaluate(point);
    if (status == Status::Ok) status = top_.gradient(0, gradient);
    if (status != Status::Ok) return status;
    const int place = analysis_.model.variables[inner_].z;
    const double index = top_.point().z[place];

    passOnInputs();
    SystemResult system;
    CrossingRates rates;
    status = FSGO(analysis_, analysis_.model.analysed, {.stores = false, .prints = false}, nullptr,
                  system);
    if (status == Status::Ok) status = PSMGO(analysis_, system, {}, rates);
    if (status != Status::Ok) return status;
    rate = sumOf(rates).rate * std::exp((index * index - DDOT(point, point)) / 2) / DNRM2(gradient);
    return Status::Ok;
  }

  // The design point moves with the parameter.
  Status rateBy(PlaneChanges& changes, const SensitivityParameter& parameter,
                const std::vector<double>& point, double& slope) {
    std::vector<PlaneChange> moved;
    double step = 0, up = 0, down = 0;
    Status status = changes.byParameter(parameter, moved);
    if (status == Status::Ok) status = changes.increment(parameter, step);
    const auto rateWith = [&](double by, double& rate) {
      const ShiftedInput shifted(top_, parameter.place, top_.input(parameter.place) + by);
      if (shifted.status() != Status::Ok) return shifted.status();
      std::vector<double> at = point;
      DAXPY(by, moved[0].point, at);
      return rateFrom(at, rate);
    };
    if (status == Status::Ok) status = rateWith(step, up);
    if (status == Status::Ok) status = rateWith(-step, down);
    if (status == Status::Ok) slope = (up - down) / (2 * step);
    return status;
  }

  Analysis& analysis_;
  Evaluator& top_;
  const SystemRequest& request_;
  int inner_ = -1;  // the variable that is the reliability index of the system
  const ModelVariable::EventProbability* rule_ = nullptr;
  CutSets::CutSet event_;
  bool hasStored_ = false;
};

}  // namespace

Status findGlobalCrossings(Analysis& analysis, const SystemRequest& request,
                           std::optional<SystemResult>& last, CrossingRate& crossings) {
  GlobalCrossings global(analysis, request);
  std::span<const SensitivityParameter> parameters;
  if (request.sensitivities) parameters = analysis.model.sensitivities;
  ProcessSpan span(analysis, parameters);
  Status status = global.findSpan(span);
  if (status == Status::Ok) status = global.run(span, last, crossings);
  return status == Status::Ok ? CRTAAP(analysis, request, crossings) : status;
}

}  // namespace korvelt
