// The rows in which fatigue points and inspections are printed: what a row tells of, and the value.
// The prints of their records add theirs:
//
//   PointRows rows(table, "W1", 49);
//   rows.add("Type", "Point in Tube geometry");
//   STRPRI(rows, stressRange);
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/tables/crack_growth_models.h"
#include "app/tables/force_data.h"
#include "app/tables/geometry_functions.h"
#include "app/tables/sn_models.h"
#include "app/tables/stress_ranges.h"
#include "app/tables/weld_effects.h"
#include "base/listing/report_table.h"
#include "base/status.h"

namespace korvelt {

class PointRows {
 public:
  // The name stands in the first row. Longer values go on in the next row, between their words.
  PointRows(ReportTable& table, std::string name, int valueWidth)
      : table_(table), name_(std::move(name)), width_(static_cast<std::size_t>(valueWidth)) {}

  void add(std::string_view contents, std::string_view value);
  // The number of a parameter with its uncertainty. Nothing for noRecord.
  void addValue(std::string_view contents, int value);
  // The same where one record has several: "nu0   : 0.16   Uncertainty: None".
  void addParameter(std::string_view parameter, int value, int width = 6);

 private:
  void write(std::string_view contents, std::string_view value);

  ReportTable& table_;
  std::string name_;
  std::size_t width_;
};

// "0.16   Uncertainty: None"
std::string uncertainNumber(int value);

// ---- Whole prints of fatigue points or inspections

struct OwnerTable {
  std::string_view name, heading, owner, explanation;  // "PRTFAP" ... and of the first column
  int contentsWidth, valueWidth;
  std::string_view things;  // in messages: "Fatigue points"
};
// Prints owners one after the other. Ok, also when the user has stopped the listing; Failed after a
// recorded error.
Status printOwners(const OwnerTable& table, const std::vector<OwnerRecord>& owners,
                   void (*addRows)(PointRows& rows, OwnerRecord owner));

void addDescription(PointRows& rows, const std::string& description);
void addOwnedRecords(PointRows& rows, OwnerRecord owner);

// ---- The records of a fatigue point or an inspection; nothing when they have no type

void FSIPRI(PointRows& rows, Record<forceData>);
void STRPRI(PointRows& rows, Record<stressRanges>);
void SNMPRI(PointRows& rows, Record<snModels>);
void CGMPRI(PointRows& rows, Record<crackGrowthModels>);
void CGFPRI(PointRows& rows, Record<geometryFunctions>);
void CGWPRI(PointRows& rows, Record<weldEffects>);

}  // namespace korvelt
