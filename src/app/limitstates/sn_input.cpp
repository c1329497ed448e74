#include "app/limitstates/sn_input.h"

#include <algorithm>

namespace korvelt {

void LSISNM(Inputs& in, MinerSum minerSum, SnInput& sn) {
  in.group({"SN analysis data", "SNM"});
  sn.count = std::clamp(in.integerOption("SN-Narg", 3), 3, 6);
  constexpr int on = 2;
  sn.corrected = in.menuOption("SN-ThiCor", {"Off", "On"}, 1) == on;

  if (minerSum == MinerSum::Given)
    in.argument(sn.minerSum, {"MinerSum", "Critical damage, Miner sum", "MinerSum"});
  in.argument(sn.m0,
              {"m0", "First slope in SN curve", "m0", positive("M0 must be positive. It is")});
  in.argument(sn.logK0, {"logK0", "Log10 cycles for stress level 1 at first slope"});
  in.argument(sn.logN0, {"LogN0", "Log10 cycles at first slope change", "lN0"});
  if (sn.count >= 4) {
    in.argument(sn.m1,
                {"m1", "Second slope of SN curve", "m1", positive("M1 must be positive. It is")});
  }
  if (sn.count >= 5) in.argument(sn.logN1, {"logN1", "Log10 cycles at second slope change", "lN1"});
  if (sn.count >= 6) {
    in.argument(sn.m2,
                {"m2", "Third slope of SN curve", "m2", positive("M2 must be positive. It is")});
  }
  if (!sn.corrected) return;
  in.argument(sn.thickness.reference,
              {"RefThick", "Reference thickness", "",
               positive("The reference thickness must be positive. It is")});
  in.argument(sn.thickness.cutoff, {"CutoffThick", "Cutoff thickness", "",
                                    positive("The cutoff thickness must be positive. It is")});
  in.argument(sn.thickness.exponent,
              {"Exponent", "Exponent in thickness correction", "",
               positive("The thickness correction exponent must be positive. It is")});
  in.argument(sn.thicknessFactor,
              {"ThickCorFac", "Thickness correction factor", "ThFac",
               positive("The thickness correction factor must be positive. It is")});
}

}  // namespace korvelt
