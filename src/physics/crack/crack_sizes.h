// Between which sizes a crack grows.
#pragma once

#include <initializer_list>

#include "base/status.h"
#include "physics/crack/crack_growth.h"
#include "physics/crack/shang_shape.h"

namespace korvelt {

struct CrackSizes {
  double depth = 0;  // of a crack through the plate: its size
  double halfLength = 0;
};

// The depths are nominal ones: they never stop growing. A Shang crack that is through the wall, and
// fails by its length, grows in length only; its nominal depth grows on in proportion to that.
struct CrackSpan {
  CrackSizes start, end;
  CrackSizes largest;  // that the plate has room for, in the shape of the start
};

// The initial and the final sizes of the crack, each as given or as it follows from the other one
// by the crack's shape. The end stays inside the plate. A failure leaves in the message buffer
// why a size can't be derived.
Status findCrackSpan(const CrackPath& path, CrackSpan& span);

// Fails, with a line in the message buffer, when cracks cannot have these sizes.
Status checkSizes(std::initializer_list<double> sizes);

// The crack of the Shang model that starts there.
ShangCrack shangCrack(const CrackPath& path, const CrackSizes& start);

}  // namespace korvelt
