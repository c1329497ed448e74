// The model's own dictionary of the names of its tables and fields (table ID). Other programs find
// their way in a model through it, and it tells which fields are dynamic arrays.
#pragma once

#include "base/status.h"
#include "database/fields.h"

namespace korvelt {

inline constinit const struct DictionaryFields : TableDefinition {
  // Of a table, or the full name of a field.
  Field<std::string> name{*this, "KEY", kind::textKey(16, 100), ""};
  // Of the table, of the field, its dynamic kind.
  Field<int[]> numbers{*this, "TBL", kind::integers(3), ""};
} dictionary{{"ID", ""}};

// Defines its table.
void DEIDDF();

// Enters all tables and fields that it doesn't have yet; to be called after the last definition.
Status DEIDRG();

// Whether a model that was opened has a dictionary.
bool DEIDFN();

}  // namespace korvelt
