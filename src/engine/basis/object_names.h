// Names of coordinates and parameters, and the protection of objects that the application made.
#pragma once

#include <string_view>

#include "engine/basis/schema.h"

namespace korvelt {

// ---- Names such as X-1 for a coordinate and X-Mean for a parameter of the variable X. They have
// at most 25 characters; case does not matter.

enum class NamedPart { Coordinate = 1, Parameter = 2 };

// What a name is offered for, beyond its part.
enum class NameUse {
  Any = 0,
  OneDimensional = 1,  // a coordinate of anything but a constant
  Numerical = 2        // a parameter whose value is a number
};

// A coordinate or parameter of a variable, counted from 1; -1 is the only coordinate of a variable
// with one.
struct PartOfVariable {
  int variable = noRecord;
  int number = 0;
};

// Gives it a name. Returns 0, -1 without room, -3 when it has one already.
[[nodiscard]] int PDCRCN(NamedPart part, NameUse use, std::string_view name, PartOfVariable of);

// Removes its name, whatever its use.
void PDDECN(NamedPart part, PartOfVariable of);

// What a name stands for. Returns 0, or -1 when there is no such name for this use.
[[nodiscard]] int PDGECN(NamedPart part, NameUse use, std::string_view name, PartOfVariable& found);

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
