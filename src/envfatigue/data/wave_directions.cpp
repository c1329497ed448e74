#include "envfatigue/data/wave_directions.h"

#include <cmath>

#include "database/dynamic_arrays.h"
#include "database/searches.h"
#include "database/tables.h"
#include "envfatigue/data/reals.h"
#include "numerics/angles.h"

namespace korvelt {
namespace {

const Table directions("FWD");
const Field<int> keyField("FWD.DIR");
const Field<std::string> textField("FWD.TXT"), statisticsField("FWD.STA");
const Field<float> angleField("FWD.ANG"), probabilityField("FWD.PRB");
const Field<float[]> frequenciesField("FWD.OMG");
const Field<int[]> casesField("FWD.RES");

const Field<int> singleWaveKey("DWD.DIR");
const Field<float> singleWaveAngle("DWD.ANG");
const Field<std::string> distributionField("DWD.DIS");
const Field<float[]> heightsField("DWD.HGT"), occurrencesField("DWD.OCC");

// Keys ascend with the angle from -360 degrees on.
int keyOf(double angle) { return static_cast<int>(std::lround((360 + angle) * 100)); }

// The record of a direction, which may have been entered as 225 or as -135 degrees.
int find(double angle) {
  const double nearest = std::remainder(angle, 360);
  for (const double same : {angle, nearest, nearest + 360, nearest - 360}) {
    const int record = DSKEYI(keyField, keyOf(same));
    if (record != noRecord) return record;
  }
  return noRecord;
}

int createRecord(double angle, int frequencies, int& record) {
  if (DERECV(directions, {{frequenciesField, frequencies}, {casesField, frequencies}}, record) !=
      0) {
    return -1;
  }
  put(record, keyField, keyOf(angle), angleField, static_cast<float>(angle / degreesPerRadian));
  return 0;
}

std::vector<double> anglesOf(const char* table, const Field<int>& key, const Field<float>& angle) {
  std::vector<double> angles;
  for (int position = 1; position <= DSNREC(Table(table)); ++position) {
    const double degrees = get(DSADIX(key, position), angle) * degreesPerRadian;
    angles.push_back(std::round(degrees * 100) / 100 + 0.0);  // no negative zero
  }
  return angles;
}

}  // namespace

void EFTBFD() {
  DSTAB("FWD", "Frequency wave direction table name is FWD");
  DSFLD("FWD.DIR", kind::integerKey(100), "Frequency wave direction (JIKEY)");
  DSFLD("FWD.TXT", kind::text(72), "Frequency wave direction text (JCVAF)");
  DSFLD("FWD.ANG", kind::real, "Frequency wave direction angle (JRVAR)");
  DSFLD("FWD.PRB", kind::real, "Frequency wave direction probability (JRVAR)");
  DSFLD("FWD.STA", kind::text(8), "Wave statistics (JCVAF)");
  DSFLD("FWD.OMG", kind::varyingReals, "List of angular frequencies (JRARV)");
  DSFLD("FWD.RES", kind::varyingIntegers, "List of result cases (JIARV)");
}

void EFTBDW() {
  DSTAB("DWD", "Deterministic wave direction table name is DWD");
  DSFLD("DWD.DIR", kind::integerKey(100), "Deterministic wave direction as integer (JIKEY)");
  DSFLD("DWD.TXT", kind::text(72), "Deterministic wave direction TEXT (JCVAF)");
  DSFLD("DWD.ANG", kind::real, "Deterministic wave direction angle (JRVAR)");
  DSFLD("DWD.DIS", kind::text(72), "Distribution of wave heights (JCVAF)");
  DSFLD("DWD.HGT", kind::varyingReals, "Deterministic wave height(s) (JRARV)");
  DSFLD("DWD.PER", kind::varyingReals, "Deterministic wave period(s) (JRARV)");
  DSFLD("DWD.OCC", kind::varyingReals, "Occurrences <= each wave height (JRARV)");
  DSFLD("DWD.NST", kind::varyingIntegers, "Number of result cases for each wave height (JIARV)");
  DSFLD("DWD.RES", kind::varyingIntegers, "List of result cases (JIARV)");
  DSFLD("DWD.DAF", kind::varyingReals, "DAF for each wave height (JRARV)");
}

std::vector<double> EFGFDL() { return anglesOf("FWD", keyField, angleField); }
std::vector<double> EFGDDL() { return anglesOf("DWD", singleWaveKey, singleWaveAngle); }

bool sameWaveDirection(double angle, double other, double tolerance) {
  return std::abs(std::remainder(angle - other, 360)) <= tolerance;
}

int EFGFDR(double angle, WaveDirectionData& direction) {
  const int record = find(angle);
  if (record == noRecord) return -1;
  direction = {.text = get(record, textField),
               .probability = GRR2DP(get(record, probabilityField)),
               .statistics = get(record, statisticsField)};
  return 0;
}

int setEFGFDR(double angle, const WaveDirectionData& direction) {
  int record = find(angle);
  if (record == noRecord && createRecord(angle, 1, record) != 0) return -1;
  put(record, textField, direction.text, probabilityField,
      static_cast<float>(direction.probability), statisticsField, direction.statistics);
  return 0;
}

int enterWaveDirection(double angle) { return find(angle) == noRecord ? setEFGFDR(angle, {}) : 0; }

int createWaveDirection(double angle, std::span<const float> frequencies,
                        std::span<const int> cases) {
  int record = noRecord;
  if (createRecord(angle, static_cast<int>(cases.size()), record) != 0) return -1;
  put(record, frequenciesField, frequencies, casesField, cases);
  return setEFGFDR(angle, {});
}

std::vector<ComputedDirection> computedDirections() {
  std::vector<ComputedDirection> computed;
  for (const double angle : EFGFDL()) {
    const int record = DSKEYI(keyField, keyOf(angle));
    if (record == noRecord) continue;
    ComputedDirection direction{angle, get(record, frequenciesField), get(record, casesField)};
    // Directions that a person entered have no result case.
    if (direction.cases.empty() || direction.cases.front() <= 0) continue;
    direction.frequencies.resize(direction.cases.size());
    computed.push_back(std::move(direction));
  }
  return computed;
}

int readSingleWaves(double angle, SingleWaves& waves) {
  const int record = DSKEYI(singleWaveKey, keyOf(angle));
  if (record == noRecord) return -1;
  waves = {get(record, distributionField), asDoubles(get(record, heightsField)),
           asDoubles(get(record, occurrencesField))};
  return 0;
}

int writeSingleWaves(double angle, const SingleWaves& waves) {
  const int record = DSKEYI(singleWaveKey, keyOf(angle));
  if (record == noRecord) return -1;
  put(record, distributionField, waves.distribution, occurrencesField, asReals(waves.occurrences));
  return 0;
}

}  // namespace korvelt
