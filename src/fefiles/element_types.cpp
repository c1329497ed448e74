#include "fefiles/element_types.h"

#include <algorithm>
#include <iterator>

namespace korvelt {
namespace {

struct ElementType {
  int number, nodes, dimension;
};
constexpr ElementType elementTypes[] = {
    {15, 2, 1},                                          // beam
    {23, 3, 1},                                          // beam with a node in the middle
    {101, 1, 0},                                         // point
    {103, 3, 2}, {104, 4, 2}, {106, 6, 2}, {108, 8, 2},  // surfaces
    {204, 4, 3}, {208, 8, 3},                            // solids
};

const ElementType* find(int type) {
  const auto found = std::ranges::find(elementTypes, type, &ElementType::number);
  return found == std::end(elementTypes) ? nullptr : found;
}

}  // namespace

Status ELNNOD(int type, int& nodes) {
  const ElementType* found = find(type);
  nodes = found ? found->nodes : 0;
  return found ? Status::Ok : Status::Failed;
}

Status ELNDIM(int type, int& dimension) {
  const ElementType* found = find(type);
  if (found) dimension = found->dimension;
  return found ? Status::Ok : Status::Failed;
}

}  // namespace korvelt
