// How a dynamic array lies in the model: its record keeps six integers, and the values lie in
// records of the table VAR, the pieces of the array, chained one after another. A piece of numbers
// keeps the length that it was created with; a piece of texts holds one text.
#pragma once

#include "database/field_kind.h"
#include "database/records.h"

namespace korvelt {

struct ArrayChain {
  int kind;              // a DynamicKind
  int first = noRecord;  // piece
  int table = 0;         // of the pieces
  int field = 0;         // that holds the values in them
  int count = 0;         // of all values
  int last = noRecord;   // piece
};

// What a record keeps of an array; an empty chain when the record is older than the field.
ArrayChain readChain(int record, const FieldHandle& array);

inline constinit const struct ArrayPieceFields : TableDefinition {
  Field<int> next{*this, "POINT", kind::record, ""};
  Field<int[]> integers{*this, "INT", kind::varyingIntegers, ""};
  Field<float[]> reals{*this, "REA", kind::varyingReals, ""};
  Field<double[]> doubleReals{*this, "DBL", kind::varyingDoubleReals, ""};
  Field<std::string> text{*this, "CHR", kind::varyingText, ""};

  // The one of these fields that holds values of this kind.
  const FieldHandle& valuesOf(DynamicKind kind) const;
} pieces{{"VAR", ""}};

}  // namespace korvelt
