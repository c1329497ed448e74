// Functions that the engineer defines: formulas, integrals and response surfaces. Each has a
// functionRecord, like any function, and a record of its kind, its definition.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/basis/schema.h"
#include "engine/functions/function.h"

namespace korvelt {

// What all kinds have in common. A name has at most 12 characters, a description 80.
struct FunctionHeading {
  std::string name, description;
  std::vector<FunctionLabel> arguments;
};

// Where a kind keeps it.
struct DefinedKind {
  int subLibrary;
  std::string_view library;        // the name of this sub-library
  std::string_view title, record;  // in messages
  int derivatives;                 // as in FunctionShape
  const Table& table;
  const Field<int>& self;
  const Field<std::string>&key, &name, &description;
  const Field<int>&arguments, &nameLength, &descriptionLength;
  const DynamicArray<std::string>&argumentNames, &argumentDescriptions;
  const Field<int>& fromFunction;  // refers from the function to the definition
};
extern const DefinedKind formulaKind, integralKind, surfaceKind;

// The kind of a function; nullptr: it is one of the library.
const DefinedKind* definedKind(int subLibrary);

// The function with this number in a sub-library of any kind, or noRecord.
int functionWith(int subLibrary, int number);

// Its definition; noRecord: that is gone.
int definitionOf(const DefinedKind& kind, int function);

FunctionHeading headingOf(const DefinedKind& kind, int definition);

// ---- Making and changing. They fail where there is such a function, or there is none to be
// changed, and without room.

Status checkNewFunction(std::string_view name);
Status createFunction(const DefinedKind& kind, const FunctionHeading& heading, int& function,
                      int& definition);
enum class FindTo { Read, Change };
Status findFunction(const DefinedKind& kind, std::string_view name, FindTo purpose, int& function,
                    int& definition);
Status writeHeading(const DefinedKind& kind, const FunctionHeading& heading, int function,
                    int definition);

// Deletes a function of any kind with all its records.
void deleteFunction(int function);

// ---- Names of arguments: a letter, then letters, digits and "_"

// Texts of the messages that differ from kind to kind.
struct ArgumentNameTexts {
  std::string_view illegalCharacter = "Illegal argument name: ";
  std::string_view blankInside = ". Blanks are illegal inside names.";
};

// The names in capitals and without blanks. Fails at the first one that is illegal.
Status checkArgumentNames(std::span<const FunctionLabel> arguments, std::vector<std::string>& names,
                          const ArgumentNameTexts& texts = {});

}  // namespace korvelt
