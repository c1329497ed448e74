// From what the model says of the sea to the life of a brace in it.
#include "envfatigue/data/wave_climate.h"

#include <gtest/gtest.h>

#include "base/messages.h"
#include "engine/engine_model.h"
#include "envfatigue/data/environment.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/data/transfer_functions.h"
#include "envfatigue/data/wave_directions.h"
#include "envfatigue/data/wave_statistics.h"
#include "physics/sea/long_term.h"

namespace korvelt {
namespace {

class WaveClimateOfModel : public EngineTest {
 protected:
  WaveClimateOfModel() : EngineTest(defineSeaTables) {
    EXPECT_EQ(EFDINI(), Status::Ok);
    EXPECT_EQ(provideOnlyShape(functionType::piersonMoskowitz), Status::Ok);
    const std::complex<double> forces[][5] = {{3e5, {4e5, 1e5}, {2e5, 2e5}, {0, 1e5}, {0, 2e4}},
                                              {2e5, {3e5, 1e5}, {2e5, 1e5}, {0, 8e4}, {0, 1e4}},
                                              {5e4, 1e5, {1e5, 5e4}, {0, 4e4}, {0, 1e4}}};
    std::vector<TransferPoint> points;
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 5; ++j)
        points.push_back({angles[i], std::array{0.3, 0.6, 0.9, 1.4, 2.5}[j], forces[i][j]});
    EXPECT_EQ(EFCTRU("AXIAL", "", 70, points), Status::Ok);
    for (int i = 0; i < 3; ++i)
      EXPECT_EQ(setEFGFDR(angles[i], {"", std::array{0.5, 0.3, 0.2}[i], "SITE"}), Status::Ok);
    writeDiagram("PDPM1", "NONE");
  }

  static void writeDiagram(const std::string& shape, const std::string& spreading) {
    EXPECT_EQ(writeWaveStatistics("SITE", {.type = "SCATTER",
                                           .parameters = {4, 4, 1},
                                           .cells = {{1.5, 5.5, 0.5, shape, spreading},
                                                     {3, 7, 0.35, shape, spreading},
                                                     {5, 8.5, 0.13, shape, spreading},
                                                     {8, 10.5, 0.02, shape, spreading}}}),
              Status::Ok);
  }

  static double lifeOfBrace() {
    StressTransfer transfer{.coefficientFactors = {1.146e-5}, .linearisations = {{}}};
    auto& responses = transfer.linearisations[0].responses.emplace_back();
    for (const double angle : angles)
      EXPECT_EQ(EFGTRD("AXIAL", angle, 0, responses.emplace_back()), Status::Ok);
    WaveClimate climate;
    EXPECT_EQ(readWaveClimate(EFGFDL(), site, climate), Status::Ok);
    LongTermStress sea;
    EXPECT_EQ(sea.load(climate, transfer), Status::Ok);
    SnCurve curve;
    EXPECT_EQ(snCurve({.count = 4, .m0 = 3, .logK0 = 12.164, .logN0 = 7, .m1 = 5}, 32, curve),
              Status::Ok);
    FatigueDamage damage;
    double years = 0;
    EXPECT_EQ(sea.LSVLTF({.waves = {{}}, .coefficients = {3.2}}, curve, damage), Status::Ok);
    EXPECT_EQ(LSVSNT(1, damage, years), Status::Ok);
    return years;
  }

  static constexpr double angles[] = {0, 45, 90};
  static inline const UsedStatistics site[] = {{"SITE"}};
};

TEST_F(WaveClimateOfModel, GivesTheLifeOfABrace) {
  EXPECT_NEAR(lifeOfBrace(), 24.5704, 0.0005 * 24.57);

  ASSERT_EQ(setEFTFUN("PEAK", {.type = "WAV-SHA-JONSWAP", .parameters = {1, 3.3, 0.07, 0.09}}),
            Status::Ok);
  ASSERT_EQ(setEFTFUN("COS2", {.type = "WAV-SPR-COS", .parameters = {2}}), Status::Ok);
  writeDiagram("PEAK", "COS2");
  EXPECT_NEAR(lifeOfBrace(), 27.958, 0.003 * 27.96);
}

TEST_F(WaveClimateOfModel, NamesWhatIsMissing) {
  WaveClimate climate;
  const auto refusal = [&](std::span<const UsedStatistics> used) {
    EXPECT_EQ(readWaveClimate(EFGFDL(), used, climate), Status::Failed);
    MSGUSE(Level::Warning);
    const std::string text = shown.back().text;
    shown.clear();
    return text;
  };
  EXPECT_NE(refusal({}).find("Probabilistic variables not found"), std::string::npos);
  writeDiagram("LOST", "NONE");
  EXPECT_NE(refusal(site).find("shape with name: LOST"), std::string::npos);
  ASSERT_EQ(setEFGFDR(45, {"", 0.3, "GONE"}), Status::Ok);
  writeDiagram("PDPM1", "NONE");
  EXPECT_NE(refusal(site).find("Wave statistics: GONE does not exist."), std::string::npos);
  ASSERT_EQ(setEFGFDR(45, {"", 0, "GONE"}), Status::Ok);
  EXPECT_EQ(readWaveClimate(EFGFDL(), site, climate), Status::Ok) << "no waves come from there";

  writeDiagram("PDPM1", "LOST");
  EXPECT_EQ(readWaveClimate(EFGFDL(), site, climate), Status::Ok);
  EXPECT_NE(shown.text().find("Long crested sea is assumed."), std::string::npos);
}

}  // namespace
}  // namespace korvelt
