#include "engine/simulation/running_slopes.h"

#include <cmath>

#include "engine/simulation/run_frame.h"

namespace korvelt {
namespace {

// From the sum over all simulations to the variance of their mean.
double ofTheMean(double sum, int simulations) {
  const double n = simulations;
  return simulations < 2 ? 0 : sum / (n * (n - 1));
}

}  // namespace

void RunningSlopes::add(int k, Numbers values, double aboveMean) {
  for (std::size_t i = 0; i < mean.size(); ++i) {
    const double distance = values[i] - mean[i];
    mean[i] += distance / k;
    squares_[i] += distance * (values[i] - mean[i]);
    products_[i] += distance * aboveMean;
  }
}

double RunningSlopes::deviation(std::size_t i, int simulations) const {
  return std::sqrt(ofTheMean(squares_[i], simulations));
}
double RunningSlopes::covariance(std::size_t i, int simulations) const {
  return ofTheMean(products_[i], simulations);
}

// Variances and covariances are those of one simulation.
void RunningSlopes::tell(RunHistory& history, std::string_view title, int simulations) const {
  if (mean.empty()) return;
  std::vector<double> variances, covariances;
  for (std::size_t i = 0; i < mean.size(); ++i) {
    variances.push_back(std::pow(deviation(i, simulations), 2) * simulations);
    covariances.push_back(covariance(i, simulations) * simulations);
  }
  history.WRVECT(RunHistory::Layout::Short, title, mean);
  history.WRVECT(RunHistory::Layout::Short, "Variances:", variances);
  history.WRVECT(RunHistory::Layout::Short, "Covariances with Prob:", covariances);
}

bool RunningSlopes::read(const StoredPart& part, const SlopeItems& items, int simulations) {
  if (!part.has(items.mean)) *this = RunningSlopes();  // they could not be computed
  const std::size_t count = mean.size();
  if (!readNumbers(part, items.mean, count, mean) ||
      !readNumbers(part, items.deviation, count, squares_) ||
      !readNumbers(part, items.covariance, count, products_))
    return false;
  const double pairs = static_cast<double>(simulations) * (simulations - 1);
  for (double& each : squares_) each *= each * pairs;
  for (double& each : products_) each *= pairs;
  return true;
}

}  // namespace korvelt
