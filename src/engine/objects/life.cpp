#include "engine/objects/life.h"

#include "engine/basis/object_names.h"

namespace korvelt {

void PISTWP(ModelObject kind, std::string_view name) {
  if (const int record = PDFIRE(kind, name); record != noRecord) PDCRWP(record);
}

bool PIISWP(ModelObject kind, std::string_view name) {
  const int record = PDFIRE(kind, name);
  return record == noRecord || isProtected(record);
}

bool PDWRPR() { return protectionIsOn(); }
void setPDWRPR(bool on) { switchProtection(on); }

ObjectHooks& objectHooks() {
  static ObjectHooks hooks;
  return hooks;
}

}  // namespace korvelt
