#include "engine/functions/product_sum.h"

#include <algorithm>
#include <utility>

namespace korvelt {
namespace {

class ProductSum : public Function {
 public:
  ProductSum(std::vector<ProductFactors> products, std::vector<double> constants)
      : Function(2), products_(std::move(products)), constants_(std::move(constants)) {}

 protected:
  Status computeValue(Numbers x, CallReason, std::span<double> f) override {
    place(x);
    f[0] = 0;
    for (const auto [a, b, c] : products_) f[0] += at(a) * at(b) * at(c);
    return Status::Ok;
  }

  Status computeSlopes(Numbers x, Numbers, ArgumentSteps steps, Matrix& df) override {
    place(x);
    for (std::size_t k = 0; k < steps.size(); ++k) df(0, k) = slope(steps[k].argument);
    return Status::Ok;
  }

  Status computeCurvature(Numbers x, Numbers, const ArgumentSlope& first,
                          const ArgumentSlope& second, std::span<double> d2f) override {
    place(x);
    const int by = first.step.argument, with = second.step.argument;
    d2f[0] = 0;
    for (const auto [a, b, c] : products_) {
      d2f[0] += bothAre(by, with, a, b) * at(c) + bothAre(by, with, b, c) * at(a) +
                bothAre(by, with, a, c) * at(b);
    }
    return Status::Ok;
  }

 private:
  void place(Numbers x) {
    values_.assign(x.begin(), x.end());
    values_.insert(values_.end(), constants_.begin(), constants_.end());
  }

  double at(int place) const { return place < 0 ? 1 : values_[place]; }

  double slope(int by) const {
    double sum = 0;
    for (const auto [a, b, c] : products_) {
      if (a == by) sum += at(b) * at(c);
      if (b == by) sum += at(a) * at(c);
      if (c == by) sum += at(a) * at(b);
    }
    return sum;
  }

  // How often the two factors of a product are the two arguments of a second derivative: twice for
  // a square.
  static int bothAre(int by, int with, int a, int b) {
    return (a == by && b == with) + (b == by && a == with);
  }

  std::vector<ProductFactors> products_;
  std::vector<double> constants_, values_;
};

}  // namespace

std::unique_ptr<Function> productSum(std::vector<ProductFactors> products,
                                     std::vector<double> constants) {
  return std::make_unique<ProductSum>(std::move(products), std::move(constants));
}

}  // namespace korvelt
