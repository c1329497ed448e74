// Single events of a stored result, as reports write them.
#pragma once

#include <string>

#include "engine/results/result_parts.h"

namespace korvelt {

// The events count from 1. "X < 5"
std::string definitionOfEvent(const StoredPart& common, int event);

}  // namespace korvelt
