#include "engine/objects/references.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <unordered_map>

#include "database/directory.h"
#include "database/settings.h"
#include "engine/objects/points.h"

namespace korvelt {
namespace {

using Objects = std::vector<int>;

struct Place {
  const Table& table;
  Objects (*objects)(int record);  // that the record names; noRecord may be among them
};

template <const Field<int>& field>
Objects one(int record) {
  return {get(record, field)};
}

// In the order of ReferencePlace.
const std::array places{
    Place{valueRecord, one<valueRecord.object>},
    Place{correlationRecord,
          [](int record) {
            return Objects{get(record, correlationRecord.first),
                           get(record, correlationRecord.second)};
          }},
    Place{variableRecord, [](int record) { return get(record, variableRecord.conditioning); }},
    Place{variableRecord, one<variableRecord.simulationDensity>},
    Place{variableRecord, one<variableRecord.timeDerivative>},
    Place{variableRecord, variablesOfPoint},
    Place{stepUpdateRecord,
          [](int record) {
            const std::vector<int> coordinates = get(record, stepUpdateRecord.coordinates);
            return Objects{coordinates[0], coordinates[2]};
          }},
    Place{eventStartRecord, [](int record) { return get(record, eventStartRecord.variables); }},
    Place{incrementRecord,
          [](int record) { return Objects{get(record, incrementRecord.keys)[0]}; }},
};

// What once referred to an object from one kind of place. References that no longer hold stay until
// somebody asks, or until the list has doubled.
class Referrers {
 public:
  void add(const Reference& reference, int object) {
    list_.push_back(reference);
    if (list_.size() >= tidyAt_) tidy(object);
  }

  const std::vector<Reference>& tidy(int object) {
    std::ranges::sort(list_);
    const auto repeated = std::ranges::unique(list_);
    list_.erase(repeated.begin(), repeated.end());
    std::erase_if(list_, [object](const Reference& each) { return !refersTo(each, object); });
    tidyAt_ = std::max(smallest, 2 * list_.size());
    return list_;
  }

 private:
  static constexpr std::size_t smallest = 16;
  std::vector<Reference> list_;
  std::size_t tidyAt_ = smallest;
};

// The index of the current directory, made when it is asked for first. Thousands of values may
// refer to a variable that has two correlations: each kind of place has lists of its own.
class Index {
 public:
  static Index& current() {
    static Index index;
    if (index.stamp_ != currentDirectory->stamp()) index.read();
    return index;
  }

  void add(const Reference& reference, int object) {
    of(reference.place)[object].add(reference, object);
  }

  std::vector<Reference> find(ReferencePlace place, int object) {
    const auto found = of(place).find(object);
    if (found == of(place).end()) return {};
    std::vector<Reference> references = found->second.tidy(object);
    if (references.empty()) of(place).erase(found);
    return references;
  }

 private:
  std::unordered_map<int, Referrers>& of(ReferencePlace place) {
    return referrers_[static_cast<std::size_t>(place)];
  }

  void read() {
    stamp_ = currentDirectory->stamp();
    for (std::size_t i = 0; i < places.size(); ++i) {
      referrers_[i].clear();
      for (const int record : recordsOf(places[i].table)) {
        for (const int object : places[i].objects(record))
          if (object != noRecord) add({ReferencePlace(i), record}, object);
      }
    }
  }

  std::array<std::unordered_map<int, Referrers>, places.size()> referrers_;
  long stamp_ = -1;
};

}  // namespace

bool refersTo(const Reference& reference, int object) {
  const Place& place = places[static_cast<std::size_t>(reference.place)];
  return DSRECX(reference.record, place.table) &&
         std::ranges::count(place.objects(reference.record), object) > 0;
}

void noteReference(ReferencePlace place, int record, int object) {
  if (object != noRecord) Index::current().add({place, record}, object);
}

std::vector<Reference> referencesTo(int object) {
  std::vector<Reference> all;
  for (std::size_t i = 0; i < places.size(); ++i) {
    const std::vector<Reference> some = Index::current().find(ReferencePlace(i), object);
    all.insert(all.end(), some.begin(), some.end());
  }
  return all;
}

std::vector<int> referencesTo(int object, ReferencePlace place) {
  std::vector<int> records;
  for (const Reference& each : Index::current().find(place, object)) records.push_back(each.record);
  return records;
}

}  // namespace korvelt
