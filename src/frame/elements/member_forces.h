// The forces in a member, from the results file.
#pragma once

#include <array>
#include <vector>

#include "frame/elements/element_loads.h"

namespace korvelt {

// Where a position of a member lies on its elements.
struct MemberPlace {
  int member = -1, element = 0;
  float xi = 0;  // from -1 to 1 on the element, in the direction of the member
};
MemberPlace LBMPOS(int member, float position);

// Whether the results file has the element of such a place where the member has it. The file may be
// that of another frame, with the same numbers for other elements; message lines tell it.
bool isInResultsFile(const MemberPlace& place);

// Forces of a result case in the member's axes. `mode` tells how they go together: 0 the fixed ones
// alone, 1 a wave's, 2 both, 3 the fixed ones and the wave's amplitude with their sign.
struct MemberForces {
  int mode = 0;
  SectionForces fixed{}, real{}, imaginary{};
};

// Reads them for a record of the table RES, combinations included.
Status LBGRES(const MemberPlace& place, int resultCase, MemberForces& forces);

// The forces at a phase angle of the wave.
SectionForces LBFPHA(const MemberForces& forces, double phase);

// Reads the forces that members have at a joint. Those that don't end there have none.
Status JNTFRC(int joint, int resultCase, const std::vector<int>& members,
              std::vector<MemberForces>& forces);

}  // namespace korvelt
