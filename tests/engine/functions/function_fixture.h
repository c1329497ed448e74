// A model with the function library, and the values of its functions.
#pragma once

#include <gtest/gtest.h>

#include <cmath>

#include "engine/basis/finding.h"
#include "engine/engine_model.h"
#include "engine/functions/formulas.h"
#include "engine/functions/function_options.h"

namespace korvelt {

class FunctionTest : public EngineTest {
 protected:
  void SetUp() override { ASSERT_EQ(PILDFL(), Status::Ok) << shown.text(); }

  static Status create(const std::string& name, std::vector<FunctionLabel> arguments,
                       const std::string& formula) {
    return PICRSF({{name, "", std::move(arguments)}, {formula}});
  }

  // NaN where it has none, and then the reason is shown.
  static double valueOf(const std::string& name, const std::vector<double>& x) {
    FunctionDefinitions functions;
    int index = 0;
    const int record = PDFIRE(ModelObject::Function, name);
    if (readFunction(record, static_cast<int>(x.size()), functions, index) != Status::Ok)
      return std::nan("");
    EXPECT_EQ(checkFunctions(functions), Status::Ok);
    const auto function = bindFunction(functions, index);
    double result = 0;
    const Status status = function->value(x, CallReason::Usual, std::span(&result, 1));
    if (status == Status::Ok) return result;
    FUERRM(functions, index, function->failure(), "V");
    return std::nan("");
  }
};

}  // namespace korvelt
