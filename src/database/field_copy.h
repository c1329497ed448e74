#pragma once

#include "base/status.h"
#include "database/handles.h"

namespace korvelt {

// Copies what a field holds to another field, in the same record or in any other: a number to a
// number, an array of any kind to an array of any kind, and always to the same type of number. A
// dynamic array takes any length; other arrays refuse what is longer than they are. An empty source
// leaves everything as it is. Texts are not copied.
Status DEFCOP(int fromRecord, const FieldHandle& fromField, int toRecord,
              const FieldHandle& toField);

}  // namespace korvelt
