// The tables of a frame model. Another program writes them, KORVELT reads them. The superelements,
// load sets and result cases stand in directory 1 of the model, the tables of a superelement in the
// directory that SUP.DIR names; the routines of frame/ that read them work in the current one.
// docs/frame-files.md tells what the fields hold.
#pragma once

#include <string>

#include "database/dynamic_arrays.h"

namespace korvelt {

// Define the tables in the current directory.
void defineFrameTables();
void defineSuperelementTables();

// Test every link and count of the tables in the current directory, once when the model is opened,
// so that nobody needs to later. Return 0; 1, with message lines, when the model is damaged.
[[nodiscard]] int checkFrameTables();
[[nodiscard]] int checkSuperelementTables();

namespace frame {

inline constexpr int mostDirectories = 10;  // of a model
inline constexpr int mostHotSpots = 24;     // of a section

inline const Table superelements("SUP"), loadSets("LDS"), resultCases("RES");
inline const Table joints("JNT"), members("MEM"), positions("POS"), sections("SEC"),
    materials("MAT"), scfRules("SCF"), jointTypes("JTP");

inline const Field<std::string> superelementName("SUP.NAM");
inline const Field<int> superelementDirectory("SUP.DIR");
inline const Field<int> superelementNumber("SUP.NUM");  // in the results files
inline const Field<float> unitsPerMetre("SUP.UNI");

inline const Field<std::string> loadSetName("LDS.NAM");
inline const Field<int> loadSetFile("LDS.RIF");
inline const Field<std::string> loadSetFileName("LDS.FIL");

inline const Field<std::string> caseName("RES.NAM");
inline const Field<int> caseFile("RES.RIF");
inline const Field<int> caseNumber("RES.IRS");  // in its results file
inline const Field<int> caseType("RES.CAL");
inline const Field<int> caseComplex("RES.CPX");
inline const Field<int> basicCaseCount("RES.CNB");
inline const DynamicArray<int> basicCases("RES.CNM");
inline const DynamicArray<float> basicFactors("RES.CFC");
inline const DynamicArray<float> basicPhases("RES.CPH");

inline const Field<std::string> jointName("JNT.NAM");
inline const Field<float[]> jointPlace("JNT.XYZ");
inline const DynamicArray<int> jointMembers("JNT.MEM");

inline const Field<std::string> memberName("MEM.NAM");
inline const Field<int[]> memberJoints("MEM.JNT");
inline const Field<int[]> memberChords("MEM.CHO");  // on which each end sits
inline const Field<int[]> memberRoles("MEM.STA");
inline const Field<float[]> memberAxes("MEM.COS");                    // rows: local x, y, z
inline const DynamicArray<std::string> memberSections("MEM.SEC");     // of each element
inline const DynamicArray<std::string> memberEndSections("MEM.SE2");  // blank: not tapered
inline const Field<std::string[]> memberTexts("MEM.CBK");
inline const Field<float[]> memberReals("MEM.RBK");
inline const Field<int> memberPositions("MEM.CHK");
inline const Field<std::string[]> memberJointDefinitions("MEM.JDF");
inline const Field<int[]> memberJointTypes("MEM.JTP");
inline const Field<float[]> memberGaps("MEM.JGP");  // 7 of each end
inline const Field<int> memberMaterial("MEM.MAT");
inline const Field<float[]> memberEccentricities("MEM.ECC");
inline const Field<float[]> memberChordLengths("MEM.CLN");  // at each end; -1: from the frame
inline const DynamicArray<int> memberElements("MEM.ELE");
inline const DynamicArray<float> memberElementEnds("MEM.END");  // the last one is 1

inline const DynamicArray<float> positionValues("POS.VAL");
inline const DynamicArray<std::string> positionTexts("POS.TXT");
inline const DynamicArray<int> positionScfs("POS.SCF");
inline const DynamicArray<std::string> positionCurves("POS.SNC");

inline const Field<std::string> sectionName("SEC.NAM");
inline const Field<std::string> sectionType("SEC.TYP");
inline const Field<float[]> sectionDimensions("SEC.GEO");
inline const Field<float[]> sectionProperties("SEC.PRO");
inline const Field<int> sectionPointCount("SEC.HSN");
inline const Field<float[]> sectionPoints("SEC.HSC");
inline const Field<int[]> sectionFlags("SEC.FFL");

inline const Field<std::string> materialName("MAT.NAM");
inline const Field<float[]> materialValues("MAT.VAL");  // the first is Young's modulus

inline const Field<std::string> scfRule("SCF.RUL");
inline const Field<std::string> scfSymmetry("SCF.SYM");
inline const DynamicArray<float> scfParameters("SCF.PAR");
inline const DynamicArray<float> scfRings("SCF.RNG");  // separation, then 4 values of each ring

inline const DynamicArray<std::string> jointTypeNames("JTP.TYP");
inline const DynamicArray<float> jointTypeShares("JTP.PER");

// MEM.STA: what a member is at a joint.
namespace role {
inline constexpr int leg = -3, pile = -2, none = -1, undefined = 0, chord = 1, firstBrace = 2,
                     lastBrace = 4;
inline constexpr bool isBrace(int role) { return role >= firstBrace && role <= lastBrace; }
}  // namespace role

}  // namespace frame
}  // namespace korvelt
