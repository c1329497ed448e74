#include "app/tables/calibrations.h"

#include "app/parameters/service_life.h"
#include "base/messages.h"
#include "database/dynamic_arrays.h"
#include "database/settings.h"

namespace korvelt {
namespace {

constexpr FieldDescription fields[] = {
    typeField("Type of Crack growth calibration"),
    ownerField(),
    {"PNM", DynamicKind::Texts, "Parameter names used in the calibration"},
    {"EPS", kind::doubleReal, "Step convergence criterion used"},
    {"EPD", kind::doubleReal, "Distance convergence criterion used"},
    {"TIM", DynamicKind::DoubleReals, "Time points used"},
    {"SNB", DynamicKind::DoubleReals, "SN Reliability indices"},
    {"CCI", DynamicKind::Integers, "Iteration results"}};

constexpr TypeName types[] = {{"None", "No calibration performed"},
                              {"Sensitivity", "MIRUSK sensitivity analysis used"}};

const DynamicArray<std::string> namesField("CGC.PNM");
const DynamicArray<double> timesField("CGC.TIM"), snBetasField("CGC.SNB");
const DynamicArray<int> stepsField("CGC.CCI");
const Field<double> stepLimitField("CGC.EPS"), distanceLimitField("CGC.EPD");

void releaseCalibration(int record) {
  for (const int step : get(record, stepsField)) DERECD(step);
}

constexpr TableDescription description{.key = "CGC",
                                       .name = "Crack growth calibration",
                                       .record = "Crack Growth Calibration record",
                                       .fields = fields,
                                       .types = types,
                                       .release = releaseCalibration};

// ---- Its steps

constexpr FieldDescription stepFields[] = {
    {"PAR", DynamicKind::DoubleReals, "Parameter values used in the calibration"},
    {"EPS", kind::doubleReal, "Step convergence criterion achieved"},
    {"EPD", kind::doubleReal, "Distance convergence criterion achieved"},
    {"CGB", DynamicKind::DoubleReals, "CG Reliability indices"}};

constexpr TableDescription stepDescription{.key = "CCI",
                                           .name = "CG calibration data",
                                           .record = "Crack Growth Calibration iteration record",
                                           .fields = stepFields};

const AppTable steps(stepDescription);
const Table stepTable("CCI");
const DynamicArray<double> parametersField("CCI.PAR"), betasField("CCI.CGB");
const Field<double> stepField("CCI.EPS"), distanceField("CCI.EPD");

constexpr double noBeta = -101, lowestBeta = -100;

constexpr std::string_view timesKey = "CGC TIME POINTS";

}  // namespace

const AppTable calibrations(description);

int CGCNEW(int owner, const Calibration& calibration, int& record) {
  int earlier = calibrations.of(owner);
  if (calibrations.remove(earlier) != 0 ||
      calibrations.create(owner, CalibrationType::Sensitivity, record) != 0) {
    return 1;
  }
  put(record, stepLimitField, calibration.limits.step, distanceLimitField,
      calibration.limits.distance);
  if (put(record, namesField, calibration.parameters) == 0 &&
      put(record, timesField, calibration.times) == 0 &&
      put(record, snBetasField, calibration.snBetas) == 0) {
    return 0;
  }
  (void)calibrations.remove(record);
  return failed("CGCNEW");
}

Calibration calibrationOf(int record) {
  return {.parameters = get(record, namesField),
          .times = get(record, timesField),
          .snBetas = get(record, snBetasField),
          .limits = {get(record, stepLimitField), get(record, distanceLimitField)}};
}

int CGCITR(int record, const CalibrationStep& step) {
  int made;
  if (DERECN(stepTable, made) != 0) return failed("CGCITR");
  std::vector<double> betas;
  for (const std::optional<double>& beta : step.betas) betas.push_back(beta.value_or(noBeta));
  put(made, stepField, step.reached.step, distanceField, step.reached.distance);
  if (put(made, parametersField, step.parameters) == 0 && put(made, betasField, betas) == 0 &&
      append(record, stepsField, std::span(&made, 1)) == 0) {
    return 0;
  }
  DERECD(made);
  return failed("CGCITR");
}

std::vector<CalibrationStep> calibrationSteps(int record) {
  std::vector<CalibrationStep> all;
  for (const int each : get(record, stepsField)) {
    CalibrationStep& step = all.emplace_back();
    step.parameters = get(each, parametersField);
    step.reached = {get(each, stepField), get(each, distanceField)};
    for (const double beta : get(each, betasField)) {
      step.betas.push_back(beta > lowestBeta ? std::optional(beta) : std::nullopt);
    }
  }
  return all;
}

CalibrationSettings calibrationSettings() {
  CalibrationSettings settings{.times = DAGEDA(timesKey),
                               .mostSteps = DAGEIC("CGC MAX ITER"),
                               .limits = {DAGEDC("CGC STEP EPS"), DAGEDC("CGC DIST EPS")},
                               .updates = DAGEIC("CGC AUTO UPD") == 1};
  ServiceLife life;
  if (settings.times.empty() && CMNLIF(life) == 0) {
    const double years = life.end - life.start;
    settings.times = {life.start + 0.2 * years, life.start + 0.5 * years, life.end};
  }
  return settings;
}

int setCalibrationSettings(const CalibrationSettings& settings) {
  DACHIC("CGC MAX ITER", settings.mostSteps);
  DACHDC("CGC STEP EPS", settings.limits.step);
  DACHDC("CGC DIST EPS", settings.limits.distance);
  DACHIC("CGC AUTO UPD", settings.updates ? 1 : 0);
  DADEDA(timesKey);
  return DAPUDA(timesKey, settings.times) == 0 ? 0 : 1;
}

void defineCalibrations() {
  calibrations.define();
  steps.define();
}

int CGCINI() {
  const bool installed = DAINIC("CGC MAX ITER", 10) == 0 && DAINDC("CGC DIST EPS", 0.3) == 0 &&
                         DAINDC("CGC STEP EPS", 0.001) == 0 && DAINIC("CGC AUTO UPD", 1) == 0;
  return installed ? calibrations.install() : 1;
}

}  // namespace korvelt
