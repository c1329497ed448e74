#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "database/records.h"

namespace korvelt {

// Names of fatigue points, inspections, plans and the like. A name has a type, which tells what is
// named, and an owner: the record that it names. For the database a name is a record as well.
//
//   const int name = DENAME(NameAction::Create, "Joint 12", "FAP*");
//   if (name == noRecord) ...                    // there is one already
//   setDENOWN(name, point);
//
//   const int point = DENOWN(DENAME(NameAction::Find, "joint 12", "FAP*"));
//   const std::string text = DENAME(nameOf(point)).text;
//
// Names have up to 32 characters, without regard to case, types up to 16, with regard to it. Where
// names are looked for, both may be patterns: "*" stands for any characters, "&" for one; "*" alone
// and a blank text stand for all.

// Defines the table of names where the current directory lacks it.
void DENMDF();

enum class NameAction {
  Create,  // the new name; noRecord when one with this name and type exists, or without room
  Find,    // the first name that matches
  Next,    // the one after `name` that matches
  Count    // how many match
};
int DENAME(NameAction action, std::string_view text, std::string_view type, int name = noRecord);

// What a name says; blank texts when it is none.
struct NameText {
  std::string text, type;
};
NameText DENAME(int name);

// Changes a name. Whether another one is the same is not looked at.
void setDENAME(int name, std::string_view text, std::string_view type);

// The owner of a name, noRecord when it has none; and how it gets one.
int DENOWN(int name);
void setDENOWN(int name, int owner);

// The name of an owner.
int nameOf(int owner);

// Deletes a name. One whose owner still exists stays, and a message tells.
void DENDEL(int name);

// All names that match: their texts, or their records.
std::vector<std::string> DENLST(std::string_view text, std::string_view type);
std::vector<int> DENILS(std::string_view text, std::string_view type);

}  // namespace korvelt
