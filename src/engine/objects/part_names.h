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
void renameParts(int variable, std::string_view oldName, std::string_view newName);

}  // namespace korvelt
