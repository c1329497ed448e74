// The SN functions as the engine calls them.
#include <gtest/gtest.h>

#include "app/limitstates/library.h"
#include "base/messages.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

class SnFunctions : public testing::Test {
 protected:
  SnFunctions() { fileFunctionLibrary(); }

  static const LibraryFunction& find(std::string_view name) {
    for (const LibraryFunction& each : FUNCLB().at(0).functions)
      if (each.name == name) return each;
    throw std::invalid_argument("no such function");
  }

  struct Setting {
    std::string_view option;
    int value;
  };
  static FunctionOptions with(std::initializer_list<Setting> settings) {
    FunctionOptions options;
    for (const FunctionOptionRule& rule : inputsOf(libraryName::snLife).options) {
      options.push_back(rule.standard);
      for (const auto& [option, value] : settings)
        if (option == rule.name) options.back().integer = value;
    }
    return options;
  }

  ShownMessages shown;
};

constexpr int weibull = 2, on = 2;

TEST_F(SnFunctions, GiveTheLife) {
  const std::vector<double> curve{12.164, 7};
  const struct {
    FunctionOptions options;
    std::vector<double> arguments;
    double life;
  } cases[] = {
      {with({}), {10, 1, 3, 12.164, 7, 60, 0.1}, 2.14160633},
      {with({{"SN-ThiCor", on}}), {50, 1, 3, 12.164, 7, 25, 25, 0.25, 1, 60, 0.1}, 1.27340674},
      {with({{"Stress-Type", weibull}}),
       {10, 1, 3, 12.164, 7, 2.70805020110221, 1 / 0.9, 0.1},
       21.4250169},
      {with({{"Stress-Type", weibull}, {"SN-Narg", 4}}),
       {10, 1, 3, 12.164, 7, 5, 2.70805020110221, 1 / 0.9, 0.1},
       17.3535314},
      {with({{"Stress-Type", weibull}, {"SN-Narg", 6}}),
       {10, 1, 3, 12.164, 7, 5, 8, 7, 2.70805020110221, 1 / 0.9, 0.1},
       17.5135457},
  };
  for (const auto& [options, arguments, life] : cases) {
    const auto function = find(libraryName::snLife).bind(options);
    double value = 0;
    ASSERT_EQ(function->value(arguments, CallReason::FirstCall, {&value, 1}), Status::Ok)
        << function->failure().text;
    EXPECT_NEAR(value / life, 1, 1e-7);
  }
}

TEST_F(SnFunctions, GiveTheFailureLimitState) {
  const auto function = find(libraryName::snFailure).bind({});
  const std::vector<double> arguments{0, 20, 10, 1, 3, 12.564, 10, 25, 0.1};
  double value = 0;
  ASSERT_EQ(function->value(arguments, CallReason::FirstCall, {&value, 1}), Status::Ok);
  EXPECT_NEAR(value, std::log(std::pow(10, 12.564) / (20 * 0.1 * 31536000 * 15625)), 1e-12);
}

TEST_F(SnFunctions, RefuseWhatCannotBe) {
  const struct {
    std::vector<double> arguments;
    std::string_view text;
  } cases[] = {
      {{0, 0, 10, 1, 3, 12, 7, 60, 0.1}, "must be larger than the start time: 0.0"},
      {{0, 5, 0, 1, 3, 12, 7, 60, 0.1}, "The thickness must be positive. It is 0.0"},
      {{0, 5, 10, 1, -3, 12, 7, 60, 0.1}, "M0 must be positive. It is -3.0"},
      {{0, 5, 10, 1, 3, 12, 7, 60, 0}, "load cycles per second must be positive."},
      {{0, 5, 10}, "takes 9 arguments. It has 3"},
  };
  for (const auto& [arguments, text] : cases) {
    const auto function = find(libraryName::snFailure).bind({});
    double value = 0;
    EXPECT_EQ(function->value(arguments, CallReason::FirstCall, {&value, 1}), Status::Failed);
    EXPECT_NE(function->failure().text.find(text), std::string::npos) << function->failure().text;
    EXPECT_FALSE(MSGGET()) << "the message was taken";
  }
}

// What is kept between values never changes one.
TEST_F(SnFunctions, DependOnNoCallBefore) {
  const FunctionOptions options = with({{"Stress-Type", weibull}, {"SN-Narg", 4}});
  const auto kept = find(libraryName::snLife).bind(options);
  for (const double lnA : {1.9, 2.1, 1.9, 1.9}) {
    for (const double thickness : {10.0, 20.0}) {
      const std::vector<double> arguments{thickness, 1, 3, 12.164, 7, 5, lnA, 1.25, lnA / 10};
      double first = 0, second = 0;
      ASSERT_EQ(kept->value(arguments, CallReason::Usual, {&first, 1}), Status::Ok);
      ASSERT_EQ(find(libraryName::snLife)
                    .bind(options)
                    ->value(arguments, CallReason::FirstCall, {&second, 1}),
                Status::Ok);
      EXPECT_EQ(first, second);
    }
  }
}

TEST_F(SnFunctions, AreDeclaredOnce) {
  const FunctionShape shape = find(libraryName::snFailure).describe({});
  EXPECT_EQ(shape.arguments, 9);
  EXPECT_EQ(shape.options.size(), 83);
  EXPECT_EQ(shape.argument(2).name, "Final-Time");
  EXPECT_EQ(shape.argument(9).description, "Number of load cycles per second");
  EXPECT_EQ(find(libraryName::snFailure)
                .describe(with({{"SN-Narg", 6}, {"SN-ThiCor", on}, {"Stress-Type", weibull}}))
                .arguments,
            17);
}

}  // namespace
}  // namespace korvelt
