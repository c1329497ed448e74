#include <gtest/gtest.h>

#include <cmath>

#include "base/messages.h"
#include "physics/sections/section.h"

namespace korvelt {
namespace {

// Words 2 to 17 of the property record.
struct KnownSection {
  std::string_view type;
  SectionDimensions dimensions;
  std::array<double, 16> record;
};

// Computed apart from the program, type by type.
const KnownSection known[] = {
    {"GUSYI",
     {1, 0.02, 0.4, 0.25, 0.03, 0.5, 0.2, 0.04, 1, 0.9},
     {0.0506, 1.8421333e-05, 0.0085066712, 0.00065412461, 0.00074185375, 0.00046053333, 0.014849331,
      0.0022394253, 0.022765814, 0.01588149, -0.0063401051, -0.13609502, 0.0096414181, 0.002011293,
      0.29209486, 0.42713439}},
    {"GUSYI",
     {1, 0.02, 0.5, 0.25, 0.02, 0.5, 0.3, 0.02, 1, 1},
     {0.0392, 5.088e-06, 0.0062772267, 0.00043592912, -0.000245, 0.0002544, 0.012554453,
      0.0015176218, 0.012563272, 0.017427059, -0.031502106, -0.0111478, 0.007204, 0.0013879477,
      0.2127551, 0.5}},
    {"GPIPE",
     {0, 1, 0.05, 1, 1},
     {0.14922565, 0.033762304, 0.016881152, 0.016881152, 0, 0.067524607, 0.033762304, 0.033762304,
      0.074750488, 0.074750488, 0, 0, 0.022583333, 0.022583333, 0, 0}},
    {"GBARM",
     {0.3, 0.2, 0.1, 1, 0.9},
     {0.045, 0.00023709761, 0.000325, 9.375e-05, 0, 0.001687519, 0.00195, 0.0009375, 0.032142857,
      0.02764125, 0, 0.018733333, 0.0016460905, 0.000875, 0.05, 0.16666667}},
    {"GBARM",
     {0.3, 0.3, 0.3, 1, 1},
     {0.09, 0.0011421, 0.000675, 0.000675, 0, 0.005616, 0.0045, 0.0045, 0.06, 0.06, 0, 0, 0.003375,
      0.003375, 0.15, 0.15}},
    {"GLSECR",
     {0.2, 0.012, 0.15, 0.015, 1, 1, 0, 0.01},
     {0.0044914602, 2.7601443e-07, 1.7548643e-05, 9.5657372e-06, -7.7101651e-06, 1.4269678e-05,
      0.00012262457, 8.7387801e-05, 0.0015966627, 0.0017137262, -0.034536928, -0.049391298,
      0.0001228806, 8.986623e-05, 0.040536928, 0.056891298}},
    {"GLSEC",
     {0.2, 0.015, 0.15, 0.012, 1, 1, 1, 0},
     {0.00462, 2.9367008e-07, 1.9314453e-05, 8.4338328e-06, 7.4162338e-06, 1.829416e-05,
      0.000145264, 7.2579505e-05, 0.001249203, 0.0021850612, 0.026298701, -0.061038961,
      0.00013258978, 8.1016451e-05, 0.1162013, 0.067038961}},
    {"GIORHR",
     {1, 0.015, 0.4, 0.03, 0.5, 0.025, 1, 1},
     {0.038675, 9.4474792e-06, 0.0068474567, 0.00042068245, 0, 0.00031491597, 0.013479391,
      0.0016827298, 0.016434914, 0.013462418, 0, -0.10939648, 0.0076295247, 0.0014078281, 0.25,
      0.49200549}},
    {"GIORH",
     {1, 0.02, 0.4, 0.02, 0.4, 0.02, 1, 1},
     {0.0352, 4.6293333e-06, 0.0053166933, 0.00021397333, 0, 0.00023146667, 0.010633387,
      0.0010698667, 0.010093082, 0.01708449, 0, 0, 0.006224, 0.000848, 0.2, 0.5}},
    {"GCHANR",
     {0.3, 0.01, 0.1, 0.015, 1, 1, 0, 0},
     {0.0057, 3.528e-07, 7.73775e-05, 5.4001316e-06, 0, 2.352e-05, 0.00051585, 7.5721402e-05,
      0.0021235522, 0.0025380074, -0.059309211, 0, 0.000304875, 7.6289127e-05, 0.028684211, 0.15}},
    {"GCHAN",
     {0.3, 0.012, 0.1, 0.012, 1, 1, 0, 1},
     {0.005712, 2.562048e-07, 7.0819776e-05, 4.7338751e-06, 0, 2.13504e-05, 0.00047213184,
      6.2689866e-05, 0.0016603815, 0.0029604454, 0.049533519, 0, 0.000287064, 6.8425842e-05,
      0.075512605, 0.15}},
    {"GBOX",
     {1, 0.02, 0.03, 0.04, 0.6, 1, 0.8},
     {0.0792, 0.0096142432, 0.012364704, 0.00438976, 0, 0.026539228, 0.023203595, 0.014632533,
      0.035964794, 0.027516177, 0, 0.033549784, 0.01437956, 0.008544, 0.3, 0.53287879}},
};

SectionProperties propertiesOf(std::string_view type, const SectionDimensions& dimensions) {
  SectionProperties properties;
  EXPECT_EQ(SCTPRO(type, dimensions, properties), Status::Ok) << type;
  return properties;
}

StressSection sectionOf(std::string_view type, const SectionDimensions& dimensions) {
  return {std::string(type), dimensions, propertiesOf(type, dimensions),
          stressPoints(type, dimensions)};
}

StressFactors factorsOf(const StressSection& section, int point) {
  StressFactors factors;
  EXPECT_EQ(FTSDRV(section, 1, point, factors), Status::Ok) << section.type;
  return factors;
}

}  // namespace

TEST(Sections, Properties) {
  for (const auto& [type, dimensions, expected] : known) {
    const SectionProperties properties = propertiesOf(type, dimensions);
    const std::array<double, 20> record = properties.record();
    EXPECT_EQ(record[0], 0);
    for (std::size_t i = 0; i < expected.size(); ++i)
      EXPECT_NEAR(record[i + 1], expected[i], 1e-7 * std::abs(expected[i]) + 1e-15)
          << type << " word " << i + 2;
    EXPECT_EQ(SectionProperties::fromRecord(record).record(), record);
  }
}

TEST(Sections, StressOfAPipeAndABox) {
  const StressSection pipe = sectionOf("GPIPE", {0, 1, 0.05, 1, 1});
  const StressFactors at45 = factorsOf(pipe, 4);
  // Tension 1e6 with the moments 2e5 and 1e5.
  EXPECT_NEAR(1e6 * at45.axial + 2e5 * at45.momentY + 1e5 * at45.momentZ, 418157.65, 0.01);

  const StressSection box = sectionOf("GBOX", {1, 0.02, 0.03, 0.04, 0.6});
  EXPECT_NEAR(factorsOf(box, 5).momentY, -36.161094, 1e-6);
  EXPECT_NEAR(factorsOf(box, 5).momentZ, 0, 1e-12);
}

// Flanges that stand off to opposite sides: bending about y also bends about z.
TEST(Sections, StressOfAnUnsymmetricalSection) {
  const StressSection section = sectionOf("GUSYI", {1, 0.02, 0.5, 0.5, 0.03, 0.5, 0, 0.03, 1, 1});
  EXPECT_NEAR(factorsOf(section, 1).momentY, 77, 0.5);
  EXPECT_NEAR(factorsOf(section, 2).momentY, -154, 0.5);
}

// Every point of the layouts has a stress; those of the outside too, though they are stored
// rounded.
TEST(Sections, EveryStressPointLiesOnTheSection) {
  for (const auto& [type, dimensions, record] : known) {
    if (type == "GLSEC" || type == "GCHAN") continue;  // no factors
    StressSection section = sectionOf(type, dimensions);
    for (const bool outside : {false, true}) {
      section.points = stressPoints(type, dimensions, outside);
      for (SectionPoint& p : section.points) p = {static_cast<float>(p.y), static_cast<float>(p.z)};
      const int count = static_cast<int>(section.points.size());
      for (int i = 1; i <= count; ++i) EXPECT_GT(factorsOf(section, i).axial, 0) << type << i;
      EXPECT_EQ(factorsOf(section, count + 1).axial, 0) << type;
    }
  }
  StressSection box = sectionOf("GBOX", {1, 0.02, 0.03, 0.04, 0.6});
  box.points[0] = {0, 0};  // in the hollow
  EXPECT_EQ(factorsOf(box, 1).axial, 0);
}

TEST(Sections, RefusesOtherTypes) {
  SectionProperties properties;
  properties.area = 7;
  EXPECT_EQ(SCTPRO("GBEAMG", {}, properties), Status::Ok);
  EXPECT_EQ(SCTPRO("GNONE", {}, properties), Status::Failed);
  EXPECT_EQ(MSGGET(), "S/R SCTPRO called with illegal section type GNONE");
  EXPECT_EQ(SCTPRO("GBOX", {}, properties), Status::Failed);
  EXPECT_EQ(SCTPRO("GPIPE", {0, 500, 300}, properties), Status::Failed);
  EXPECT_EQ(SCTPRO("GIORHR", {100, 10, 200, 60, 200, 60}, properties), Status::Failed);
  EXPECT_EQ(properties.area, 7);
  MSGCLR();

  StressFactors factors;
  EXPECT_EQ(FTSDRV({"GCHAN"}, 3, 1, factors), Status::Failed);
  EXPECT_EQ(MSGGET(), "Force to stress transformation is not available");
  MSGCLR();
  EXPECT_EQ(FTSDRV({"GLSECR", {0.2, 0.012, 0.15, 0.015, 1, 1, 1}}, 3, 1, factors), Status::Failed);
  MSGCLR();
}

}  // namespace korvelt
