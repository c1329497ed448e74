#include "engine/basis/finding.h"

#include <algorithm>
#include <array>

#include "base/text.h"
#include "database/searches.h"
#include "database/settings.h"
#include "engine/basis/analysis_settings.h"

namespace korvelt {
namespace {

struct ObjectFields {
  const Table& table;
  const Field<std::string>& key;
  const Field<std::string>* name;
  const Field<std::string>* description = nullptr;
  const Field<std::string>* type = nullptr;
};

// In the order of ModelObject. Of a response surface the name is that of the function it stands
// for.
const std::array objects{
    ObjectFields{variableRecord, variableRecord.key, &variableRecord.name,
                 &variableRecord.description, &variableRecord.type},
    ObjectFields{eventRecord, eventRecord.key, &eventRecord.name, &eventRecord.description,
                 &eventRecord.type},
    ObjectFields{functionRecord, functionRecord.key, &functionRecord.name,
                 &functionRecord.description},
    ObjectFields{subLibraryRecord, subLibraryRecord.key, &subLibraryRecord.name,
                 &subLibraryRecord.description},
    ObjectFields{resultRecord, resultRecord.key, &resultRecord.name, &resultRecord.description},
    ObjectFields{resultPartRecord, resultPartRecord.key, nullptr},
    ObjectFields{formulaRecord, formulaRecord.key, nullptr, &formulaRecord.description},
    ObjectFields{integralRecord, integralRecord.key, nullptr, &integralRecord.description},
    ObjectFields{surfaceRecord, surfaceRecord.key, &surfaceRecord.approximatedName,
                 &surfaceRecord.description},
};

const ObjectFields& fieldsOf(ModelObject kind) { return objects[static_cast<std::size_t>(kind)]; }

bool isIn(const Table& table, int record) { return record > 0 && DSRECX(record, table); }

// Whether the record is a variable or event of one of these types.
bool isOfType(int record, const Table& table, const Field<std::string>& field,
              std::initializer_list<std::string_view> types) {
  return isIn(table, record) && std::ranges::count(types, get(record, field)) > 0;
}
bool isVariableOf(int record, std::initializer_list<std::string_view> types) {
  return isOfType(record, variableRecord, variableRecord.type, types);
}

bool isNumberOrConstant(int value) {
  if (value == noRecord) return false;
  const int object = get(value, valueRecord.object);
  return object == noRecord || isVariableOf(object, {variableType::constant});
}

// How many records of a table are like this, counted up to `enough`.
template <class Test>
int count(const Table& table, int enough, Test&& test) {
  int found = 0;
  for (const int record : recordsOf(table))
    if (test(record) && ++found == enough) break;
  return found;
}

constexpr int all = -1;

bool isRandom(int variable) {
  return isVariableOf(variable, {variableType::distribution, variableType::spline,
                                 variableType::generated, variableType::fitted});
}

}  // namespace

int PDFIRE(ModelObject kind, std::string_view name) {
  return DSKEYC(fieldsOf(kind).key, CsUpper(name));
}

std::string PDGENA(int record) {
  for (const ObjectFields& each : objects)
    if (each.name && isIn(each.table, record)) return get(record, *each.name);
  return {};
}

bool PIEXOB(ModelObject kind, std::string_view name) {
  return CsIsBlank(name) ? PIGENO(kind) > 0 : PDFIRE(kind, name) != noRecord;
}

bool PIEXOB(Existing what) {
  const Table& variables = variableRecord;
  switch (what) {
    case Existing::Univariate:
      return count(variables, 1, PIISUV) == 1;
    case Existing::TwoUnivariates:
      return count(variables, 2, PIISUV) == 2;
    case Existing::TwoOneDimensional:
      return count(variables, 2, [](int each) { return PIIS1D(each) && isRandom(each); }) == 2;
    case Existing::FittedUnivariate:
      return count(variables, 1, [](int each) {
               return isVariableOf(each, {variableType::spline, variableType::fitted}) &&
                      PIISUV(each);
             }) == 1;
    case Existing::Distribution:
      return count(variables, 1, PIISDI) == 1;
    case Existing::FunctionVariable:
      return count(variables, 1,
                   [](int each) { return isVariableOf(each, {variableType::function}); }) == 1;
    case Existing::Correlation:
      return DSNREC(correlationRecord) > 0;
    case Existing::EventStart:
      return count(eventRecord, 1,
                   [](int each) { return get(each, eventRecord.start) != noRecord; }) == 1;
    case Existing::VariableStart:
      return count(variables, 1,
                   [](int each) { return get(each, variableRecord.start) != noRecord; }) == 1;
    case Existing::DefaultResult:
      return PDFIRE(ModelObject::Result, PIGEDT(analysisSettings.result)) != noRecord;
    case Existing::IntermediateResults:
      return DSNREC(historyRecord) > 0;
  }
  return false;
}

int PIGENO(ModelObject kind) { return DSNREC(fieldsOf(kind).table); }
int univariates() { return count(variableRecord, all, PIISUV); }
int distributions() { return count(variableRecord, all, PIISDI); }

std::string PIGEDE(ModelObject kind, std::string_view name) {
  const int record = PDFIRE(kind, name);
  const auto* field = fieldsOf(kind).description;
  return record == noRecord || !field ? std::string{} : get(record, *field);
}

std::string PIGETY(ModelObject kind, std::string_view name) {
  const int record = PDFIRE(kind, name);
  const auto* field = fieldsOf(kind).type;
  return record == noRecord || !field ? std::string{} : get(record, *field);
}

bool PIISSE(int record) {
  return isOfType(record, eventRecord, eventRecord.type, {eventType::single});
}
bool PIISCE(int record) {
  return isOfType(record, eventRecord, eventRecord.type, {eventType::conditioned});
}
bool PIISDI(int record) { return isVariableOf(record, {variableType::distribution}); }
bool PIISSP(int record) { return isVariableOf(record, {variableType::spline}); }
bool PIISDF(int record) { return isVariableOf(record, {variableType::fitted}); }

bool PIIS1D(int record) {
  if (isIn(valueRecord, record)) return get(record, valueRecord.object) != noRecord;
  return isIn(variableRecord, record) && get(record, variableRecord.dimension) == 1;
}

bool PIISUV(int record) {
  return isVariableOf(record,
                      {variableType::distribution, variableType::spline, variableType::fitted}) &&
         PIIS1D(record) &&
         std::ranges::all_of(get(record, variableRecord.values), isNumberOrConstant);
}

int PIGEDM(int variable) { return get(variable, variableRecord.dimension); }

std::string PIGEDT(const Setting<std::string>& setting) {
  const std::string present = get(setting);
  DARSTC(setting.key());
  std::string standard = get(setting);
  set(setting, present);
  return standard;
}

}  // namespace korvelt
