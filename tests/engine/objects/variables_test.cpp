#include "engine/functions/function_queries.h"
#include "engine/objects/objects_fixture.h"

namespace korvelt {
namespace {

class VariableTest : public ObjectTest {};

TEST_F(VariableTest, EachTypeIsReadBackAsItWasGiven) {
  ASSERT_EQ(PICRCV("Limit", "A number", 3.5), Status::Ok);
  ASSERT_EQ(normal("R", "Limit", 20.0), Status::Ok);
  ASSERT_EQ(PICRFV("Margin", "", "Difference", 1, {"R", 120.0}), Status::Ok);
  ASSERT_EQ(PICRSE("Failure", "", "Margin", "<", 0), Status::Ok);
  ASSERT_EQ(PICRPV("Beta", "", "Failure", ProbabilityAs::ReliabilityIndex), Status::Ok);
  ASSERT_EQ(PICRGV("Copy", "", "Margin"), Status::Ok);
  ASSERT_EQ(PICRTV("T", "Time"), Status::Ok);

  double number = 0;
  EXPECT_EQ(PIGECS("limit", number), Status::Ok);
  EXPECT_EQ(number, 3.5);
  EXPECT_EQ(labels("R"), "Limit 20.0 ");

  DistributionOfVariable distribution;
  EXPECT_EQ(PIGEDV("R", distribution), Status::Ok);
  EXPECT_EQ(distribution.family, "Normal");
  FunctionOfVariable function;
  EXPECT_EQ(PIGEFV("Margin", function), Status::Ok);
  EXPECT_EQ(function.function, "Difference");
  EXPECT_EQ(function.arguments, 2);
  EXPECT_EQ(PIGEFV("R", function), Status::Failed);

  ProbabilityAs as{};
  std::string name;
  EXPECT_EQ(PIGEPV("Beta", as, name), Status::Ok);
  EXPECT_EQ(as, ProbabilityAs::ReliabilityIndex);
  EXPECT_EQ(name, "Failure");
  EXPECT_EQ(PIGEGV("Copy", name), Status::Ok);
  EXPECT_EQ(name, "Margin");
  EXPECT_EQ(labels("T"), "? ? ? ? ? ");
}

TEST_F(VariableTest, BadDefinitionsNameTheFaultAndChangeNothing) {
  ASSERT_EQ(normal("X", 10.0, 2.0), Status::Ok);
  ASSERT_EQ(PICRFV("Y", "", "Difference", 1, {"X", 0}), Status::Ok);
  ASSERT_EQ(PICRFV("Z", "", "Difference", 1, {"Y", 0}), Status::Ok);
  const InputValues covariances{1, 0, 1, 0, 0};
  ASSERT_EQ(PICRDV("Pair", "", "Multi-Normal", "Covar-Mean", covariances, 2), Status::Ok);
  ASSERT_EQ(PICRCV("X-2", "", 1), Status::Ok);
  const auto before = counts();

  const struct {
    std::function<Status()> request;
    std::string message;
  } cases[] = {
      {[] { return PICRCV("x", "", 1); }, "already exists"},
      {[] { return PICHCV("Nobody", "", 1); }, "Nobody. It does not exist"},
      {[] { return normal("N", "Nobody", 2.0); }, "Nobody"},
      {[] { return normal("N", InputValue("X", 2), 2.0); }, "Variable X is not of dimension 2"},
      {[] { return normal("N", 1.0, -2.0); }, "Stand-Dev"},
      {[] {
         return PICRDV("N", "", "Nobody", "Mean-StD", {1, 2});
       },
       "Illegal distribution name: Nobody"},
      {[] {
         return PICRDV("N", "", "Normal", "Alpha-B", {1, 2});
       },
       "Alpha-B"},
      {[] { return PICRDV("N", "", "Normal", "Mean-StD", {"X"}); },
       "Illegal number of parameters: 1"},
      {[] { return PICRFV("N", "", "Nothing", 1, {1}); }, "Nothing"},
      {[] { return PICRFV("N", "", "Difference", 1, {1}); },
       "Illegal number of arguments: 1 for function: Difference. Number of arguments must be 2"},
      {[] {
         return PICHFV("Y", "", "Difference", 2, {1, 2});
       },
       "Illegal number of coordinates: 2"},
      {[] { return PICRPV("N", "", "Nobody", ProbabilityAs::Probability); },
       "There is no event named: Nobody"},
      {[] {
         return PICHDV("X", "", "Normal", "Mean-StD", {"Z", 2});
       },
       "Circular definition: X"},
      // Two things of the same name could not both be reached.
      {[] { return PICRCV("pair-1", "", 1); }, "pair-1 is already a coordinate of Pair"},
      {[] { return PICOVA("X", "Pair-1"); }, "Pair-1 is already a coordinate of Pair"},
      {[] { return PIRENA(ModelObject::Variable, "X", "Pair-2"); }, "is already a coordinate"},
      {[] { return PIRENA(ModelObject::Variable, "Pair", "X"); }, "already exists"},
      {[&] { return PICHDV("X", "", "Multi-Normal", "Covar-Mean", covariances, 2); },
       "There is another variable X-2"},
  };
  for (const auto& [request, message] : cases) {
    shown.clear();
    EXPECT_EQ(request(), Status::Failed) << message;
    EXPECT_TRUE(wasTold(message)) << shown.text();
  }
  EXPECT_EQ(counts(), before);
  EXPECT_EQ(labels("X"), "10.0 2.0 ");
}

TEST_F(VariableTest, AVariableCanBecomeAnyOtherAndLeavesNothingBehind) {
  ASSERT_EQ(PICRCV("X", "", 1), Status::Ok);
  const int variable = record("X");
  const auto before = counts();
  ASSERT_EQ(PICRCV("S", "", 1), Status::Ok);
  ASSERT_EQ(PICHDV("X", "", "Gumbel", "Alpha-B", {0.02, 150}), Status::Ok);
  FunctionFacts surface;
  ASSERT_EQ(PIGEFN("LinearSurfce", surface), Status::Ok);
  const InputValues arguments(static_cast<std::size_t>(surface.arguments), 1);
  ASSERT_EQ(PICHFV("X", "", "LinearSurfce", 1, arguments), Status::Ok) << shown.text();
  EXPECT_TRUE(ISVFOP(variable));
  ASSERT_EQ(PICHTV("X", ""), Status::Ok);
  ASSERT_EQ(PICHGV("X", "", "S"), Status::Ok);
  ASSERT_EQ(PICHCV("X", "", 5), Status::Ok);
  EXPECT_EQ(record("X"), variable);
  EXPECT_EQ(labels("X"), "5.0 ");
  EXPECT_TRUE(PIDEOB(ModelObject::Variable, {"S"}).empty());
  EXPECT_EQ(counts(), before) << shown.text();
}

TEST_F(VariableTest, FunctionOptionsBelongToTheVariable) {
  ASSERT_EQ(PIASFO(ModelObject::Function, "LinearSurfce", "Dimension", 1), Status::Ok);
  ASSERT_EQ(PICRFV("X", "", "LinearSurfce", 1, {1, 2, 3}), Status::Ok) << shown.text();
  ASSERT_EQ(PIASFO(ModelObject::Function, "LinearSurfce", "Dimension", 2), Status::Ok);
  // It stays with its own options, and so does a copy.
  EXPECT_EQ(PICHFV("X", "", "LinearSurfce", 1, {4, 5, 6}), Status::Ok) << shown.text();
  ASSERT_EQ(PICOVA("X", "Y"), Status::Ok);
  EXPECT_EQ(PICHFV("Y", "", "LinearSurfce", 1, {4, 5, 6}), Status::Ok) << shown.text();
  EXPECT_NE(PICRFV("Z", "", "LinearSurfce", 1, {1, 2, 3}), Status::Ok);
}

TEST_F(VariableTest, SensitivitiesStayWithTheirMeaning) {
  ASSERT_EQ(normal("X", 10, 2), Status::Ok);
  ASSERT_EQ(PIASSC("X", 1, true), Status::Ok);
  std::vector<bool> on;
  ASSERT_EQ(PICHDV("X", "", "Normal", "Mean-StD", {11, 2}), Status::Ok);
  ASSERT_EQ(PIFLSN("X", on), Status::Ok);
  EXPECT_EQ(on, (std::vector{true, false}));
  ASSERT_EQ(PICHDV("X", "", "Gumbel", "Mean-StD", {11, 2}), Status::Ok);
  ASSERT_EQ(PIFLSN("X", on), Status::Ok);
  EXPECT_EQ(on, (std::vector{false, false}));
  // Of a smaller matrix the second parameter is a deviation, and no longer a correlation.
  ASSERT_EQ(PICRDV("M", "", "Multi-Normal", "Cor-StD-Mean", {0, 0, 0, 1, 1, 1, 0, 0, 0}, 3),
            Status::Ok);
  ASSERT_EQ(PIASSC("M", 1, true), Status::Ok);
  ASSERT_EQ(PIASSC("M", 2, true), Status::Ok);
  ASSERT_EQ(PICHDV("M", "", "Multi-Normal", "Cor-StD-Mean", {0, 1, 1, 0, 0}, 2), Status::Ok);
  ASSERT_EQ(PIFLSN("M", on), Status::Ok);
  EXPECT_EQ(on, (std::vector{true, false, false, false, false}));
}

TEST_F(VariableTest, ReferencesFollowASmallerDimension) {
  const InputValues three{0, 0, 0, 1, 1, 1, 0, 0, 0};
  const InputValues two{0, 1, 1, 0, 0};
  const auto multiNormal = [](auto write, const InputValues& inputs, int dimension) {
    return write("M", "", "Multi-Normal", "Cor-StD-Mean", inputs, dimension);
  };
  ASSERT_EQ(multiNormal(PICRDV, three, 3), Status::Ok) << shown.text();
  ASSERT_EQ(PICRFV("F", "", "Difference", 1, {InputValue("M", 2), InputValue("M", 3)}), Status::Ok);
  ASSERT_EQ(PICRSE("E", "", InputValue("M", 3), "<", 0), Status::Ok);
  EXPECT_EQ(labels("F"), "M-2 M-3 ");
  shown.clear();
  ASSERT_EQ(multiNormal(PICHDV, two, 2), Status::Ok) << shown.text();
  EXPECT_EQ(labels("F"), "M-2 ? ");
  EXPECT_EQ(event("E"), noRecord);
  EXPECT_TRUE(wasTold("is now undefined")) << shown.text();
  ASSERT_EQ(PICHCV("M", "", 1), Status::Ok);
  EXPECT_EQ(labels("F"), "M ? ");
}

TEST_F(VariableTest, SplinesKeepTheirPointsAndChoices) {
  SplineDistribution spline{.lower = 0.0,
                            .upper = 10.0,
                            .fractiles = {1, 3, 4, 5, 6, 7, 9},
                            .probabilities = {0.02, 0.2, 0.35, 0.5, 0.65, 0.8, 0.98},
                            .weights = {},
                            .accuracy = SplineDistribution::Accuracy::Medium,
                            .unimodal = false,
                            .tails = SplineDistribution::Tails::Free};
  ASSERT_EQ(PICRSV("S", "", spline), Status::Ok) << shown.text();
  // The number of degrees of freedom: (7 + 2 + 4) / 2.
  EXPECT_EQ(get(record("S"), variableRecord.splineOptions).at(0), 6);
  SplineDistribution read;
  ASSERT_EQ(PIGESV("S", read), Status::Ok);
  EXPECT_EQ(read.fractiles, spline.fractiles);
  EXPECT_EQ(read.accuracy, spline.accuracy);
  double median = 0;
  EXPECT_TRUE(PIGEFR("S", FractileOf::Probability, 0.5, median));
  EXPECT_NEAR(median, 5, 0.1);

  // Conditions on both tails leave the points some freedom.
  const struct {
    SplineDistribution::Tails tails;
    SplineDistribution::Accuracy accuracy;
    double freedom;
  } choices[] = {{SplineDistribution::Tails::Free, SplineDistribution::Accuracy::High, 9},
                 {SplineDistribution::Tails::Vanishing, SplineDistribution::Accuracy::Low, 6},
                 {SplineDistribution::Tails::Vanishing, SplineDistribution::Accuracy::High, 11},
                 {SplineDistribution::Tails::Equal, SplineDistribution::Accuracy::Medium, 8}};
  for (const auto& choice : choices) {
    SplineDistribution bound = spline;
    bound.tails = choice.tails;
    bound.accuracy = choice.accuracy;
    ASSERT_EQ(PICHSV("S", "", bound), Status::Ok) << shown.text();
    EXPECT_EQ(get(record("S"), variableRecord.splineOptions).at(0), choice.freedom);
  }
  spline.fractiles = {1, 3, 8};
  spline.probabilities = {0.1, 0.5, 0.9};
  spline.tails = SplineDistribution::Tails::Vanishing;
  spline.accuracy = SplineDistribution::Accuracy::High;
  ASSERT_EQ(PICHSV("S", "", spline), Status::Ok) << shown.text();
  EXPECT_TRUE(PIGEFR("S", FractileOf::Probability, 0.9, median));
  EXPECT_NEAR(median, 8, 0.05);

  // A damaged model may hold choices that there aren't.
  std::vector<double> options = get(record("S"), variableRecord.splineOptions);
  std::fill(options.begin() + 1, options.end(), 7);
  ASSERT_EQ(put(record("S"), variableRecord.splineOptions, options), Status::Ok);
  ASSERT_EQ(PIGESV("S", read), Status::Ok);
  EXPECT_EQ(read.accuracy, SplineDistribution::Accuracy::High);
  EXPECT_EQ(read.tails, SplineDistribution::Tails::Equal);

  // 328 points and 11 options have room, one more has not.
  spline.fractiles.resize(329);
  spline.probabilities.resize(329);
  EXPECT_EQ(PICHSV("S", "", spline), Status::Failed);
  EXPECT_TRUE(wasTold("Only 328 is allowed")) << shown.text();
}

// ---- Values

TEST_F(VariableTest, NumbersOfConstantsCountAsNumbers) {
  ASSERT_EQ(PICRCV("C", "", 10), Status::Ok);
  ASSERT_EQ(normal("X", "C", 2), Status::Ok);
  double value = 0;
  EXPECT_TRUE(PIGEFR("X", FractileOf::Normal, 1.5, value));
  EXPECT_DOUBLE_EQ(value, 13);
  ASSERT_EQ(PICHCV("C", "", 20), Status::Ok);
  EXPECT_TRUE(PIGEFR("X", FractileOf::Normal, 1.5, value));
  EXPECT_DOUBLE_EQ(value, 23);

  EXPECT_EQ(PICHPR("X", 1, 5), Status::Failed);
  EXPECT_EQ(PICHPR("X", 3, 5), Status::Failed);
  EXPECT_EQ(PICHPR("X", 2, -1), Status::Failed);
  EXPECT_EQ(PICHPR("X", 2, 3), Status::Ok);
  EXPECT_EQ(labels("X"), "C 3.0 ");

  ASSERT_EQ(normal("Y", "X", 1), Status::Ok);
  EXPECT_FALSE(PIGEFR("Y", FractileOf::Normal, 0, value));
}

TEST_F(VariableTest, PartsAreFoundByTheirNames) {
  ASSERT_EQ(normal("X", 10, 2), Status::Ok);
  const struct {
    NameFor purpose;
    std::string text;
    bool isFound;
    InputValue value;
  } cases[] = {
      {NameFor::Coordinate, "12.5", true, 12.5},
      {NameFor::Coordinate, " x", true, "X"},
      {NameFor::Coordinate, "X-Mean", false, {}},
      {NameFor::Parameter, "x-mean", true, InputValue("X", 1)},
      {NameFor::Parameter, "12.5", false, {}},
      {NameFor::Study, "X-Stand-Dev", true, InputValue("X", 2)},
  };
  for (const auto& [purpose, text, isFound, expected] : cases) {
    InputValue value;
    EXPECT_EQ(PIDCVP(purpose, text, value), isFound) << text;
    EXPECT_EQ(value, expected) << text;
  }
}

}  // namespace
}  // namespace korvelt
