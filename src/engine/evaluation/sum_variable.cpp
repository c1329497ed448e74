// Constants, the time, and sums. A constant is the sum of its one input. Where there are several
// coordinates, each is a sum: of the inputs c, c + dimension, c + 2 dimension and so on.
#include "engine/evaluation/variable_kinds.h"

namespace korvelt {
namespace {

class SumVariable : public EvaluatedVariable {
 public:
  using EvaluatedVariable::EvaluatedVariable;

  Status evaluate() override {
    takeInputs();
    const std::span<double> sums = z();
    const bool isNumber = inputs().size() == dimension();  // one that every point asks for
    if (isNumber) {
      std::ranges::copy(inputs(), sums.begin());
      return Status::Ok;
    }
    std::ranges::fill(sums, 0);
    for (std::size_t i = 0; i < inputs().size(); ++i) sums[i % dimension()] += inputs()[i];
    return Status::Ok;
  }

  Status curvature(int, int, std::span<double> d2z) override {
    std::ranges::fill(d2z, 0);
    return Status::Ok;
  }

 protected:
  Status computeByInputs(std::span<const int> numbers, Matrix& dz) override {
    for (std::size_t k = 0; k < numbers.size(); ++k)
      dz(numbers[k] % static_cast<int>(dimension()), static_cast<int>(k)) = 1;
    return Status::Ok;
  }
};

}  // namespace

std::unique_ptr<EvaluatedVariable> makeSum(EvaluationSpace& space, int index) {
  return std::make_unique<SumVariable>(space, index);
}

}  // namespace korvelt
