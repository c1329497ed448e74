#include "frame/model/tables.h"

#include "database/tables.h"

namespace korvelt {

void defineFrameTables() {
  DSTAB("SUP", "Superelement");
  DSFLD("SUP.NAM", kind::textKey(16, 100), "Name");
  DSFLD("SUP.DIR", kind::integer, "Directory of its tables");
  DSFLD("SUP.NUM", kind::integer, "Number in the results files");
  DSFLD("SUP.UNI", kind::real, "Length units per metre");

  DSTAB("LDS", "Load set");
  DSFLD("LDS.NAM", kind::textKey(16, 100), "Name");
  DSFLD("LDS.RIF", kind::integer, "Results file index");
  DSFLD("LDS.FIL", kind::text(72), "Results file, beside the model");

  DSTAB("RES", "Result case");
  DSFLD("RES.NAM", kind::textKey(8, 100), "Name");
  DSFLD("RES.RIF", kind::integer, "Results file index");
  DSFLD("RES.IRS", kind::integer, "Number in the results file");
  DSFLD("RES.CAL", kind::integer, "Calculation type");
  DSFLD("RES.CPX", kind::integer, "Complex kind");
  DSFLD("RES.CNB", kind::integer, "Number of basic cases");
  DEDYFL("RES.CNM", DynamicKind::Integers, "Basic cases");
  DEDYFL("RES.CFC", DynamicKind::Reals, "Factors of the basic cases");
  DEDYFL("RES.CPH", DynamicKind::Reals, "Phases of the basic cases");
}

void defineSuperelementTables() {
  DSTAB("JNT", "Joint");
  DSFLD("JNT.NAM", kind::textKey(8, 100), "Name");
  DSFLD("JNT.XYZ", kind::reals(3), "Coordinates");
  DEDYFL("JNT.MEM", DynamicKind::Integers, "Members");

  DSTAB("MEM", "Member");
  DSFLD("MEM.NAM", kind::textKey(8, 100), "Name");
  DSFLD("MEM.JNT", kind::records(2), "End joints");
  DSFLD("MEM.CHO", kind::records(2), "Chord at each end");
  DSFLD("MEM.STA", kind::integers(2), "Role at each end");
  DSFLD("MEM.COS", kind::reals(9), "Direction cosines of the local axes");
  DEDYFL("MEM.SEC", DynamicKind::Texts, "Section of each element");
  DEDYFL("MEM.SE2", DynamicKind::Texts, "Section at end 2 of each tapered element");
  DSFLD("MEM.CBK", kind::texts(6, 21), "Texts of the buckling data");
  DSFLD("MEM.RBK", kind::reals(7), "Numbers of the buckling data");
  DSFLD("MEM.CHK", kind::record, "Check positions");
  DSFLD("MEM.JDF", kind::texts(2, 8), "Joint definition at each end");
  DSFLD("MEM.JTP", kind::records(2), "Joint type at each end");
  DSFLD("MEM.JGP", kind::reals(14), "Gap values of each end");
  DSFLD("MEM.MAT", kind::record, "Material");
  DSFLD("MEM.ECC", kind::reals(6), "Eccentricity of each end");
  DSFLD("MEM.CLN", kind::reals(2), "Given chord length at each end");
  DEDYFL("MEM.ELE", DynamicKind::Integers, "Elements");
  DEDYFL("MEM.END", DynamicKind::Reals, "Relative end of each element");

  DSTAB("POS", "Check positions");
  DEDYFL("POS.VAL", DynamicKind::Reals, "Relative positions");
  DEDYFL("POS.TXT", DynamicKind::Texts, "Texts");
  DEDYFL("POS.SCF", DynamicKind::Integers, "SCF rules");
  DEDYFL("POS.SNC", DynamicKind::Texts, "SN curves");

  DSTAB("SEC", "Section");
  DSFLD("SEC.NAM", kind::textKey(8, 100), "Name");
  DSFLD("SEC.TYP", kind::text(8), "Type");
  DSFLD("SEC.GEO", kind::reals(20), "Dimensions");
  DSFLD("SEC.PRO", kind::reals(20), "Properties");
  DSFLD("SEC.HSN", kind::integer, "Number of stress points");
  DSFLD("SEC.HSC", kind::reals(48), "Coordinates of the stress points");
  DSFLD("SEC.FFL", kind::integers(24), "Fatigue flags of the stress points");

  DSTAB("MAT", "Material");
  DSFLD("MAT.NAM", kind::textKey(8, 100), "Name");
  DSFLD("MAT.VAL", kind::reals(20), "Values");

  DSTAB("SCF", "SCF rule");
  DSFLD("SCF.RUL", kind::text(16), "Rule");
  DSFLD("SCF.SYM", kind::text(16), "Symmetry");
  DEDYFL("SCF.PAR", DynamicKind::Reals, "Parameters");
  DEDYFL("SCF.RNG", DynamicKind::Reals, "Ring separation and dimensions");

  DSTAB("JTP", "Joint type");
  DEDYFL("JTP.TYP", DynamicKind::Texts, "Types");
  DEDYFL("JTP.PER", DynamicKind::Reals, "Percentages");
}

}  // namespace korvelt
