#include "engine/functions/formulas.h"

#include "function_fixture.h"

namespace korvelt {
namespace {

class Formulas : public FunctionTest {
 protected:
  double valueOfFormula(const std::string& formula, const std::vector<double>& x = {3, 2}) {
    if (create("F", {{"x", ""}, {"Y1", ""}}, formula) != Status::Ok) return std::nan("");
    const double value = valueOf("F", x);
    deleteFunction(PDFIRE(ModelObject::Function, "F"));
    return value;
  }
};

TEST_F(Formulas, AreComputedByTheUsualRules) {
  const std::pair<const char*, double> rows[] = {
      {"-x**2", -9},
      {"2**3**2", 512},
      {"8/4/2", 1},
      {"8/4*2", 4},
      {"2-3+4", 3},
      {"2+3*4**2/8-1", 7},
      {"1.5E+3-2.d0", 1498},
      {"x* *2", 9},
      {"2 3 + Y 1", 25},
      {"( (x) )", 3},
      {"2.5", 2.5},
      {"(-2)**Y1*0-(-2)**x", 8},
      {"0**0", 1},
      {"Difference(Sqrt(x*12), -y1)*2", 16},
      {"Inv_Normal(0.5, 7, 1)", 7},
      {"LinearSurfce(Dimension=1, 1, 2, x)", 7},
      {"LinearSurfce(1, 2, x DIMENSION='1')", 7},
      {"LinearSurfce(1, 2, x, 4, 5)", 1 + 2 * 4 + 3 * 5},
  };
  for (const auto& [formula, value] : rows)
    EXPECT_DOUBLE_EQ(valueOfFormula(formula), value) << formula << shown.text();
  // Long names of arguments are cut, and go on being understood.
  EXPECT_EQ(create("G", {{"YieldStrength", ""}}, "2*YieldStrength"), Status::Ok) << shown.text();
}

TEST_F(Formulas, AreRefusedWithTheReason) {
  const std::pair<std::string, const char*> rows[] = {
      {"", "Blank string: No formula defined"},
      {"-", "Operator has no operand"},
      {"x*", "Cannot end a formula with an operator"},
      {"2 x", "A name cannot be preceded by a number"},
      {"(x)(Y1)", "A left parenthesis cannot be preceded by a right parenthesis"},
      {"2*-x", "Operator - cannot be preceded by an operator"},
      {"x.5", "A number cannot be preceded by a name"},
      {"z+1", "Unrecognised name"},
      {"x(2)", "Not the name of an existing one dimensional function"},
      {"Sequence(x, Y1)", "Vector functions are not permitted"},
      {"Difference(x)", "Illegal number of arguments: 1 for function: Difference"},
      {"Difference()", "corresponding to right parenthesis is"},
      {"LinearSurfce(x OPT=1, Y1)", "Option is not recognised"},
      {"LinearSurfce(x Dimension=1, Y1)", "A name cannot be preceded by a name"},
      {"LinearSurfce(Dimension=0, x)", "Illegal options for function"},
      {"LinearSurfce(Dimension=1", "A function option value cannot end a formula"},
      {"Sqrt(x Dimension=1)", "has no function options"},
      {"(x, Y1)", "Separator does not separate function arguments"},
      {"2E+", "Illegal number"},
      {"12345678901234567", "Too long number"},
      {"x ? 1", "Illegal character: ?"},
      {std::string(10000, '('), "Unmatched left parenthesis"},
  };
  for (const auto& [formula, reason] : rows) {
    shown.clear();
    EXPECT_EQ(create("F", {{"x", ""}, {"Y1", ""}}, formula), Status::Failed) << formula;
    std::string text = shown.text();
    EXPECT_NE(text.find(reason), std::string::npos) << formula << text;
  }
  EXPECT_EQ(DSNREC(formulaRecord), 0);
  EXPECT_EQ(create("F", {{"1x", ""}}, "2"), Status::Failed);
  EXPECT_EQ(create("F", {{"x", ""}, {"X", ""}}, "x"), Status::Failed);
  EXPECT_EQ(create("Sqrt", {{"x", ""}}, "x"), Status::Failed);
}

TEST_F(Formulas, FailuresNameTheFunctionAndItsArguments) {
  EXPECT_TRUE(std::isnan(valueOfFormula("x/(Y1-2)")));
  const std::string text = shown.text();
  for (const char* part : {"Error: Function (SYMBOLIC) F.  Variable: V.", "x: 3.0", "Y1: 2.0",
                           "Division by zero attempted"})
    EXPECT_NE(text.find(part), std::string::npos) << text;
}

TEST_F(Formulas, CallEachOtherWithoutCircles) {
  ASSERT_EQ(create("G", {{"x", ""}}, "x*x"), Status::Ok);
  ASSERT_EQ(create("F", {{"x", ""}}, "G(x)+G(2)"), Status::Ok);
  EXPECT_DOUBLE_EQ(valueOf("F", {3}), 13);

  EXPECT_EQ(PICHSF({{"G", "", {{"x", ""}}}, {"F(x)"}}), Status::Failed);
  EXPECT_NE(shown.text().find("Circular definition: function G calls itself"), std::string::npos);
  EXPECT_DOUBLE_EQ(valueOf("F", {3}), 13);

  // After a change, old callers are refused instead of reading arguments that nobody gave.
  ASSERT_EQ(PICHSF({{"G", "new", {{"x", ""}, {"y", ""}}}, {"x", "+y"}}), Status::Ok);
  EXPECT_TRUE(std::isnan(valueOf("F", {3})));
  EXPECT_DOUBLE_EQ(valueOf("G", {3, 4}), 7);
  FormulaFunction read;
  ASSERT_EQ(PIGESF("g", read), Status::Ok);
  EXPECT_EQ(read.description, "new");
  EXPECT_EQ(read.lines, (std::vector<std::string>{"x", "+y"}));
  EXPECT_EQ(read.arguments[1].name, "y");

  deleteFunction(PDFIRE(ModelObject::Function, "G"));
  EXPECT_TRUE(std::isnan(valueOf("F", {3})));
}

TEST_F(Formulas, CallAtMostTwentyDeep) {
  ASSERT_EQ(create("F1", {{"x", ""}}, "x+1"), Status::Ok);
  for (int i = 2; i <= 21; ++i)
    ASSERT_EQ(create("F" + std::to_string(i), {{"x", ""}}, "F" + std::to_string(i - 1) + "(x)"),
              Status::Ok);
  EXPECT_DOUBLE_EQ(valueOf("F20", {1}), 2);
  EXPECT_TRUE(std::isnan(valueOf("F21", {1})));
  ASSERT_EQ(create("Both", {{"x", ""}}, "F11(x)+F20(x)"), Status::Ok);
  EXPECT_TRUE(std::isnan(valueOf("Both", {1})));
}

// Reading and binding take no longer when every function is called twice.
TEST_F(Formulas, MayCallAFunctionOften) {
  ASSERT_EQ(create("F1", {{"x", ""}}, "x"), Status::Ok);
  for (int i = 2; i <= 16; ++i) {
    const std::string below = "F" + std::to_string(i - 1);
    ASSERT_EQ(create("F" + std::to_string(i), {{"x", ""}}, below + "(x)+" + below + "(x)"),
              Status::Ok);
  }
  EXPECT_DOUBLE_EQ(valueOf("F16", {1}), 1 << 15);
}

TEST_F(Formulas, CannotCallWhatHasLostItsDefinition) {
  ASSERT_EQ(create("G", {{"x", ""}}, "x"), Status::Ok);
  DERECD(definitionOf(formulaKind, PDFIRE(ModelObject::Function, "G")));
  EXPECT_EQ(create("F", {{"x", ""}}, "G(x)"), Status::Failed);
  EXPECT_NE(shown.text().find("The definition of function G does not exist."), std::string::npos);
}

// Whatever a damaged model holds, reading it ends with a message or a sound formula.
TEST_F(Formulas, DamagedCodeIsRefused) {
  ASSERT_EQ(create("G", {{"x", ""}}, "x"), Status::Ok);
  ASSERT_EQ(create("F", {{"x", ""}, {"y", ""}}, "LinearSurfce(Dimension=1, 1.5, x, y)*G(x)-y**2"),
            Status::Ok);
  const int definition = definitionOf(formulaKind, PDFIRE(ModelObject::Function, "F"));
  const std::vector<int> integers = get(definition, formulaRecord.integers);
  int refused = 0;
  for (std::size_t i = 0; i < integers.size(); ++i) {
    for (const int wrong : {-7, 0, 3, 1000000, 2147483647}) {
      std::vector<int> damaged = integers;
      damaged[i] = wrong;
      ASSERT_EQ(put(definition, formulaRecord.integers, damaged), Status::Ok);
      CompiledFormula formula;
      if (DBSYMF(definition, formula)) {  // then its operands can be read
        for (const auto& [token, count, first, result] : formula.operations) {
          EXPECT_GE(std::min(first, count + 1), 1);
          EXPECT_LE(count, static_cast<int>(formula.operands.size()) - first + 1);
        }
      }
      shown.clear();
      if (std::isnan(valueOf("F", {2, 1}))) {
        EXPECT_FALSE(shown.empty());
        ++refused;
      }
    }
  }
  EXPECT_GT(refused, 100);
  ASSERT_EQ(put(definition, formulaRecord.integers,
                std::vector<int>(integers.begin(), integers.begin() + 30)),
            Status::Ok);
  EXPECT_TRUE(std::isnan(valueOf("F", {2, 1})));
}

}  // namespace
}  // namespace korvelt
