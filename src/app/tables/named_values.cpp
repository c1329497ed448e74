#include "app/tables/named_values.h"

#include "app/parameters/service_life.h"
#include "app/parameters/values.h"
#include "app/tables/crack_growth_models.h"
#include "app/tables/fatigue_points.h"
#include "app/tables/force_data.h"
#include "app/tables/geometry_functions.h"
#include "app/tables/sn_models.h"
#include "app/tables/stress_ranges.h"
#include "app/tables/wave_models.h"
#include "app/tables/weld_effects.h"
#include "base/text.h"

namespace korvelt {
namespace {

const AppTable* const owned[] = {&stressRanges,      &snModels,          &forceData,
                                 &crackGrowthModels, &geometryFunctions, &weldEffects};

int valueOf(std::string_view owner, std::string_view parameter, std::string_view name) {
  const auto isIt = [&](int value) {
    return value != noRecord && CsEqualNc(SDVTXT(value, ValueText::Name), name);
  };
  const int factor = recordOf<waveModels>(owner).value(parameter);
  if (isIt(factor)) return factor;
  const OwnerRecord record = ownerNamed(owner);
  if (record == noRecord) return noRecord;
  for (const std::string_view ownerType : {"FatigPnt", "Inspection"})
    if (const int own = SDVFND(ownerType, parameter, record); isIt(own)) return own;
  for (const AppTable* table : owned) {
    const int value = SDVFND("FatigPnt", parameter, table->of(record));
    if (isIt(value)) return value;
  }
  return noRecord;
}

}  // namespace

int valueNamed(std::string_view name, Search search) {
  for (const std::string_view parameter : {lifeBegin, lifeEnd})
    if (CsEqualNc(parameter, name)) return serviceLifeValue(parameter);
  for (std::size_t hyphen = name.find('-'); hyphen != name.npos;
       hyphen = name.find('-', hyphen + 1)) {
    const int value = valueOf(name.substr(0, hyphen), name.substr(hyphen + 1), name);
    if (value != noRecord) return value;
  }
  if (search == Search::ByOwner) return noRecord;
  for (const int value : recordsOf(Table("SDV")))
    if (CsEqualNc(SDVTXT(value, ValueText::Name), name)) return value;
  return noRecord;
}

}  // namespace korvelt
