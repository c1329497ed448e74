// The rows in which fatigue points and inspections are printed: what a row tells of, and the value.
// The prints of their records add theirs:
//
//   PointRows rows("W1");
//   rows.add("Type", "Point in Tube geometry");
//   STRPRI(rows, stressRange);
//
// Nothing more is printed after an error, or when the user has stopped the listing.
#pragma once

#include <string>
#include <string_view>

namespace korvelt {

class PointRows {
 public:
  // The name stands in the first row.
  explicit PointRows(std::string name) : name_(std::move(name)) {}

  void add(std::string_view contents, std::string_view value);
  // The number of a parameter with its uncertainty. Nothing for noRecord.
  void addValue(std::string_view contents, int value);
  // The same where one record has several: "nu0   : 0.16   Uncertainty: None".
  void addParameter(std::string_view parameter, int value, int width = 6);

  bool ended() const { return ended_; }

 private:
  std::string name_;
  bool ended_ = false;
};

// "0.16   Uncertainty: None"
std::string uncertainNumber(int value);

// ---- The records of a fatigue point or an inspection; nothing when they have no type

void FSIPRI(PointRows& rows, int forceData);
void STRPRI(PointRows& rows, int stressRange);
void SNMPRI(PointRows& rows, int snModel);
void CGMPRI(PointRows& rows, int crackGrowthModel);
void CGFPRI(PointRows& rows, int geometryFunction);
void CGWPRI(PointRows& rows, int weldEffect);

}  // namespace korvelt
