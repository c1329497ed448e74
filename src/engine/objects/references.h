// Who refers to a variable or an event. There are many more objects than references to any one of
// them, so an index in memory leads from an object to all that refer to it: deleting or changing
// one walks no table.
#pragma once

#include <compare>
#include <vector>

#include "engine/basis/schema.h"

namespace korvelt {

// All places where records name other objects by their addresses. (Parameter studies, and the keys
// of settings, name variables by their names.) What stands there is told by one table in
// references.cpp.
enum class ReferencePlace {
  Value,         // a valueRecord, whatever its owner uses it for
  Correlation,   // either side of a correlationRecord
  Conditioning,  // the next ones belong to a variableRecord
  SimulationDensity,
  TimeDerivative,
  DeterministicPoint,  // the point at which the variable is evaluated
  StepUpdate,          // either side of a stepUpdateRecord
  StartOfEvent,        // an eventStartRecord
  Increment            // an incrementRecord
};

struct Reference {
  ReferencePlace place;
  int record;
  auto operator<=>(const Reference&) const = default;
};

// To be called by everybody who makes a record refer to an object, once that is written. There is
// nothing to tell when a record ceases to do so.
void noteReference(ReferencePlace place, int record, int object);

// The records that refer to an object now, by place and address.
std::vector<Reference> referencesTo(int object);
std::vector<int> referencesTo(int object, ReferencePlace place);  // only of this place

// Whether such a reference still holds, after other things have been deleted.
bool refersTo(const Reference& reference, int object);

}  // namespace korvelt
