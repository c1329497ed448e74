#include "engine/fitting/result_data.h"

#include <algorithm>
#include <functional>
#include <numeric>

#include "base/messages.h"
#include "base/refusal.h"
#include "engine/results/items.h"
#include "engine/results/queries.h"

namespace korvelt {
namespace {

constexpr std::size_t mostPoints = 200;  // that stand for simulations

Status refuseResult(std::string_view result) {
  return refuseAt(Level::WarningInBox, "Selected result:", result,
                  "cannot be used for distribution fitting");
}

Status readSimulations(std::string_view result, const StoredPart& part, bool byMoments,
                       FitData& data) {
  const std::vector<double> sorted = part.values(item::sortedSimulations);
  const int simulations = part.value(item::simulations).value_or(0);
  if (simulations < 1 || sorted.empty()) return refuseNow("No results have been calculated");
  // Those of several coordinates are stored together, and are no sample of one variable.
  if (static_cast<int>(sorted.size()) > simulations) return refuseResult(result);
  data.kind = byMoments ? FitKind::Moments : FitKind::Observations;
  groupSimulations(sorted, mostPoints, data);
  return Status::Ok;
}

Status finishFractiles(FitData& data) {
  data.kind = FitKind::Fractiles;
  if (data.values.empty()) return refuseAt(Level::WarningInBox, "No fractiles calculated");
  data.weights.assign(data.values.size(), 1);
  return putInRisingOrder(data.values, data.probabilities);
}

Status readFractiles(const StoredPart& part, FitData& data) {
  const int count = std::min(part.count(item::fractiles), part.count(item::probabilities));
  for (int i = 1; i <= count; ++i) {
    const auto fractile = part.value(item::fractiles, i);
    const auto probability = part.value(item::probabilities, i);
    if (!fractile || !probability) continue;
    data.values.push_back(*fractile);
    data.probabilities.push_back(*probability);
  }
  return finishFractiles(data);
}

// What holds the probability, or the crossing rate, of one step; none for other analyses.
const ResultItem<double>* probabilityItem(AnalysisType type, AnalysisMethod method) {
  const bool isRate = type == AnalysisType::CrossingRate;
  if (method == AnalysisMethod::Form)
    return isRate ? &item::crossingRateForm : &item::probabilityForm;
  if (method == AnalysisMethod::Sorm)
    return isRate ? &item::crossingRateSorm : &item::probabilitySorm;
  return !isRate && method <= AnalysisMethod::MonteCarlo ? &item::probability : nullptr;
}

Status readStudy(const StoredResult& result, AnalysisType type, AnalysisMethod method,
                 FitData& data) {
  const StoredPart common = result.common();
  const ResultItem<double>* item = probabilityItem(type, method);
  for (int step = 1; item != nullptr && step <= common.count(item::studyValues); ++step) {
    const auto studied = common.value(item::studyValues, step);
    const auto probability = result.at(step).ofMethod().value(*item);
    if (!studied || !probability) continue;
    data.values.push_back(*studied);
    data.probabilities.push_back(*probability);
  }
  std::vector<double> none;
  PIFTSO(data.values, data.probabilities, none);  // they may have been typed in any order
  return finishFractiles(data);
}

void tellStep(const StoredResult& result) {
  const StoredPart common = result.common();
  const auto name = common.value(item::studyName);
  const auto value = common.value(item::studyValues);
  if (name && value)
    say(Level::Information, "The data are those of the first step of the study:", *name, "=",
        *value);
}

}  // namespace

Status readResultData(std::string_view name, bool byMoments, FitData& data) {
  const StoredResult result(name);
  if (!result.exists()) return refuseResult(name);
  const auto type = static_cast<AnalysisType>(PIGEAT(result).type);
  const auto method = static_cast<AnalysisMethod>(PIGEAT(result).method);
  const bool isStudy = RPNPSS(result) > 0;
  const StoredPart part = result.at(isStudy ? 1 : 0).ofMethod();
  data = {};
  if (isStudy && type == AnalysisType::Distribution) tellStep(result);
  if (method == AnalysisMethod::MeanValueForm) return readFractiles(part, data);
  switch (type) {
    case AnalysisType::Distribution:
      return readSimulations(name, part, byMoments, data);
    case AnalysisType::Probability:
    case AnalysisType::CrossingRate:
    case AnalysisType::ProcessProbability:
      return readStudy(result, type, method, data);
    default:
      return refuseResult(name);
  }
}

void groupSimulations(const std::vector<double>& sorted, std::size_t most, FitData& data) {
  const std::vector<double> equal(sorted.size(), 1);
  data.moments = PIFTST(sorted, equal);
  if (sorted.size() <= most) {
    data.values = sorted;
    data.weights = equal;
    return;
  }
  // The groups that are larger by one stand in the middle.
  const std::size_t size = sorted.size() / most, larger = sorted.size() % most;
  const std::size_t firstLarger = std::max<std::size_t>(1, (most - larger) / 2);
  data.values.clear();
  data.weights.clear();
  auto from = sorted.begin();
  for (std::size_t group = 1; group <= most; ++group) {
    const bool isLarger = group >= firstLarger && group < firstLarger + larger;
    const auto to = from + static_cast<std::ptrdiff_t>(size + (isLarger ? 1 : 0));
    const auto count = static_cast<double>(to - from);
    data.values.push_back(std::accumulate(from, to, 0.0) / count);
    data.weights.push_back(count);
    from = to;
  }
}

Status putInRisingOrder(std::vector<double>& fractiles, std::vector<double>& probabilities) {
  const auto isRising = [](const std::vector<double>& x) { return std::ranges::is_sorted(x); };
  const auto isFalling = [](const std::vector<double>& x) {
    return std::ranges::is_sorted(x, std::greater{});
  };
  if (isRising(fractiles) && isFalling(fractiles))
    return refuseAt(Level::WarningInBox, "Cannot fit a distribution since fractile is",
                    "not monotonous.");
  if (isRising(probabilities) && isFalling(probabilities))
    return refuseAt(Level::WarningInBox, "Cannot fit a distribution since cumulative",
                    "probability is not monotonous.");
  if (isRising(fractiles) && isFalling(probabilities))
    return refuseAt(Level::WarningInBox, "Cannot fit a distribution since cumulative",
                    "probability does not increase with", "increasing fractile.");
  if (isFalling(fractiles) && isRising(probabilities))
    return refuseAt(Level::WarningInBox, "Cannot fit a distribution since cumulative",
                    "probability does not decrease with", "decreasing fractile.");
  if (isFalling(fractiles)) {
    std::ranges::reverse(fractiles);
    std::ranges::reverse(probabilities);
  }
  return Status::Ok;
}

}  // namespace korvelt
