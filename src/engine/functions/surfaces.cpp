// Linear and quadratic surfaces with coefficients that are arguments, and the functions that make a
// vector of their arguments.
#include "base/text.h"
#include "engine/functions/built_in.h"
#include "engine/functions/product_sum.h"

namespace korvelt {
namespace {

constexpr int standardDimension = 2;
constexpr int largestDimension = 10000;  // of a quadratic surface that still counts its arguments

int dimensionOf(const FunctionOptions& options) {
  return options.empty() ? standardDimension : options.front().integer;
}

// Adds the option "Dimension" to what a function looks like, and refuses impossible dimensions.
std::function<FunctionShape(const FunctionOptions&)> withDimension(FunctionShape (*describe)(int)) {
  return [describe](const FunctionOptions& options) {
    const int dimension = dimensionOf(options);
    const bool possible = dimension >= 1 && dimension <= largestDimension;
    FunctionShape shape = describe(possible ? dimension : standardDimension);
    if (!possible) shape.arguments = -1;
    shape.derivatives = 2;
    shape.options = {{"Dimension", {}, {FunctionOption::Kind::Integer, standardDimension, 0, {}}}};
    return shape;
  };
}

std::string indexed(std::string_view name, int index) {
  return std::string(name) + std::to_string(index);
}

// ---- Surfaces

FunctionLabel linearLabel(int n, int argument) {
  if (argument == 1) return {"d", "Surface constant d"};
  if (argument <= 1 + n)
    return {indexed("a", argument - 1), indexed("Coefficient multiplying x", argument - 1)};
  return {indexed("x", argument - 1 - n), "Variable"};
}

std::vector<ProductFactors> linearProducts(int n) {
  std::vector<ProductFactors> products = {{0, -1, -1}};
  for (int i = 1; i <= n; ++i) products.push_back({i, n + i, -1});
  return products;
}

constexpr int quadraticArguments(int n) { return 1 + 2 * n + n * (n + 1) / 2; }

FunctionLabel quadraticLabel(int n, int argument) {
  if (argument == 1) return {"d", "Surface constant"};
  const int variable = argument - (quadraticArguments(n) - n);
  if (variable > 0) return {indexed("x", variable), "Variable"};
  if (argument <= 1 + n) return linearLabel(n, argument);
  int place = argument - 2 - n, row = 1;  // among the coefficients b, row by row
  for (; place > n - row; ++row) place -= n - row + 1;
  const std::string i = std::to_string(row), j = std::to_string(row + place);
  return {"b(" + i + "," + j + ")", "Coefficient multiplying x" + i + "*x" + j};
}

std::vector<ProductFactors> quadraticProducts(int n) {
  const int x = quadraticArguments(n) - n;
  std::vector<ProductFactors> products = {{0, -1, -1}};
  for (int i = 0; i < n; ++i) products.push_back({1 + i, x + i, -1});
  int coefficient = 1 + n;
  for (int i = 0; i < n; ++i)
    for (int j = i; j < n; ++j) products.push_back({coefficient++, x + i, x + j});
  return products;
}

// ---- Vectors of arguments

class ArgumentVector : public Function {
 public:
  ArgumentVector() : Function(2) {}

 protected:
  Status computeValue(Numbers x, CallReason, std::span<double> f) override {
    for (std::size_t c = 0; c < f.size(); ++c) {
      if (c >= x.size()) return fail("There is no argument for this coordinate", c + 1);
      f[c] = x[c];
    }
    return Status::Ok;
  }

  Status computeSlopes(Numbers, Numbers f, ArgumentSteps steps, Matrix& df) override {
    for (std::size_t k = 0; k < steps.size(); ++k) {
      const int by = steps[k].argument;
      if (by < static_cast<int>(f.size())) df(by, k) = 1;
    }
    return Status::Ok;
  }

  Status computeCurvature(Numbers, Numbers, const ArgumentSlope&, const ArgumentSlope&,
                          std::span<double> d2f) override {
    for (double& second : d2f) second = 0;
    return Status::Ok;
  }
};

std::unique_ptr<Function> bindVector(const FunctionOptions&) {
  return std::make_unique<ArgumentVector>();
}

}  // namespace

LibraryFunction linearSurface() {
  return {
      "LinearSurfce", "Linear surface function: d + a1*x1 + a2*x2 + ...", withDimension([](int n) {
        return FunctionShape{.arguments = 2 * n + 1,
                             .argument = [n](int argument) { return linearLabel(n, argument); }};
      }),
      [](const FunctionOptions& options) {
        return productSum(linearProducts(dimensionOf(options)));
      }};
}

LibraryFunction quadraticSurface() {
  return {"QuadrSurface", "Quadratic surface: d + ai*xi + bij xi*xj, i=1,n;j=i,n",
          withDimension([](int n) {
            return FunctionShape{.arguments = quadraticArguments(n), .argument = [n](int argument) {
                                   return quadraticLabel(n, argument);
                                 }};
          }),
          [](const FunctionOptions& options) {
            return productSum(quadraticProducts(dimensionOf(options)));
          }};
}

LibraryFunction sequenceFunction() {
  return {"Sequence", "F(i) = X(i) : Arguments -> Vector", withDimension([](int n) {
            return FunctionShape{.arguments = n,
                                 .coordinates = n,
                                 .argument =
                                     [](int argument) {
                                       return FunctionLabel{indexed("Arg-", argument),
                                                            indexed("Argument no.", argument)};
                                     },
                                 .coordinate =
                                     [](int coordinate) {
                                       return FunctionLabel{std::to_string(coordinate),
                                                            indexed("Coordinate no.", coordinate)};
                                     }};
          }),
          bindVector};
}

LibraryFunction vectorFunction() {
  return {"Vector", "Vector(i)=X(i)",
          [](const FunctionOptions&) {
            const auto label = [](const char* name) {
              return [name](int number) {
                return FunctionLabel{indexed(name, number), indexed(name, number)};
              };
            };
            return FunctionShape{.arguments = 0,
                                 .coordinates = 0,
                                 .derivatives = 2,
                                 .argument = label("X-"),
                                 .coordinate = label("X_")};
          },
          bindVector};
}

}  // namespace korvelt
