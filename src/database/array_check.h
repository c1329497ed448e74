#pragma once

#include <string>

#include "database/directory.h"

namespace korvelt {

// Learns from the dictionary of a directory that comes from a file which of its fields are dynamic
// arrays, and looks whether every array holds what its record says, in pieces of its own. Returns
// the first thing that is wrong, in words, or nothing. findDamage must have found nothing.
std::string findArrayDamage(Directory& directory);

}  // namespace korvelt
