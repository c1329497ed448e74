#pragma once

#include <string_view>

#include "database/field_kind.h"

namespace korvelt {

// Tables and their fields in the current directory, defined at every opening of a model. A table
// that is declared with its fields (TableDefinition in handles.h) does that by itself:
//
//   DSTAB("FAP", "Fatigue point");
//   DSFLD("FAP.NAM", kind::textKey(16, 100), "Name");
//   DSFLD("FAP.LIF", kind::real, "Design life");
//   DEDYFL("FAP.SEC", DynamicKind::Integers, "Sections");
//
// What a model has already is compared and kept. What does not fit is reported and counted, and
// DSDIRU, called after all definitions, then refuses the model.
//
// Names have at most 16 characters, descriptions 72. A new field may be added to an old table; its
// old records read as blank there and refuse to store. Keys, and fields of tables with varying
// lengths, can only be added while the table is empty.

enum class NewRecords { Cleared = 21, AsTheyCome = -2 };

// Starts the definition of a table, or of the comparison with the one that is there.
void DSTAB(std::string_view name, std::string_view description,
           NewRecords newRecords = NewRecords::Cleared);

// Defines the next field of this table. Its name is the table's, a point, and its own.
void DSFLD(std::string_view name, const FieldKind& kind, std::string_view description);

// Defines a dynamic array in this table.
void DEDYFL(std::string_view name, DynamicKind kind, std::string_view description);

// The number of a code that the database goes by ("JPUT" is 1), 0 for an unknown name.
int DSCODE(std::string_view name);

}  // namespace korvelt
