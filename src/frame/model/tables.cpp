#include "frame/model/tables.h"

namespace korvelt {

void defineFrameTables() {
  frame::superelements.define();
  frame::loadSets.define();
  frame::resultCases.define();
}

void defineSuperelementTables() {
  using namespace frame;
  const TableDefinition* const tables[] = {&joints,    &members,  &positions, &sections,
                                           &materials, &scfRules, &jointTypes};
  for (const TableDefinition* table : tables) table->define();
}

}  // namespace korvelt
