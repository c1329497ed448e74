#include "engine/basis/schema.h"

namespace korvelt {

void PIDFTB() {
  const TableDefinition* const tables[] = {
      &valueRecord,          &variableRecord,       &correlationRecord,    &stepUpdateRecord,
      &subLibraryRecord,     &functionRecord,       &formulaRecord,        &integralRecord,
      &surfaceRecord,        &eventRecord,          &eventStartRecord,     &variableStartRecord,
      &searchIntervalRecord, &functionOptionRecord, &incrementRecord,      &resultRecord,
      &historyRecord,        &resultPartRecord,     &coordinateNameRecord, &protectionRecord};
  for (const TableDefinition* table : tables) table->define();
}

}  // namespace korvelt
