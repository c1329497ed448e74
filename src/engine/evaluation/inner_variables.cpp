// Variables that are themselves analyses.
#include <algorithm>

#include "base/messages.h"
#include "base/refusal.h"
#include "engine/evaluation/random_variable.h"
#include "engine/evaluation/variable_kinds.h"

namespace korvelt {
namespace {

class GeneratedVariable final : public RandomVariable {
 public:
  using RandomVariable::RandomVariable;

  Status valueAt(double u, double& z) override {
    std::optional<HiddenMessages> quiet;
    if (space_.report == Report::Off || isExplained_) quiet.emplace(Hidden::All);
    const Status status = analysis->value(inputs(), u, z);
    isExplained_ = isExplained_ || (status == Status::Failed && space_.report == Report::On);
    return status;
  }
  Status fractileOf(double z, double& u) override { return analysis->fractile(inputs(), z, u); }
  Status slope(double u, double, double& dzdu) override {
    const Status status = analysis->derivatives(inputs(), u, {}, slopes_);
    if (status == Status::Ok) dzdu = slopes_.byV;
    return status;
  }
  Status slopes(double u, double, std::span<const int> numbers, std::span<double> dz) override {
    const Status status = analysis->derivatives(inputs(), u, numbers, slopes_);
    if (status == Status::Ok) std::ranges::copy(slopes_.byInputs, dz.begin());
    return status;
  }

  Status curvature(int, int, std::span<double>) override { return refuseCurvature(); }
  Status curvatureByV(int, int, std::span<double>) override { return refuseCurvature(); }

  std::unique_ptr<InnerAnalysis> analysis;

 private:
  Status refuseCurvature() const {
    return refuseAt(
        Level::Usual,
        "Fatal error: Partial second derivatives are not implemented for generated distributions");
  }

  InnerAnalysis::Slopes slopes_;
  bool isExplained_ = false;  // why there is no value: an outer search meets that again and again
};

class EventProbabilityVariable final : public EvaluatedVariable {
 public:
  using EvaluatedVariable::EvaluatedVariable;

  Status evaluate() override {
    std::optional<HiddenMessages> quiet;
    if (space_.report == Report::Off) quiet.emplace(Hidden::All);
    takeInputs();
    return analysis->value(inputs(), 0, z()[0]);
  }

  std::unique_ptr<InnerAnalysis> analysis;

 protected:
  Status computeByInputs(std::span<const int> numbers, Matrix& dz) override {
    const Status status = analysis->derivatives(inputs(), 0, numbers, slopes_);
    if (status == Status::Ok) std::ranges::copy(slopes_.byInputs, dz.elements().begin());
    return status;
  }

 private:
  InnerAnalysis::Slopes slopes_;
};

}  // namespace

std::unique_ptr<EvaluatedVariable> makeGenerated(EvaluationSpace& space, int index) {
  return std::make_unique<GeneratedVariable>(space, index);
}

std::unique_ptr<EvaluatedVariable> makeEventProbability(EvaluationSpace& space, int index) {
  return std::make_unique<EventProbabilityVariable>(space, index);
}

std::unique_ptr<InnerAnalysis>& innerAnalysisOf(EvaluatedVariable& variable) {
  if (std::holds_alternative<ModelVariable::Generated>(variable.model().kind))
    return static_cast<GeneratedVariable&>(variable).analysis;
  return static_cast<EventProbabilityVariable&>(variable).analysis;
}

}  // namespace korvelt
