// The model's own dictionary of the names of its tables and fields (table ID). Other programs find
// their way in a model through it, and it tells which fields are dynamic arrays.
#pragma once

namespace korvelt {

// Defines its table.
void DEIDDF();

// Enters all tables and fields that it doesn't have yet; to be called after the last definition.
[[nodiscard]] int DEIDRG();

// Whether a model that was opened has a dictionary: 0, or -1 when it is missing.
[[nodiscard]] int DEIDFN();

}  // namespace korvelt
