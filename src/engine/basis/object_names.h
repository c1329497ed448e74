// Names of coordinates and parameters, and the protection of objects that the application made.
#pragma once

#include <string>
#include <string_view>

#include "base/status.h"
#include "engine/basis/schema.h"

namespace korvelt {

// ---- Names such as X-1 for a coordinate and X-Mean for a parameter of the variable X. They have
// at most 25 characters; case does not matter.

enum class NamedPart { Coordinate = 1, Parameter = 2 };

// What is known of a name beside its part.
enum class NameMark {
  None = 0,
  OneDimensional = 1,  // of coordinates, but not those of constants
  Numerical = 2        // of parameters whose value is a number
};

// A coordinate or parameter of a variable, counted from 1; -1 is the only coordinate of a variable
// with one.
struct PartOfVariable {
  int variable = noRecord;
  int number = 0;
  bool operator==(const PartOfVariable&) const = default;
};

// Gives it a name. Fails without room, or when it has one already.
Status PDCRCN(NamedPart part, NameMark mark, std::string_view name, PartOfVariable of);

// The name that it has, and its mark. False: it has none.
bool readPartName(NamedPart part, PartOfVariable of, std::string& name, NameMark& mark);

// Removes its name, whatever its mark.
void PDDECN(NamedPart part, PartOfVariable of);

// The variable has a new name: puts it in place of the old one at the beginning of this part's
// name, if the part has one.
void renamePart(NamedPart part, PartOfVariable of, std::string_view oldName,
                std::string_view newName);

// What a name can stand for.
enum class NameFor {
  Coordinate,
  Parameter,
  Study  // what a parameter study can vary: a constant, or a parameter that is a number
};

// The part that has this name. False: there is none.
[[nodiscard]] bool PDGECN(NameFor purpose, std::string_view name, PartOfVariable& found);

// ---- Protection: the engine's dialogs neither change nor rename nor delete a protected object.
// The routines themselves do not ask.

// Protects a record; PDDEWP ends that, and must be called for every object that is deleted.
void PDCRWP(int record);
void PDDEWP(int record);

// False while the protection as a whole is switched off.
bool isProtected(int record);

// The switch, on at the start of the program.
void switchProtection(bool on);
bool protectionIsOn();

}  // namespace korvelt
