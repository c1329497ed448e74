// How a limit state becomes a function of the engine. It is a class that owns its input and all
// that is kept between values:
//
//   struct SnLife {
//     void declare(Inputs& in);                          // its groups of inputs
//     Status value(CallReason reason, double& result);   // fails with message lines
//   };
//   const LimitStateFunction life = limitStateFunction<SnLife>("KRV-SNLife", "...");
#pragma once

#include <memory>
#include <string>
#include <utility>

#include "app/limitstates/inputs.h"
#include "base/status.h"

namespace korvelt {

struct LimitStateFunction {
  LibraryFunction function;
  InputLists (*inputs)(const FunctionOptions& options);
};

// Takes the message lines that a failed computation has left, one below the other.
std::string takenMessage();

FunctionShape shapeOf(const InputLists& inputs);

template <class LimitState>
class BoundLimitState : public Function {
 public:
  explicit BoundLimitState(const FunctionOptions& options) : inputs_(options) {
    limitState_.declare(inputs_);
    if constexpr (requires { limitState_.edge(); })
      if (FunctionSides* const edge = limitState_.edge()) addEdges({&edge, 1});
  }

  void takeOtherForm() override {
    if constexpr (requires { limitState_.takeOtherForm(); }) limitState_.takeOtherForm();
  }

 protected:
  Status computeValue(Numbers x, CallReason reason, std::span<double> f) override {
    if (inputs_.read(x) == Status::Ok && limitState_.value(reason, f[0]) == Status::Ok)
      return Status::Ok;
    return fail(takenMessage());
  }

 private:
  LimitState limitState_;
  Inputs inputs_;
};

template <class LimitState>
InputLists inputsOfLimitState(const FunctionOptions& options) {
  LimitState limitState;
  Inputs inputs(options);
  limitState.declare(inputs);
  return inputs.lists();
}

template <class LimitState>
LimitStateFunction limitStateFunction(std::string_view name, std::string description) {
  return {.function = {.name = std::string(name),
                       .description = std::move(description),
                       .describe =
                           [](const FunctionOptions& options) {
                             return shapeOf(inputsOfLimitState<LimitState>(options));
                           },
                       .bind = [](const FunctionOptions& options) -> std::unique_ptr<Function> {
                         return std::make_unique<BoundLimitState<LimitState>>(options);
                       }},
          .inputs = inputsOfLimitState<LimitState>};
}

// In the order of their numbers in the sub-library, which models keep.
LimitStateFunction snFailureFunction();
LimitStateFunction snLifeFunction();
LimitStateFunction stressFitFunction();
LimitStateFunction crackFailureFunction();
LimitStateFunction crackLifeFunction();
LimitStateFunction lnCConversion();

}  // namespace korvelt
