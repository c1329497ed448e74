#include "base/numbers.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <random>

#include "base/number_fields.h"

namespace korvelt {
namespace {

constexpr double infinity = std::numeric_limits<double>::infinity();

TEST(Numbers, UsualFormOfRealNumbers) {
  const struct {
    double value;
    int digits, width;
    const char* text;
  } cases[] = {
      {2.5, 0, 30, "2.5"},
      {2.5, 0, 10, "2.5"},
      {2.5, 0, 3, "2.5"},
      {1.0 / 3, 0, 30, "0.33333333333"},
      {-1.0 / 3, 0, 10, "-0.3333333"},
      {100, 0, 30, "100.0"},
      {0.001, 0, 30, "1.0E-03"},
      {12345678.9, 0, 30, "12345678.9"},
      {1.23456789E-5, 0, 30, "1.23456789E-05"},
      {456.7, 3, 30, "457."},
      {999.96, 3, 30, "1.0E+03"},
      {1.2345E-120, 0, 30, "1.2345E-120"},
      {-1.2345E-120, 0, 9, "-1.2E-120"},
      {1E-20, 0, 30, "1.0E-20"},
      {0, 0, 30, "0.0"},
      {-2.75, 0, 30, "-2.75"},
      {0.1, 0, 30, "0.1"},
      {123456789, 0, 6, "1.E+08"},
      {123456789, 0, 5, "*****"},
      {infinity, 0, 30, "Infinity"},
      {-infinity, 0, 30, "-Infinity"},
      {std::nan(""), 0, 30, "NaN"},
  };
  for (const auto& c : cases) EXPECT_EQ(CSDBLT(c.value, c.digits, c.width), c.text) << c.value;

  EXPECT_EQ(CSREAT(0.1F), "0.1");
  EXPECT_EQ(CSREAT(2.0E7F, 0, 10), "2.0E+07");
  EXPECT_EQ(CSREAT(-1.0F / 3), "-0.333333");
}

TEST(Numbers, UsualFormReadsBackAndFits) {
  std::mt19937_64 random(1);
  std::uniform_real_distribution<double> mantissa(-1, 1), power(-320, 308);
  for (int i = 0; i < 2000; ++i) {
    const double value = mantissa(random) * std::pow(10.0, std::floor(power(random)));
    double back = 0;
    ASSERT_TRUE(CSTDBL(CSDBLT(value, 17), back)) << value;
    ASSERT_EQ(back, value);
    for (int width = 8; width < 20; ++width) {
      const std::string text = CSDBLT(value, 0, width);
      ASSERT_LE(static_cast<int>(text.size()), width);
      ASSERT_EQ(text.find('*'), std::string::npos) << value << " in " << width;
    }
  }
}

TEST(Numbers, FieldsOfFixedWidth) {
  EXPECT_EQ(integerField(999999, 6), "999999");
  EXPECT_EQ(integerField(-1000, 4), "****");
  EXPECT_EQ(integerField(7, 4), "   7");
  EXPECT_EQ(zeroFilledField(-42, 6), "-00042");
  std::string text = "unit $$$$.";
  UTINTF(text, 6, 9, 12);
  EXPECT_EQ(text, "unit   12.");
  UTINTF(text, 6, 9, 12345);
  EXPECT_EQ(text, "unit ****.");

  EXPECT_EQ(fixedField(99999.99, 8, 2), "99999.99");
  EXPECT_EQ(fixedField(100000, 8, 2), "100000.0");
  EXPECT_EQ(fixedField(46624, 6, 4), "46624.");
  EXPECT_EQ(fixedField(-1234567, 7, 1), "-1.E+06");
  EXPECT_EQ(fixedField(0.25, 5, 4), ".2500");
  EXPECT_EQ(fixedField(-0.25, 7, 4), "-0.2500");
  EXPECT_EQ(fixedField(-0.001, 6, 2), "  0.00");
  EXPECT_EQ(fixedField(12.7, 5, 0), "  13.");
  EXPECT_EQ(fixedField(0.2, 1, 0), "*");
  EXPECT_EQ(fixedField(1E308, 10, 2), "1.000E+308");
  EXPECT_EQ(fixedField(1000, 4, 2), "****");
  EXPECT_EQ(fixedField(infinity, 5, 2), "  Inf");

  EXPECT_EQ(exponentField(12345.6, 10, 3), " 1.235E+04");
  EXPECT_EQ(exponentField(-9.9996, 10, 3), "-1.000E+01");
  EXPECT_EQ(exponentField(0, 10, 3), " 0.000E+00");
  EXPECT_EQ(exponentField(1.5E-120, 10, 3), " 1.500-120");
  EXPECT_EQ(exponentField(1.5E-120, 10, 3, {.exponentDigits = 2}), "**********");
  EXPECT_EQ(exponentField(12345.6, 10, 3, {.leadingDigits = 0, .letter = 'D'}), " 0.123D+05");
  EXPECT_EQ(exponentField(12345.6, 11, 3, {.leadingDigits = 2}), "  12.35E+03");
  EXPECT_EQ(exponentField(12345.6, 8, 3), "********");

  EXPECT_EQ(generalField(12.345, 12, 4), "   12.35    ");
  EXPECT_EQ(generalField(0, 10, 3), "  0.00    ");
  EXPECT_EQ(generalField(2.5, 3, 1), "***");
  EXPECT_EQ(generalField(0.05, 10, 3), " 5.000E-02");
  EXPECT_EQ(generalField(0.05, 10, 3, {.leadingDigits = 0}), " 0.500E-01");
}

TEST(Numbers, TextsFromFilesAndCode) {
  const struct {
    const char* text;
    bool isNumber;
    double value;
  } cases[] = {
      {"1.5D3", true, 1500},   {" 1 000.5e-1 ", true, 100.05},
      {"+.5", true, 0.5},      {"1.5+3", true, 1500},
      {"", true, 0},           {"ABC", false, 7},
      {"1.5\xE9-3", false, 7}, {"1E", false, 7},
      {"1E999", false, 7},     {"1E-400", true, 0},
      {"+-1", false, 7},       {"-12", true, -12},
  };
  for (const auto& c : cases) {
    double value = 7;
    EXPECT_EQ(CSTDBL(c.text, value), c.isNumber) << c.text;
    EXPECT_EQ(value, c.value) << c.text;
  }

  int number = 7;
  EXPECT_FALSE(CSTINT("3.5", number));
  EXPECT_FALSE(CSTINT("1E10", number));
  EXPECT_FALSE(CSTINT("ABC", number));
  EXPECT_EQ(number, 7);
  EXPECT_TRUE(CSTINT("2147483647", number));
  EXPECT_EQ(number, 2147483647);
}

TEST(Numbers, TypedTextsAreReadStrictly) {
  double value = 7;
  for (const char* bad : {"", " ", " 1", "12abc", "1 2", "0x10", "nan", "-inf", "1e999", "-", "."})
    EXPECT_FALSE(CsToDbl(bad, value)) << bad;
  EXPECT_EQ(value, 7);
  EXPECT_TRUE(CsToDbl("1.5D3 \t", value));
  EXPECT_EQ(value, 1500);

  int number = 0;
  EXPECT_TRUE(CsToInt("1e3", number));
  EXPECT_EQ(number, 1000);
  EXPECT_FALSE(CsToInt("2147483647", number));
  EXPECT_FALSE(CsToInt("1.5", number));
  float real = 0;
  EXPECT_FALSE(CsToReal("1e39", real));
  EXPECT_TRUE(CsToReal("0.1", real));
  EXPECT_EQ(real, 0.1F);
}

TEST(Numbers, DialogFormFollowsTheDigitSettings) {
  EXPECT_EQ(CsFromDble(2.5), "2.5");
  EXPECT_EQ(CsFromDble(100), "100.0");
  EXPECT_EQ(CsFromDble(1.5e20), "1.5e+20");
  EXPECT_EQ(CsFromDble(1e20), "1.0e+20");
  EXPECT_EQ(CsFromDble(0.1), "0.1");
  EXPECT_EQ(CsFromReal(1.0F / 3), "0.333333");
  CsFmtDble(3);
  EXPECT_EQ(CsFromDble(1234.5), "1.23e+03");
  CsFmtDble(1000);
  EXPECT_EQ(CsFromDble(-0.1).substr(0, 20), "-0.10000000000000000");
  CsFmtDble(0);
  EXPECT_EQ(CsFromDble(1.0 / 3), "0.33333333333333");
}

TEST(Numbers, FloatsKeepTheirDecimalValue) {
  EXPECT_EQ(GRR2DP(0.1F), 0.1);
  EXPECT_EQ(GRR2DP(1.0F / 3), 0.3333333);
  EXPECT_EQ(GRR2DP(-2.5e-30F), -2.5e-30);
  EXPECT_EQ(GRR2DP(0), 0);
  EXPECT_EQ(GRR2DP(std::numeric_limits<float>::infinity()),
            std::numeric_limits<double>::infinity());
  EXPECT_TRUE(std::isnan(GRR2DP(std::nanf(""))));
}

}  // namespace
}  // namespace korvelt
