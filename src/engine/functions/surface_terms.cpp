#include "engine/functions/surface_terms.h"

namespace korvelt {
namespace {

using Method = ApproximatedArgument::Method;

// Differences of a function around a point, to both sides at once.
class Differences {
 public:
  Differences(std::span<const ApproximatedArgument> arguments, int variables,
              FunctionRef<Status(Numbers x, double& f)> function)
      : arguments_(arguments), function_(function), placeOf_(variables), beside_(variables) {
    for (std::size_t i = 0; i < arguments.size(); ++i) {
      point_.push_back(arguments[i].point);
      if (arguments[i].variable >= 0) placeOf_[arguments[i].variable] = i;
    }
  }

  Status compute(SurfaceTerms& terms) {
    if (const Status status = function_(point_, center_); status != Status::Ok) return status;
    std::vector<SurfaceTerms::Term> polynomial = {{-1, -1, center_}}, squares, products;
    for (std::size_t v = 0; v < placeOf_.size(); ++v) {
      const ApproximatedArgument& argument = of(v);
      Sides& beside = beside_[v];
      const bool oneSided = argument.method == Method::OneSided;
      if (const Status status = evaluate({v}, !oneSided, beside); status != Status::Ok)
        return status;
      const double h = argument.increment;
      const int variable = v;
      polynomial.push_back(
          {variable, -1,
           oneSided ? (beside.above - center_) / h : (beside.above - beside.below) / (2 * h)});
    }
    for (std::size_t v = 0; v < placeOf_.size(); ++v)
      if (of(v).method == Method::Square) polynomial.push_back(square(v));
    // Groups follow one another, first all their squares, then all their products.
    int groups = 0;
    for (const ApproximatedArgument& each : arguments_) groups = std::max(groups, each.group + 1);
    for (int group = 0; group < groups; ++group) {
      for (std::size_t v = 0; v < placeOf_.size(); ++v) {
        if (!isIn(group, v)) continue;
        squares.push_back(square(v));
        for (std::size_t w = v + 1; w < placeOf_.size(); ++w) {
          if (!isIn(group, w)) continue;
          const Status status = addProduct(v, w, products);
          if (status != Status::Ok) return status;
        }
      }
    }
    polynomial.insert(polynomial.end(), squares.begin(), squares.end());
    polynomial.insert(polynomial.end(), products.begin(), products.end());
    terms.terms = std::move(polynomial);
    return Status::Ok;
  }

 private:
  struct Sides {
    double above = 0, below = 0;
  };

  const ApproximatedArgument& of(std::size_t variable) const {
    return arguments_[placeOf_[variable]];
  }
  bool isIn(int group, std::size_t variable) const {
    return of(variable).method == Method::Group && of(variable).group == group;
  }

  // The function where these variables are one increment above the point, and below it.
  Status evaluate(std::initializer_list<std::size_t> variables, bool both, Sides& sides) {
    std::vector<double> x = point_;
    for (const std::size_t each : variables) x[placeOf_[each]] += of(each).increment;
    if (const Status status = function_(x, sides.above); status != Status::Ok || !both)
      return status;
    x = point_;
    for (const std::size_t each : variables) x[placeOf_[each]] -= of(each).increment;
    return function_(x, sides.below);
  }

  SurfaceTerms::Term square(std::size_t v) const {
    const double h = of(v).increment;
    const int variable = v;
    return {variable, variable,
            ((beside_[v].above - center_) / h + (beside_[v].below - center_) / h) / h * 0.5};
  }

  Status addProduct(std::size_t v, std::size_t w, std::vector<SurfaceTerms::Term>& products) {
    Sides both;
    if (const Status status = evaluate({v, w}, true, both); status != Status::Ok) return status;
    const double above = both.above - beside_[w].above + center_ - beside_[v].above;
    const double below = both.below - beside_[w].below + center_ - beside_[v].below;
    const double h = of(v).increment;
    products.push_back({static_cast<int>(v), static_cast<int>(w),
                        (above / h + below / h) / of(w).increment * 0.5});
    return Status::Ok;
  }

  std::span<const ApproximatedArgument> arguments_;
  FunctionRef<Status(Numbers x, double& f)> function_;
  std::vector<double> point_;
  std::vector<std::size_t> placeOf_;  // of each variable: the argument that it drives
  double center_ = 0;
  std::vector<Sides> beside_;
};

}  // namespace

Status surfaceTerms(std::span<const ApproximatedArgument> arguments, int variables,
                    FunctionRef<Status(Numbers x, double& f)> function, SurfaceTerms& terms) {
  return Differences(arguments, variables, function).compute(terms);
}

}  // namespace korvelt
