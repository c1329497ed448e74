#include "engine/system/event_probability.h"

#include <algorithm>
#include <cmath>

#include "engine/system/cut_set.h"
#include "engine/system/passages.h"

namespace korvelt {
namespace {

using Measure = ModelVariable::EventProbability::Measure;

class EventProbability final : public InnerAnalysis {
 public:
  EventProbability(Analysis& analysis, int variable)
      : analysis_(analysis),
        rule_(std::get<ModelVariable::EventProbability>(analysis.model.variables[variable].kind)) {}

  Status value(Numbers inputs, double, double& z) override {
    const Status status = DRSYFM(inputs, {.stores = false, .prints = false});
    if (status == Status::Ok) z = measured(*last_.log());
    return status;
  }

  // It has no coordinate of its own.
  Status fractile(Numbers, double, double&) override { return Status::Failed; }

  Status derivatives(Numbers inputs, double, std::span<const int> inputList,
                     Slopes& slopes) override {
    std::vector<SensitivityParameter> parameters;
    for (const int input : inputList)
      for (const InputPlace& user : rule_.users[input]) parameters.push_back({user, {}});
    const Status status = DRSYFM(
        inputs,
        {.sensitivities = true, .parameters = &parameters, .stores = false, .prints = false});
    if (status != Status::Ok) return status;
    slopes = {.byV = 0, .byInputs = std::vector<double>(inputList.size(), 0)};
    const double factor = slope(*last_.log());
    auto next = last_.byParameters.begin();
    for (std::size_t i = 0; i < inputList.size(); ++i)
      for (std::size_t k = 0; k < rule_.users[inputList[i]].size(); ++k)
        slopes.byInputs[i] += factor * *next++;
    return Status::Ok;
  }

  std::string_view doubt() const override {
    const auto doubtful = std::ranges::find_if(last_.cutSets, [](const CutSetResult& cutSet) {
      return !cutSet.linearisation.doubt.empty();
    });
    return doubtful == last_.cutSets.end() ? "" : doubtful->linearisation.doubt;
  }

  // Only once for each result, so that it can be computed again.
  Status store(ResultWriter&, const PartKey&) override {
    const std::vector<double> inputs = inputs_;
    inputs_.clear();
    return DRSYFM(inputs, {.stores = true, .prints = false});
  }

 private:
  // Analyses the system, unless the last analysis had these inputs and found all that is wanted.
  Status DRSYFM(Numbers inputs, const SystemRequest& request) {
    const bool isKnown = !inputs_.empty() && std::ranges::equal(inputs_, inputs);
    if (isKnown && !request.sensitivities && !request.stores) return Status::Ok;
    analysis_.system().setInputs(rule_.users, inputs);
    const SystemResult* before = last_.cutSets.empty() ? nullptr : &last_;
    const Status status = rule_.overTime
                              ? CRPROB(analysis_, request, before, last_)
                              : FSGO(analysis_, analysis_.model.analysed, request, before, last_);
    inputs_.clear();
    if (status == Status::Ok) inputs_.assign(inputs.begin(), inputs.end());
    return status;
  }

  double measured(double logP) const {
    switch (rule_.measure) {
      case Measure::Probability:
        return std::exp(logP);
      case Measure::LogProbability:
        return logP;
      case Measure::ReliabilityIndex:
        break;
    }
    return reliabilityIndex(logP).value_or(logP < 0 ? infinity : -infinity);
  }

  // The derivative of the measure by ln P.
  double slope(double logP) const {
    switch (rule_.measure) {
      case Measure::Probability:
        return std::exp(logP);
      case Measure::LogProbability:
        return 1;
      case Measure::ReliabilityIndex:
        break;
    }
    return indexByLog(logP).value_or(0);
  }

  Analysis& analysis_;
  const ModelVariable::EventProbability& rule_;
  std::vector<double> inputs_;  // of the last analysis; empty: there is none
  SystemResult last_;
};

}  // namespace

std::unique_ptr<InnerAnalysis> eventProbability(Analysis& analysis, int variable) {
  return std::make_unique<EventProbability>(analysis, variable);
}

}  // namespace korvelt
