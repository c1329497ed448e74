// The tables of a frame model. Another program writes them, KORVELT reads them. The superelements,
// load sets and result cases stand in directory 1 of the model, the tables of a superelement in the
// directory that SUP.DIR names; the routines of frame/ that read them work in the current one.
// docs/frame-files.md tells what the fields hold.
#pragma once

#include <string>

#include "base/status.h"
#include "database/dynamic_arrays.h"

namespace korvelt {

// Define the tables in the current directory.
void defineFrameTables();
void defineSuperelementTables();

// Test every link and count of the tables in the current directory, once when the model is opened,
// so that nobody needs to later.
Status checkFrameTables();
Status checkSuperelementTables();

namespace frame {

inline constexpr int mostDirectories = 10;  // of a model
inline constexpr int mostHotSpots = 24;     // of a section

inline constinit const struct SuperelementFields : TableDefinition {
  Field<std::string> name{*this, "NAM", kind::textKey(16, 100), "Name"};
  Field<int> directory{*this, "DIR", "Directory of its tables"};
  Field<int> number{*this, "NUM", "Number in the results files"};
  Field<float> unitsPerMetre{*this, "UNI", "Length units per metre"};
} superelements{{"SUP", "Superelement"}};

inline constinit const struct LoadSetFields : TableDefinition {
  Field<std::string> name{*this, "NAM", kind::textKey(16, 100), "Name"};
  Field<int> file{*this, "RIF", "Results file index"};
  Field<std::string> fileName{*this, "FIL", kind::text(72), "Results file, beside the model"};
} loadSets{{"LDS", "Load set"}};

inline constinit const struct ResultCaseFields : TableDefinition {
  Field<std::string> name{*this, "NAM", kind::textKey(8, 100), "Name"};
  Field<int> file{*this, "RIF", "Results file index"};
  Field<int> number{*this, "IRS", "Number in the results file"};
  Field<int> type{*this, "CAL", "Calculation type"};
  Field<int> complex{*this, "CPX", "Complex kind"};
  Field<int> basicCount{*this, "CNB", "Number of basic cases"};
  DynamicArray<int> basicCases{*this, "CNM", "Basic cases"};
  DynamicArray<float> basicFactors{*this, "CFC", "Factors of the basic cases"};
  DynamicArray<float> basicPhases{*this, "CPH", "Phases of the basic cases"};
} resultCases{{"RES", "Result case"}};

inline constinit const struct JointFields : TableDefinition {
  Field<std::string> name{*this, "NAM", kind::textKey(8, 100), "Name"};
  Field<float[]> place{*this, "XYZ", kind::reals(3), "Coordinates"};
  DynamicArray<int> members{*this, "MEM", "Members"};
} joints{{"JNT", "Joint"}};

inline constinit const struct MemberFields : TableDefinition {
  Field<std::string> name{*this, "NAM", kind::textKey(8, 100), "Name"};
  Field<int[]> joints{*this, "JNT", kind::records(2), "End joints"};
  Field<int[]> chords{*this, "CHO", kind::records(2), "Chord at each end"};
  Field<int[]> roles{*this, "STA", kind::integers(2), "Role at each end"};
  // Rows: local x, y, z.
  Field<float[]> axes{*this, "COS", kind::reals(9), "Direction cosines of the local axes"};
  DynamicArray<std::string> sections{*this, "SEC", "Section of each element"};
  // Blank: not tapered.
  DynamicArray<std::string> endSections{*this, "SE2", "Section at end 2 of each tapered element"};
  Field<std::string[]> texts{*this, "CBK", kind::texts(6, 21), "Texts of the buckling data"};
  Field<float[]> reals{*this, "RBK", kind::reals(7), "Numbers of the buckling data"};
  Field<int> positions{*this, "CHK", kind::record, "Check positions"};
  Field<std::string[]> jointDefinitions{*this, "JDF", kind::texts(2, 8),
                                        "Joint definition at each end"};
  Field<int[]> jointTypes{*this, "JTP", kind::records(2), "Joint type at each end"};
  Field<float[]> gaps{*this, "JGP", kind::reals(14), "Gap values of each end"};  // 7 of each end
  Field<int> material{*this, "MAT", kind::record, "Material"};
  Field<float[]> eccentricities{*this, "ECC", kind::reals(6), "Eccentricity of each end"};
  // -1: from the frame.
  Field<float[]> chordLengths{*this, "CLN", kind::reals(2), "Given chord length at each end"};
  DynamicArray<int> elements{*this, "ELE", "Elements"};
  // The last one is 1.
  DynamicArray<float> elementEnds{*this, "END", "Relative end of each element"};
} members{{"MEM", "Member"}};

inline constinit const struct PositionFields : TableDefinition {
  DynamicArray<float> values{*this, "VAL", "Relative positions"};
  DynamicArray<std::string> texts{*this, "TXT", "Texts"};
  DynamicArray<int> scfs{*this, "SCF", "SCF rules"};
  DynamicArray<std::string> curves{*this, "SNC", "SN curves"};
} positions{{"POS", "Check positions"}};

inline constinit const struct SectionFields : TableDefinition {
  Field<std::string> name{*this, "NAM", kind::textKey(8, 100), "Name"};
  Field<std::string> type{*this, "TYP", kind::text(8), "Type"};
  Field<float[]> dimensions{*this, "GEO", kind::reals(20), "Dimensions"};
  Field<float[]> properties{*this, "PRO", kind::reals(20), "Properties"};
  Field<int> pointCount{*this, "HSN", "Number of stress points"};
  Field<float[]> points{*this, "HSC", kind::reals(48), "Coordinates of the stress points"};
  Field<int[]> flags{*this, "FFL", kind::integers(24), "Fatigue flags of the stress points"};
} sections{{"SEC", "Section"}};

inline constinit const struct MaterialFields : TableDefinition {
  Field<std::string> name{*this, "NAM", kind::textKey(8, 100), "Name"};
  Field<float[]> values{*this, "VAL", kind::reals(20), "Values"};  // the first is Young's modulus
} materials{{"MAT", "Material"}};

inline constinit const struct ScfRuleFields : TableDefinition {
  Field<std::string> rule{*this, "RUL", kind::text(16), "Rule"};
  Field<std::string> symmetry{*this, "SYM", kind::text(16), "Symmetry"};
  DynamicArray<float> parameters{*this, "PAR", "Parameters"};
  // Separation, then 4 values of each ring.
  DynamicArray<float> rings{*this, "RNG", "Ring separation and dimensions"};
} scfRules{{"SCF", "SCF rule"}};

inline constinit const struct JointTypeFields : TableDefinition {
  DynamicArray<std::string> names{*this, "TYP", "Types"};
  DynamicArray<float> shares{*this, "PER", "Percentages"};
} jointTypes{{"JTP", "Joint type"}};

// MEM.STA: what a member is at a joint.
namespace role {
inline constexpr int leg = -3, pile = -2, none = -1, undefined = 0, chord = 1, firstBrace = 2,
                     lastBrace = 4;
inline constexpr bool isBrace(int role) { return role >= firstBrace && role <= lastBrace; }
}  // namespace role

}  // namespace frame
}  // namespace korvelt
