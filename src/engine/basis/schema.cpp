#include "engine/basis/schema.h"

#include "database/tables.h"

namespace korvelt {
namespace {

constexpr int large = 500;  // entries in a node of a key's index

void field(const FieldHandle& field, const FieldKind& kind, std::string_view description) {
  DSFLD(field.name(), kind, description);
}
void field(const FieldHandle& field, DynamicKind kind, std::string_view description) {
  DEDYFL(field.name(), kind, description);
}

}  // namespace

void PIDFTB() {
  DSTAB("VALUE", "Value");
  field(valueRecord::type, kind::integer, "Type of value");
  field(valueRecord::object, kind::integer, "Record number of random variable or event");
  field(valueRecord::coordinate, kind::integer, "Coordinate number in random variable");
  field(valueRecord::number, kind::doubleReal, "Numerical value");
  field(valueRecord::owner, kind::integer, "Record number of parent where the Value is stored");
  field(valueRecord::ownerField, kind::text(16), "Name of field where the Value is stored");
  field(valueRecord::sensitive, kind::integer, "Parametric sensitivity On (1) or Off (0)");

  DSTAB("VARIABLE", "Random Variable");
  field(variableRecord::key, kind::textKey(12, large), "Name in upper case of random variable");
  field(variableRecord::self, kind::integerKey(large), "Integer key to Variable (record number)");
  field(variableRecord::name, kind::text(12), "Name of random variable");
  field(variableRecord::description, kind::text(80), "Description of random variable");
  field(variableRecord::type, kind::text(12), "Type of random variable");
  field(variableRecord::reference, kind::text(12), "Name of Distribution or Function");
  field(variableRecord::dimension, kind::integer, "Dimension of random variable");
  field(variableRecord::inputSequence, kind::integer, "Input sequence of random variable");
  field(variableRecord::values, DynamicKind::Integers, "Record number(s) of input Values");
  field(variableRecord::fitted, DynamicKind::Integers,
        "Fit each parameter: Fit (1) or Specified (0)");
  field(variableRecord::fractiles, DynamicKind::DoubleReals, "Fractiles");
  field(variableRecord::probabilities, DynamicKind::DoubleReals, "Cumulative Probabilities");
  field(variableRecord::weights, DynamicKind::DoubleReals, "Weights");
  field(variableRecord::splineOptions, DynamicKind::DoubleReals, "Options of the spline");
  field(variableRecord::computed, DynamicKind::DoubleReals,
        "Parameter values used for computation");
  field(variableRecord::extreme, kind::integer, "Power of extreme value distribution");
  field(variableRecord::lower, kind::integer, "Record number of lower truncation Value");
  field(variableRecord::upper, kind::integer, "Record number of upper truncation Value");
  field(variableRecord::conditioning, DynamicKind::Integers,
        "Record number(s) of conditioning variables");
  field(variableRecord::timeDerivative, kind::integer,
        "Record number of associated time derivative");
  field(variableRecord::start, kind::integer, "Record number of starting point for variable");
  field(variableRecord::subLevel, kind::integer, "Sublevel integration on/off");
  field(variableRecord::options, kind::integer, "Function options for variable");
  field(variableRecord::process, kind::integer, "Process property On/Off (0/1)");
  field(variableRecord::searchInterval, kind::integer,
        "Record number of search interval for variable");
  field(variableRecord::simulationDensity, kind::integer,
        "Record number of variable for simulation density");
  field(variableRecord::strata, DynamicKind::DoubleReals, "Strata of samples");

  DSTAB("CORREL", "Correlation");
  field(correlationRecord::first, kind::integerKey(large),
        "Record number of first random variable");
  field(correlationRecord::second, kind::integerKey(large),
        "Record number of second random variable");
  field(correlationRecord::type, kind::text(12), "Type of input:  BASIC / NORMALIZED");
  field(correlationRecord::basic, kind::integer, "VALUE Record of Basic value");
  field(correlationRecord::normalized, kind::integer, "VALUE Record of Normalized value");

  DSTAB("STEPUPD", "Step-update");
  field(stepUpdateRecord::coordinates, kind::integers(4),
        "Step-update to (vart,cort) from (varf,corf)");

  DSTAB("SUBLIB", "Sublibrary");
  field(subLibraryRecord::key, kind::textKey(12, large), "Name of Sublibrary in upper case");
  field(subLibraryRecord::name, kind::text(12), "Name of Sublibrary");
  field(subLibraryRecord::description, kind::text(80), "Description of Sublibrary");
  field(subLibraryRecord::number, kind::integer, "Sublibrary number");
  field(subLibraryRecord::selected, kind::integer,
        "1: Sublibrary has been selected. 0: It has not.");
  field(subLibraryRecord::functions, DynamicKind::Texts, "Function names in sublibrary");

  DSTAB("FUNCTION", "Function");
  field(functionRecord::self, kind::integerKey(large), "Integer key to Function (record number)");
  field(functionRecord::key, kind::textKey(12, large), "Name of Function in upper case");
  field(functionRecord::name, kind::text(12), "Name of Function");
  field(functionRecord::description, kind::text(80), "Description of Function");
  field(functionRecord::coordinates, kind::integer, "Dimension of function");
  field(functionRecord::subLibrary, kind::integer, "Sublibrary number");
  field(functionRecord::number, kind::integer, "Function number in sublibrary");
  field(functionRecord::arguments, kind::integer, "Number of arguments in function");
  field(functionRecord::options, kind::integer, "Pointer to function options");
  field(functionRecord::integral, kind::integer, "Pointer to integration function");
  field(functionRecord::surface, kind::integer, "Pointer to response surface function");
  field(functionRecord::formula, kind::integer, "Pointer to function formula");

  DSTAB("SYMFUNC", "Function Formula");
  field(formulaRecord::self, kind::integerKey(large),
        "Integer key to Function Formula (record number)");
  field(formulaRecord::key, kind::textKey(12, large), "Name of Function Formula in upper case");
  field(formulaRecord::name, kind::text(12), "Name of Function Formula");
  field(formulaRecord::description, kind::text(80), "Description of Function Formula");
  field(formulaRecord::arguments, kind::integer, "Number of arguments in Function Formula");
  field(formulaRecord::nameLength, kind::integer, "Number of characters in an argument name");
  field(formulaRecord::descriptionLength, kind::integer,
        "Number of characters in an argument description");
  field(formulaRecord::argumentNames, DynamicKind::Texts, "Function Formula arguments names");
  field(formulaRecord::argumentDescriptions, DynamicKind::Texts,
        "Function Formula arguments descriptions");
  field(formulaRecord::integers, DynamicKind::Integers, "Integer info about Function Formula");
  field(formulaRecord::texts, DynamicKind::Texts, "Text info about Function Formula");
  field(formulaRecord::numbers, DynamicKind::DoubleReals,
        "Double precision info about Function Formula");

  DSTAB("INTFUNC", "Integration Function");
  field(integralRecord::self, kind::integerKey(large),
        "Integer key to Integration Function (record number)");
  field(integralRecord::key, kind::textKey(12, large),
        "Name of Integration Function in upper case");
  field(integralRecord::name, kind::text(12), "Name of Integration Function");
  field(integralRecord::description, kind::text(80), "Description of Integration Function");
  field(integralRecord::arguments, kind::integer, "Number of arguments in Integration Function");
  field(integralRecord::nameLength, kind::integer, "Number of characters in an argument name");
  field(integralRecord::argumentNames, DynamicKind::Texts, "Integration Function argument names");
  field(integralRecord::descriptionLength, kind::integer,
        "Number of characters in an argument description");
  field(integralRecord::argumentDescriptions, DynamicKind::Texts,
        "Integration Function argument descriptions");
  field(integralRecord::integrand, kind::integer, "FUNCTION address for integrand function");
  field(integralRecord::integrandArguments, kind::integer,
        "Number of arguments in integrand function");
  field(integralRecord::method, kind::text(12), "Name of Integration Method");
  field(integralRecord::texts, DynamicKind::Texts, "Text info about integration function");
  field(integralRecord::integers, DynamicKind::Integers, "Integer info about integration function");
  field(integralRecord::numbers, DynamicKind::DoubleReals,
        "Double precision info about integration function");

  DSTAB("RSUFUNC", "Response Surface Function");
  field(surfaceRecord::self, kind::integerKey(large),
        "Integer key to Response Surface Function (record no)");
  field(surfaceRecord::key, kind::textKey(12, large),
        "Name of Response Surface Function in upper case");
  field(surfaceRecord::name, kind::text(12), "Name of Response Surface Function");
  field(surfaceRecord::description, kind::text(80), "Description of Response Surface Function");
  field(surfaceRecord::approximatedKey, kind::text(12),
        "Upper case name (key field) to Approximated Function");
  field(surfaceRecord::approximatedName, kind::text(12), "Name of Approximated Function");
  field(surfaceRecord::approximatedDescription, kind::text(80),
        "Description of Approximated Function");
  field(surfaceRecord::arguments, kind::integer,
        "Number of arguments in Response Surface Function");
  field(surfaceRecord::nameLength, kind::integer, "Number of characters in an argument name");
  field(surfaceRecord::textLength, kind::integer, "Number of characters in argument text value");
  field(surfaceRecord::argumentNames, DynamicKind::Texts,
        "Response Surface Function argument names");
  field(surfaceRecord::descriptionLength, kind::integer,
        "Number of characters in an argument description");
  field(surfaceRecord::argumentDescriptions, DynamicKind::Texts,
        "Response Surface Function argument descriptions");
  field(surfaceRecord::approximated, kind::integer, "FUNCTION address for approximated function");
  field(surfaceRecord::approximatedArguments, kind::integer,
        "Number of arguments in approximated function");
  field(surfaceRecord::options, kind::integer,
        "Pointer to function options for approximated function");
  field(surfaceRecord::texts, DynamicKind::Texts, "Text info about response surface function");
  field(surfaceRecord::terms, DynamicKind::Integers,
        "Integer info about response surface function");
  field(surfaceRecord::coefficients, DynamicKind::DoubleReals,
        "Double precision info about response surface function");

  DSTAB("EVENT", "Event");
  field(eventRecord::key, kind::textKey(12, large), "Name of Event in upper case");
  field(eventRecord::self, kind::integerKey(large), "Integer key to Event (record number)");
  field(eventRecord::name, kind::text(12), "Name of Event");
  field(eventRecord::description, kind::text(80), "Description of Event");
  field(eventRecord::type, kind::text(12), "Event type");
  field(eventRecord::left, kind::integer, "Record number of left hand side Value");
  field(eventRecord::relation, kind::text(2), "Type of single event:  <   =   >   <=   >=");
  field(eventRecord::right, kind::integer, "Record number of right hand side Value");
  field(eventRecord::subevents, DynamicKind::Integers, "Value records with subevents");
  field(eventRecord::start, kind::integer, "Record number of starting point");
  field(eventRecord::measured, kind::integer, "VALUE Record number of measured value");

  DSTAB("STARTPNT", "Start point");
  field(eventStartRecord::event, kind::integer, "Record number of parent event");
  field(eventStartRecord::variables, DynamicKind::Integers,
        "Record numbers of corresponding random variables");
  field(eventStartRecord::coordinates, DynamicKind::Integers,
        "The coordinate in each of the random variables");
  field(eventStartRecord::given, DynamicKind::Integers,
        "Are the values specified? (0/1 : Unspec/Spec)");
  field(eventStartRecord::numbers, DynamicKind::DoubleReals, "The numerical starting point values");

  DSTAB("STPNTVAR", "Start point");
  field(variableStartRecord::variable, kind::integer, "Record number of parent variable");
  field(variableStartRecord::given, DynamicKind::Integers,
        "Are the values specified? (0/1 : Unspec/Spec)");
  field(variableStartRecord::numbers, DynamicKind::DoubleReals,
        "The numerical starting point values");

  DSTAB("SEARVAR", "Search interval");
  field(searchIntervalRecord::variable, kind::integer, "Record number of parent variable");
  field(searchIntervalRecord::space, kind::integer, "Bounds in: X-space=1, U-space=2");
  field(searchIntervalRecord::given, kind::integers(4),
        "Are the values specified? (0/1 : Unspec/Spec)");
  field(searchIntervalRecord::bounds, kind::doubleReals(4), "The numerical values of the bounds");

  DSTAB("FUNCOPT", "Function options");
  field(functionOptionRecord::ownerKind, kind::integerKey(large),
        "Parent type, function=1 or variable=2");
  field(functionOptionRecord::owner, kind::integer, "Record number of parent function or variable");
  field(functionOptionRecord::kinds, DynamicKind::Integers, "Function option types");
  field(functionOptionRecord::integers, DynamicKind::Integers,
        "Function option integer options and menu entries");
  field(functionOptionRecord::numbers, DynamicKind::DoubleReals,
        "Double precision function options");
  field(functionOptionRecord::texts, DynamicKind::Texts, "Text function options");

  DSTAB("PARINC", "Parameter increments");
  field(incrementRecord::keys, kind::integersKey(3, large),
        "Record for variable, index of parameter, incrementtype.");
  field(incrementRecord::increment, kind::doubleReal, "Parameter increment");

  DSTAB("RESULT", "Results header");
  field(resultRecord::key, kind::textKey(12, large), "Name in upper case of result");
  field(resultRecord::name, kind::text(12), "Name of result");
  field(resultRecord::description, kind::text(80), "Description of result");
  field(resultRecord::integerNames, DynamicKind::Texts, "Keys to integer values");
  field(resultRecord::integerValues, DynamicKind::Integers, "Integer values");
  field(resultRecord::numberNames, DynamicKind::Texts, "Keys to double precision values");
  field(resultRecord::numberValues, DynamicKind::DoubleReals, "Double precision values");
  field(resultRecord::stateIntegers, DynamicKind::Integers, "IVEC");
  field(resultRecord::stateNumbers, DynamicKind::DoubleReals, "RVEC");
  field(resultRecord::stateTexts, DynamicKind::Texts, "CVEC");
  field(resultRecord::identifications, DynamicKind::Texts, "IDs in use with this result");
  field(resultRecord::externalTexts, DynamicKind::Texts, "External programs character info");

  DSTAB("HIS", "Results history");
  field(historyRecord::text, kind::varyingText, "One line of text");

  DSTAB("RES-ID", "Results IDs");
  field(resultPartRecord::key, kind::textKey(6, large), "Value of ID");
  field(resultPartRecord::keys, kind::integersKey(7, large),
        "Integer keys (result, type, part, cut, par-study, level)");

  DSTAB("COORDNAM", "Coordinate and parameter names: X-1 X-Mean");
  field(coordinateNameRecord::key, kind::textKey(25, large),
        "Upper case of coordinate or parameter name");
  field(coordinateNameRecord::text, kind::text(25), "Coordinate or parameter name");
  field(coordinateNameRecord::keys, kind::integersKey(4, large),
        "Integer keys (type1, type2, record, coord)");

  DSTAB("WRIPRO", "Write Protection");
  field(protectionRecord::protectedRecord, kind::integerKey(large),
        "Record number of write protected data");
}

}  // namespace korvelt
