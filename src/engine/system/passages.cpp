#include "engine/system/passages.h"

#include <algorithm>
#include <cmath>

#include "distributions/standard_normal.h"
#include "engine/basis/log_probability.h"
#include "engine/system/global_crossings.h"
#include "engine/system/passage_report.h"
#include "engine/system/process_span.h"
#include "numerics/log_tails.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

std::span<const SensitivityParameter> parametersOf(const Analysis& analysis,
                                                   const SystemRequest& request) {
  if (!request.sensitivities) return {};
  return request.parameters ? *request.parameters : analysis.model.sensitivities;
}

// The crossing rates of a system, averaged over the time.
class SystemPassages {
 public:
  SystemPassages(Analysis& analysis, const SystemRequest& request)
      : analysis_(analysis), request_(request), span_(analysis, parametersOf(analysis, request)) {}

  // The system at the start of the process, with sensitivities where a probability is wanted.
  Status begin(const SystemResult* before, bool isProbability) {
    const auto isCurrent = [] { return Status::Ok; };
    const Status found = span_.find(analysis_.system(), isCurrent);
    if (found != Status::Ok) return found;
    SystemRequest request{.stores = request_.stores, .prints = false, .atStart = true};
    if (isProbability) {
      request.importance = request_.importance;
      request.sensitivities = request_.sensitivities;
      request.parameters = &span_.parameters();
    }
    return analyse(span_.start(), request, before, start_);
  }

  Status average(CrossingRates& rates) {
    return span_.mean(
        [this](double time, CrossingRates& now) {
          if (time == span_.start()) return ratesOf(time, start_, now);
          SystemResult system;
          const Status status = analyse(time, {.stores = false, .prints = false}, &start_, system);
          return status == Status::Ok ? ratesOf(time, system, now) : status;
        },
        rates);
  }

  ProcessSpan& span() { return span_; }
  SystemResult& start() { return start_; }

 private:
  // The clock stands at a time until the end of the scope.
  class Clock {
   public:
    Clock(Analysis& analysis, double time) {
      if (!analysis.model.process.stationary)
        shifted_.emplace(analysis.system(), timeOf(analysis.model), time);
    }

   private:
    std::optional<ShiftedInput> shifted_;
  };

  Status analyse(double time, const SystemRequest& request, const SystemResult* before,
                 SystemResult& result) {
    const Clock clock(analysis_, time);
    return FSGO(analysis_, analysis_.model.analysed, request, before, result);
  }

  Status ratesOf(double time, const SystemResult& system, CrossingRates& rates) {
    const Clock clock(analysis_, time);
    SensitivityChoice choice{.importance = request_.importance, .parameters = {}};
    if (request_.sensitivities) choice.parameters = span_.parameters();
    return PSMGO(analysis_, system, choice, rates);
  }

  Analysis& analysis_;
  const SystemRequest& request_;
  ProcessSpan span_;
  SystemResult start_;
};

// From the probability P0 at the start and the mean number N of crossings: a state that is safe at
// the start has N / (1 - P0) of them, which are taken as independent of each other. The options can
// weigh both.
void FPPOIS(const AnalysisOptions& options, double logAtStart, const CrossingRate& crossings,
            SystemResult& result) {
  const double weight = options.poissonFactor, exponent = options.poissonExponent;
  const double logSafe = logComplement(logAtStart), safe = std::exp(logSafe);
  std::vector<double>& byParameters = result.byParameters;
  std::vector<double>& byCoordinates = result.byCoordinates;
  const auto beCertain = [&](double logP) {
    result.logForm = logP;
    DSCAL(0, byParameters);
    DSCAL(0, byCoordinates);
  };
  if (!(safe > 0)) return beCertain(0);
  const double expected = weight * crossings.rate / safe;
  const double logSurvival = exponent * (logSafe - expected);
  result.logForm = logComplement(logSurvival);
  if (!std::isfinite(*result.logForm)) return beCertain(YLNPHI(-infinity));

  // d ln P, from d ln P0 and dN.
  const double common = exponent * std::exp(logSurvival - *result.logForm) / safe;
  const double byStart = common * std::exp(logAtStart) * (1 + expected);
  const auto combine = [&](std::vector<double>& slopes, const std::vector<double>& ofCrossings) {
    DSCAL(byStart, slopes);
    DAXPY(common * weight, ofCrossings, slopes);
  };
  combine(byParameters, crossings.byParameters);
  combine(byCoordinates, crossings.byCoordinates);
}

}  // namespace

Status CRRENT(Analysis& analysis, const SystemRequest& request, std::optional<SystemResult>& last,
              CrossingRate& crossings) {
  if (analysis.model.nested()) return findGlobalCrossings(analysis, request, last, crossings);
  SystemPassages passages(analysis, request);
  CrossingRates rates;
  Status status = passages.begin(last ? &*last : nullptr, false);
  if (status == Status::Ok) status = passages.average(rates);
  if (status != Status::Ok) return status;
  crossings = sumOf(rates);
  last = std::move(passages.start());
  return CRRSRT(analysis, request, rates, crossings);
}

Status CRPROB(Analysis& analysis, const SystemRequest& request, const SystemResult* before,
              SystemResult& result) {
  SystemPassages passages(analysis, request);
  CrossingRates rates;
  Status status = passages.begin(before, true);
  if (status == Status::Ok) status = passages.average(rates);
  if (status != Status::Ok) return status;

  CrossingRate crossings = sumOf(rates);
  const ProcessSpan& span = passages.span();
  const double rate = crossings.rate;
  crossings.scale(span.duration());
  for (std::size_t i = 0; i < crossings.byParameters.size(); ++i)
    crossings.byParameters[i] += rate * span.durationBy(i);
  SystemResult found = std::move(passages.start());
  span.followStart(found.byParameters);
  FPPOIS(analysis.options, found.log().value_or(-infinity), crossings, found);
  const bool isSecondOrder = analysis.options.sorm != SormMethod::None;
  found.logSorm = isSecondOrder ? found.logForm : std::nullopt;
  if (isSecondOrder) found.logForm.reset();
  found.logLower.reset();
  found.logUpper.reset();
  status = CRRSCP(analysis, request, found);
  if (status == Status::Ok) result = std::move(found);
  return status;
}

}  // namespace korvelt
