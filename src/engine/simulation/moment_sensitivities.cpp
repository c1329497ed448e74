#include "engine/simulation/moment_sensitivities.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "engine/simulation/run_frame.h"

namespace korvelt {

MomentSensitivities::MomentSensitivities(Analysis& analysis)
    : analysis_(analysis),
      system_(analysis.system()),
      analysed_(analysis.model),
      shift_(analysed_.SIMNCO()),
      scale_(shift_.size(), 1),
      moved_(shift_) {
  const AnalysisModel& model = analysis.model;
  for (const SensitivityParameter& each : model.sensitivities) {
    const ModelVariable& variable = model.variables[each.place.variable];
    const bool isAlone = variable.subproblem == model.system && variable.group < 0;
    parameters_.push_back({each.place, isAlone ? variable.dependants : system_.problem().order});
  }
  for (std::vector<double>& sum : sums_) sum.resize(parameters_.size() * shift_.size());
}

void MomentSensitivities::findIncrements() {
  for (std::size_t i = 0; i < parameters_.size(); ++i) {
    Parameter& each = parameters_[i];
    if (!each.isLost && system_.increment(each.place, each.increment) != Status::Ok) lose(i);
  }
}

void MomentSensitivities::lose(std::size_t parameter) {
  parameters_[parameter].isLost = true;
  for (std::vector<double>& sum : sums_)
    for (std::size_t i = 0; i < shift_.size(); ++i) sum[at(parameter, i)] = undefinedNumber;
}

Status MomentSensitivities::MCDSNS(Numbers values, double condition) {
  if (parameters_.empty()) return Status::Ok;
  point_ = system_.point();
  for (std::size_t i = 0; i < parameters_.size(); ++i) {
    if (parameters_[i].isLost) continue;
    const Status status = add(i, values, condition);
    if (status != Status::Ok) return status;
    system_.restore(point_);
  }
  return Status::Ok;
}

Status MomentSensitivities::add(std::size_t index, Numbers values, double condition) {
  const Parameter& parameter = parameters_[index];
  double movedCondition;
  {
    const double value = system_.input(parameter.place);
    const ShiftedInput shifted(system_, parameter.place, value + parameter.increment);
    if (shifted.status() != Status::Ok) return shifted.status();
    const Status status = system_.evaluate(point_.v, parameter.variables);
    if (status != Status::Ok) return status;
    analysed_.CSVECV(system_, moved_, movedCondition);
  }
  if (movedCondition != condition) {
    // The samples that count would change with the parameter: no derivative tells that.
    say(Level::Warning, "There are no sensitivities to a parameter on which the condition depends");
    lose(index);
    return Status::Ok;
  }
  if (condition >= 0) return Status::Ok;
  for (std::size_t i = 0; i < values.size(); ++i) {
    if (values[i] == undefinedNumber) continue;
    const double x = (values[i] - shift_[i]) / scale_[i];
    double term = (moved_[i] - values[i]) / parameter.increment / scale_[i];
    for (std::vector<double>& sum : sums_) {
      sum[at(index, i)] += term;
      term *= x;
    }
  }
  return Status::Ok;
}

void MomentSensitivities::MCDSHS(std::size_t coordinate, double shift, double scale) {
  const double m = (shift - shift_[coordinate]) / scale_[coordinate];
  const double s = scale / scale_[coordinate];
  for (std::size_t i = 0; i < parameters_.size(); ++i) {
    if (parameters_[i].isLost) continue;
    const std::size_t place = at(i, coordinate);
    const double s0 = sums_[0][place], s1 = sums_[1][place], s2 = sums_[2][place],
                 s3 = sums_[3][place];
    sums_[0][place] = s0 / s;
    sums_[1][place] = (s1 - m * s0) / (s * s);
    sums_[2][place] = (s2 - m * (2 * s1 - m * s0)) / (s * s * s);
    sums_[3][place] = (s3 - m * (3 * s2 - m * (3 * s1 - m * s0))) / (s * s * s * s);
  }
  shift_[coordinate] = shift;
  scale_[coordinate] = scale;
}

std::vector<double> MomentSensitivities::MCDMOM(int moment, int count,
                                                std::span<const MomentEstimates> moments) const {
  std::vector<double> slopes;
  for (std::size_t i = 0; i < moments.size(); ++i) {
    MomentEstimates scaled = moments[i];
    if (scaled[0]) scaled[0] = (*scaled[0] - shift_[i]) / scale_[i];
    if (scaled[1]) *scaled[1] /= scale_[i];
    for (std::size_t j = 0; j < parameters_.size(); ++j) {
      const std::size_t place = at(j, i);
      const MomentEstimates made = SMPDMO(
          count, scaled, {sums_[0][place], sums_[1][place], sums_[2][place], sums_[3][place]});
      const std::optional<double>& slope = made[moment];
      const bool isKnown = slope && !parameters_[j].isLost;
      slopes.push_back(isKnown ? *slope * (moment < 2 ? scale_[i] : 1) : undefinedNumber);
    }
  }
  return slopes;
}

void MomentSensitivities::put(ResultPart& part) const {
  for (std::size_t i = 0; i < sums_.size(); ++i) part.put(item::distributionSums[i], sums_[i]);
  std::vector<double> both = shift_;
  both.insert(both.end(), scale_.begin(), scale_.end());
  part.put(item::shiftAndScale, both);
}

bool MomentSensitivities::read(const StoredPart& part) {
  std::vector<double> both;
  if (!readNumbers(part, item::shiftAndScale, 2 * shift_.size(), both)) return false;
  const auto middle = both.begin() + static_cast<std::ptrdiff_t>(shift_.size());
  std::copy(both.begin(), middle, shift_.begin());
  std::copy(middle, both.end(), scale_.begin());
  if (!std::ranges::all_of(scale_, [](double scale) { return scale > 0; })) return false;
  for (std::size_t i = 0; i < sums_.size(); ++i)
    if (!readNumbers(part, item::distributionSums[i], sums_[i].size(), sums_[i])) return false;
  for (std::size_t i = 0; i < parameters_.size(); ++i)
    if (sums_[0][at(i, 0)] == undefinedNumber) lose(i);
  return true;
}

}  // namespace korvelt
