// The records of variables, events and correlations with all that lies beside them in other tables.
#pragma once

#include <string_view>
#include "base/status.h"

namespace korvelt {

// New records with this name and without any definition. They fail without room.
Status createVariableRecord(std::string_view name, int& variable);
Status createEventRecord(std::string_view name, int& event);

// Delete an object with all that belongs to it. Nobody may refer to it any more.
void discardVariable(int variable);
void discardEvent(int event);
void discardCorrelation(int correlation);

// After the dimension of a variable has decreased: sees to all who refer to a coordinate that is
// gone, and tells.
void dropCoordinates(int variable);

}  // namespace korvelt
