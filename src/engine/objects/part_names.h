// The names by which people type the coordinates and inputs of a variable, such as X-2 and X-Mean.
// They follow from its definition.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/basis/object_names.h"

namespace korvelt {

struct PartName {
  NamedPart part;
  PartOfVariable of;
  NameMark mark;
  std::string text;
  bool operator==(const PartName&) const = default;
};
std::vector<PartName> storedNamesOf(int variable);

// Names the parts of a variable as its definition says. `before` are the names that it had with its
// former definition: those that stay are not touched, for the search keys of a large model are slow
// to change.
void nameParts(int variable, const std::vector<PartName>& before = {});
void unnameParts(int variable);

// The names of its coordinates, for a variable that is to be made, copied or renamed. Functions may
// have labels for them; without these they are numbered.
std::vector<std::string> coordinateNames(std::string_view variable, int dimension,
                                         const std::vector<std::string>& labels);
std::vector<std::string> coordinateNames(std::string_view newName, int variable);

// Refuses such a name when a coordinate of another variable has it: only one of them could be
// reached. `variable` is the one that will have these names, if it is there already.
Status checkCoordinateNames(const std::vector<std::string>& names, int variable = noRecord);
void renameParts(int variable, std::string_view oldName, std::string_view newName);

}  // namespace korvelt
