// Objects of the engine that the application makes for its analyses: variables, events and results
// named after a fatigue point or an inspection. They are protected: the engineer can use them, but
// neither change nor delete them.
//
// Routines with a status return Ok, or Failed after they have recorded an error; message lines say
// why.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/common/time_points.h"
#include "base/status.h"
#include "engine/objects/assignments.h"
#include "engine/objects/variables.h"

namespace korvelt {

// Each makes an object, or brings an existing one into line, and leaves a message line about that.

// A variable on a function, with all the options that it has.
Status CMNUFV(std::string_view name, std::string_view description, std::string_view function,
              const InputValues& arguments, const std::optional<FunctionOptions>& options = {});

// The distribution that another variable turns out to have.
Status CMNUGV(std::string_view name, std::string_view description, std::string_view source);

// The event that a variable is negative, zero (=) or positive (>).
Status CMNUSE(std::string_view event, std::string_view description, std::string_view variable,
              std::string_view relation = "<");

// The event that all of these happen.
Status updateIntersection(std::string_view event, std::string_view description,
                          const std::vector<std::string>& events);

// Deletes an object, if there is one, and leaves a message line about it.
void CMNDPD(ModelObject kind, std::string_view name);

// What the application keeps with a stored result. Failed after a message: there is no such result.
Status KRVRSD(std::string_view result, std::vector<std::string>& texts);
Status setKRVRSD(std::string_view result, const std::vector<std::string>& texts);

// ---- Parameter studies

// For an analysis that is repeated for these times of `variable`: see timePoints.
Status CMNPST(std::string_view variable, double start, double end, int count,
              Probability probability, std::vector<AssignedStudy>& studies);

}  // namespace korvelt
