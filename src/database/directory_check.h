// The check that a directory is whole: what comes from a file is trusted after this, and nothing
// that reads or writes it needs to doubt a word again.
#pragma once

#include <string>

#include "database/directory.h"

namespace korvelt {

// Looks at every block of the record space, the chains of the records, the list of deleted areas,
// the descriptions of tables and fields, the values of varying length and the key indexes. Returns
// the first thing that is wrong, in words, or nothing. All pages in use must be in memory.
std::string findDamage(Directory& directory);

}  // namespace korvelt
