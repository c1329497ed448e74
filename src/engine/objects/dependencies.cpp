#include "engine/objects/dependencies.h"

#include <unordered_set>

#include "base/messages.h"
#include "engine/objects/references.h"
#include "engine/objects/value_records.h"

namespace korvelt {
namespace {

std::vector<int> valuesOf(int object) {
  if (DSRECX(object, variableRecord)) return get(object, variableRecord.values);
  std::vector<int> values = get(object, eventRecord.subevents);
  values.push_back(get(object, eventRecord.left));
  values.push_back(get(object, eventRecord.right));
  return values;
}

}  // namespace

std::vector<int> computedFrom(int object) {
  std::vector<int> all{object};
  std::unordered_set<int> met{object};
  for (std::size_t i = 0; i < all.size(); ++i) {
    for (const int value : valuesOf(all[i])) {
      const int other = value == noRecord ? noRecord : PDGEVA(value).object;
      if (other != noRecord && met.insert(other).second) all.push_back(other);
    }
  }
  return all;
}

bool makesCircle(int object, const std::vector<int>& definedBy) {
  std::vector<int> open;
  std::unordered_set<int> met;
  const auto meet = [&](int other) {
    if (other != noRecord && met.insert(other).second) open.push_back(other);
  };
  for (const int other : definedBy) meet(other);
  if (met.empty()) return false;
  // Mostly nothing refers to the object yet, and then there is nothing to walk through.
  if (!met.contains(object) && referencesTo(object, ReferencePlace::Value).empty()) return false;

  while (!open.empty() && !met.contains(object)) {
    const int next = open.back();
    open.pop_back();
    for (const int value : valuesOf(next))
      if (value != noRecord) meet(PDGEVA(value).object);
  }
  if (!met.contains(object)) return false;
  say(Level::Warning, "Circular definition:", PDGENA(object), "would depend on itself");
  return true;
}

}  // namespace korvelt
