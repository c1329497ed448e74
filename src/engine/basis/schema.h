// The tables of the engine. They hold all that an engineer defines (variables, functions, events)
// and all results. Fields are used by their handles:
//
//   const int dimension = get(variable, variableRecord.dimension);
//   put(variable, variableRecord.name, "Load", variableRecord.dimension, 1);
//
// Create records with DERECN and delete them with DERECD: most of them have dynamic arrays. An
// address of another record is an ordinary integer here; noRecord must be written where there is
// none, for new records begin with 0.
#pragma once

#include <string_view>

#include "database/dynamic_arrays.h"
#include "database/fields.h"
#include "database/records.h"

namespace korvelt {

// The types of variables and events, as records keep them.
namespace variableType {
inline constexpr std::string_view constant = "CONSTANT";
inline constexpr std::string_view distribution = "DISTRIBUTION";
inline constexpr std::string_view spline = "SPLINE DIST";  // through given points
inline constexpr std::string_view fitted = "DISFIT";       // a distribution fitted to data
inline constexpr std::string_view function = "FUNCTION";
inline constexpr std::string_view generated = "GENERATED";      // the distribution of another one
inline constexpr std::string_view probability = "PROBABILITY";  // of an event
inline constexpr std::string_view time = "TIME";
}  // namespace variableType
namespace eventType {
inline constexpr std::string_view single = "SINGLE";
inline constexpr std::string_view unionOf = "UNION";
inline constexpr std::string_view intersection = "INTERSECTION";
inline constexpr std::string_view conditioned = "CONDITIONED";
inline constexpr std::string_view vector = "VECTOR";
}  // namespace eventType

// Defines the tables; runs at every opening of a model and accepts what it has already.
void PIDFTB();

// A number, or a reference to a variable, one coordinate of it, or an event. It belongs to the
// record that uses it.
inline constinit const struct ValueFields : TableDefinition {
  // 1 number, 2 whole object, 3 one coordinate of it, 4 coordinate 0.
  Field<int> type{*this, "ITYPE", "Type of value"};
  // noRecord for a number.
  Field<int> object{*this, "RECORD", "Record number of random variable or event"};
  Field<int> coordinate{*this, "COORD", "Coordinate number in random variable"};  // of types 2 to 4
  Field<double> number{*this, "DBL", "Numerical value"};                          // of type 1
  Field<int> owner{*this, "FROM.REC", "Record number of parent where the Value is stored"};
  // Such as "EVENT.LHS".
  Field<std::string> ownerField{*this, "FROM.FLD", kind::text(16),
                                "Name of field where the Value is stored"};
  Field<int> sensitive{*this, "SENS", "Parametric sensitivity On (1) or Off (0)"};
} valueRecord{{"VALUE", "Value"}};

// A random variable, or any other quantity that has a name.
inline constinit const struct VariableFields : TableDefinition {
  Field<std::string> key{*this, "CKEY", kind::textKey(12, 500),
                         "Name in upper case of random variable"};
  Field<int> self{*this, "REC", kind::integerKey(500), "Integer key to Variable (record number)"};
  Field<std::string> name{*this, "NAME", kind::text(12), "Name of random variable"};
  Field<std::string> description{*this, "DESC", kind::text(80), "Description of random variable"};
  // A variableType.
  Field<std::string> type{*this, "TYPE", kind::text(12), "Type of random variable"};
  Field<std::string> reference{*this, "REF", kind::text(12), "Name of Distribution or Function"};
  Field<int> dimension{*this, "DIM", "Dimension of random variable"};
  Field<int> inputSequence{*this, "INSEQ", "Input sequence of random variable"};
  DynamicArray<int> values{*this, "VAL", "Record number(s) of input Values"};
  // Positions, fitted first.
  DynamicArray<int> fitted{*this, "FIT", "Fit each parameter: Fit (1) or Specified (0)"};
  DynamicArray<double> fractiles{*this, "FRAC", "Fractiles"};
  DynamicArray<double> probabilities{*this, "CUMPRB", "Cumulative Probabilities"};
  DynamicArray<double> weights{*this, "WEIGHT", "Weights"};
  DynamicArray<double> splineOptions{*this, "OPT", "Options of the spline"};
  // Parameters as the distributions compute with them.
  DynamicArray<double> computed{*this, "CMP", "Parameter values used for computation"};
  Field<int> extreme{*this, "EXT", "Power of extreme value distribution"};
  Field<int> lower{*this, "LOW", "Record number of lower truncation Value"};
  Field<int> upper{*this, "UPP", "Record number of upper truncation Value"};
  DynamicArray<int> conditioning{*this, "CONDIT", "Record number(s) of conditioning variables"};
  Field<int> timeDerivative{*this, "TIMDER", "Record number of associated time derivative"};
  Field<int> start{*this, "STP", "Record number of starting point for variable"};
  Field<int> subLevel{*this, "INTLEV", "Sublevel integration on/off"};
  Field<int> options{*this, "FOP", "Function options for variable"};
  Field<int> process{*this, "PRC", "Process property On/Off (0/1)"};
  Field<int> searchInterval{*this, "SIN", "Record number of search interval for variable"};
  Field<int> simulationDensity{*this, "SIMVAR", "Record number of variable for simulation density"};
  DynamicArray<double> strata{*this, "STRATA", "Strata of samples"};
} variableRecord{{"VARIABLE", "Random Variable"}};

// The correlation of two variables, entered in one of its two forms.
inline constinit const struct CorrelationFields : TableDefinition {
  Field<int> first{*this, "RV1", kind::integerKey(500), "Record number of first random variable"};
  Field<int> second{*this, "RV2", kind::integerKey(500), "Record number of second random variable"};
  Field<std::string> type{*this, "TYPE", kind::text(12), "Type of input:  BASIC / NORMALIZED"};
  Field<int> basic{*this, "BASIC", "VALUE Record of Basic value"};
  Field<int> normalized{*this, "NORMAL", "VALUE Record of Normalized value"};
} correlationRecord{{"CORREL", "Correlation"}};

// From one step to the next, a coordinate takes over the value of another one.
inline constinit const struct StepUpdateFields : TableDefinition {
  // Variable and coordinate that change, then those that give the value.
  Field<int[]> coordinates{*this, "SUP", kind::integers(4),
                           "Step-update to (vart,cort) from (varf,corf)"};
} stepUpdateRecord{{"STEPUPD", "Step-update"}};

// A sub-library of functions.
inline constinit const struct SubLibraryFields : TableDefinition {
  Field<std::string> key{*this, "CKEY", kind::textKey(12, 500), "Name of Sublibrary in upper case"};
  Field<std::string> name{*this, "NAME", kind::text(12), "Name of Sublibrary"};
  Field<std::string> description{*this, "DESC", kind::text(80), "Description of Sublibrary"};
  Field<int> number{*this, "NUMBER", "Sublibrary number"};
  // Lists offer its functions.
  Field<int> selected{*this, "SELECT", "1: Sublibrary has been selected. 0: It has not."};
  DynamicArray<std::string> functions{*this, "FUNNAM", "Function names in sublibrary"};
} subLibraryRecord{{"SUBLIB", "Sublibrary"}};

// A function, whatever sub-library it belongs to.
inline constinit const struct FunctionFields : TableDefinition {
  Field<int> self{*this, "REC", kind::integerKey(500), "Integer key to Function (record number)"};
  Field<std::string> key{*this, "CKEY", kind::textKey(12, 500), "Name of Function in upper case"};
  Field<std::string> name{*this, "NAME", kind::text(12), "Name of Function"};
  Field<std::string> description{*this, "DESC", kind::text(80), "Description of Function"};
  Field<int> coordinates{*this, "DIM", "Dimension of function"};
  Field<int> subLibrary{*this, "SUBLIB", "Sublibrary number"};
  // In its sub-library; for those of the model the record below.
  Field<int> number{*this, "FUNCNO", "Function number in sublibrary"};
  Field<int> arguments{*this, "NARG", "Number of arguments in function"};  // 0: any number
  Field<int> options{*this, "FOP", "Pointer to function options"};
  Field<int> integral{*this, "INT", "Pointer to integration function"};
  Field<int> surface{*this, "RSU", "Pointer to response surface function"};
  Field<int> formula{*this, "SYM", "Pointer to function formula"};
} functionRecord{{"FUNCTION", "Function"}};

// What a formula adds to its function.
inline constinit const struct FormulaFields : TableDefinition {
  Field<int> self{*this, "REC", kind::integerKey(500),
                  "Integer key to Function Formula (record number)"};
  Field<std::string> key{*this, "CKEY", kind::textKey(12, 500),
                         "Name of Function Formula in upper case"};
  Field<std::string> name{*this, "NAME", kind::text(12), "Name of Function Formula"};
  Field<std::string> description{*this, "DESC", kind::text(80), "Description of Function Formula"};
  Field<int> arguments{*this, "NARG", "Number of arguments in Function Formula"};
  Field<int> nameLength{*this, "NARN", "Number of characters in an argument name"};
  Field<int> descriptionLength{*this, "NARD", "Number of characters in an argument description"};
  DynamicArray<std::string> argumentNames{*this, "ARGNAM", "Function Formula arguments names"};
  DynamicArray<std::string> argumentDescriptions{*this, "ARGDES",
                                                 "Function Formula arguments descriptions"};
  DynamicArray<int> integers{*this, "ISYM", "Integer info about Function Formula"};
  DynamicArray<std::string> texts{*this, "TSYM", "Text info about Function Formula"};
  DynamicArray<double> numbers{*this, "DSYM", "Double precision info about Function Formula"};
} formulaRecord{{"SYMFUNC", "Function Formula"}};

// What an integral adds to its function.
inline constinit const struct IntegralFields : TableDefinition {
  Field<int> self{*this, "REC", kind::integerKey(500),
                  "Integer key to Integration Function (record number)"};
  Field<std::string> key{*this, "CKEY", kind::textKey(12, 500),
                         "Name of Integration Function in upper case"};
  Field<std::string> name{*this, "NAME", kind::text(12), "Name of Integration Function"};
  Field<std::string> description{*this, "DESC", kind::text(80),
                                 "Description of Integration Function"};
  Field<int> arguments{*this, "NARG", "Number of arguments in Integration Function"};
  Field<int> nameLength{*this, "NARN", "Number of characters in an argument name"};
  DynamicArray<std::string> argumentNames{*this, "ARGNAM", "Integration Function argument names"};
  Field<int> descriptionLength{*this, "NARD", "Number of characters in an argument description"};
  DynamicArray<std::string> argumentDescriptions{*this, "ARGDES",
                                                 "Integration Function argument descriptions"};
  Field<int> integrand{*this, "INTFUN", "FUNCTION address for integrand function"};
  Field<int> integrandArguments{*this, "IFNARG", "Number of arguments in integrand function"};
  Field<std::string> method{*this, "METHOD", kind::text(12), "Name of Integration Method"};
  DynamicArray<std::string> texts{*this, "TXT", "Text info about integration function"};
  DynamicArray<int> integers{*this, "INT", "Integer info about integration function"};
  DynamicArray<double> numbers{*this, "DBL", "Double precision info about integration function"};
} integralRecord{{"INTFUNC", "Integration Function"}};

// What a response surface adds to its function.
inline constinit const struct SurfaceFields : TableDefinition {
  Field<int> self{*this, "REC", kind::integerKey(500),
                  "Integer key to Response Surface Function (record no)"};
  Field<std::string> key{*this, "CKEY", kind::textKey(12, 500),
                         "Name of Response Surface Function in upper case"};
  Field<std::string> name{*this, "NAME", kind::text(12), "Name of Response Surface Function"};
  Field<std::string> description{*this, "DESC", kind::text(80),
                                 "Description of Response Surface Function"};
  Field<std::string> approximatedKey{*this, "RFCKEY", kind::text(12),
                                     "Upper case name (key field) to Approximated Function"};
  Field<std::string> approximatedName{*this, "RFNAME", kind::text(12),
                                      "Name of Approximated Function"};
  Field<std::string> approximatedDescription{*this, "RFDESC", kind::text(80),
                                             "Description of Approximated Function"};
  Field<int> arguments{*this, "NARG", "Number of arguments in Response Surface Function"};
  Field<int> nameLength{*this, "NARN", "Number of characters in an argument name"};
  Field<int> textLength{*this, "NAPC", "Number of characters in argument text value"};
  DynamicArray<std::string> argumentNames{*this, "ARGNAM",
                                          "Response Surface Function argument names"};
  Field<int> descriptionLength{*this, "NARD", "Number of characters in an argument description"};
  DynamicArray<std::string> argumentDescriptions{*this, "ARGDES",
                                                 "Response Surface Function argument descriptions"};
  Field<int> approximated{*this, "APPFUN", "FUNCTION address for approximated function"};
  Field<int> approximatedArguments{*this, "AFNARG", "Number of arguments in approximated function"};
  Field<int> options{*this, "FOP", "Pointer to function options for approximated function"};
  DynamicArray<std::string> texts{*this, "TXT", "Text info about response surface function"};
  DynamicArray<int> terms{*this, "INT", "Integer info about response surface function"};
  DynamicArray<double> coefficients{*this, "DBL",
                                    "Double precision info about response surface function"};
} surfaceRecord{{"RSUFUNC", "Response Surface Function"}};

// An event: a comparison of two values, or a combination of events.
inline constinit const struct EventFields : TableDefinition {
  Field<std::string> key{*this, "CKEY", kind::textKey(12, 500), "Name of Event in upper case"};
  Field<int> self{*this, "REC", kind::integerKey(500), "Integer key to Event (record number)"};
  Field<std::string> name{*this, "NAME", kind::text(12), "Name of Event"};
  Field<std::string> description{*this, "DESC", kind::text(80), "Description of Event"};
  // An eventType.
  Field<std::string> type{*this, "TYPE", kind::text(12), "Event type"};
  // noRecord, as is the right side, unless it is single.
  Field<int> left{*this, "LHS", "Record number of left hand side Value"};
  Field<std::string> relation{*this, "EVE", kind::text(2),
                              "Type of single event:  <   =   >   <=   >="};
  Field<int> right{*this, "RHS", "Record number of right hand side Value"};
  DynamicArray<int> subevents{*this, "SUB", "Value records with subevents"};
  Field<int> start{*this, "STP", "Record number of starting point"};
  Field<int> measured{*this, "MSV", "VALUE Record number of measured value"};
} eventRecord{{"EVENT", "Event"}};

// Where the search for the design point of an event starts.
inline constinit const struct EventStartFields : TableDefinition {
  Field<int> event{*this, "EVE", "Record number of parent event"};
  DynamicArray<int> variables{*this, "RV", "Record numbers of corresponding random variables"};
  DynamicArray<int> coordinates{*this, "COORD", "The coordinate in each of the random variables"};
  DynamicArray<int> given{*this, "SPEC", "Are the values specified? (0/1 : Unspec/Spec)"};
  DynamicArray<double> numbers{*this, "DBL", "The numerical starting point values"};
} eventStartRecord{{"STARTPNT", "Start point"}};

// Where searches start in the coordinates of a variable.
inline constinit const struct VariableStartFields : TableDefinition {
  Field<int> variable{*this, "VAR", "Record number of parent variable"};
  DynamicArray<int> given{*this, "SPEC", "Are the values specified? (0/1 : Unspec/Spec)"};
  DynamicArray<double> numbers{*this, "DBL", "The numerical starting point values"};
} variableStartRecord{{"STPNTVAR", "Start point"}};

// Between which bounds searches keep a variable.
inline constinit const struct SearchIntervalFields : TableDefinition {
  Field<int> variable{*this, "VAR", "Record number of parent variable"};
  // 1 bounds of the variable itself, 2 of its standard normal.
  Field<int> space{*this, "SPA", "Bounds in: X-space=1, U-space=2"};
  // Lower bound in space 1 and 2, upper bound in space 1 and 2.
  Field<int[]> given{*this, "SPEC", kind::integers(4),
                     "Are the values specified? (0/1 : Unspec/Spec)"};
  Field<double[]> bounds{*this, "DBL", kind::doubleReals(4), "The numerical values of the bounds"};
} searchIntervalRecord{{"SEARVAR", "Search interval"}};

// The values of the options of a function; one array element for each option.
inline constinit const struct FunctionOptionFields : TableDefinition {
  // 1 function, 2 variable, 3 integral, 4 response surface.
  Field<int> ownerKind{*this, "TYPE", kind::integerKey(500),
                       "Parent type, function=1 or variable=2"};
  Field<int> owner{*this, "PARENT", "Record number of parent function or variable"};
  DynamicArray<int> kinds{*this, "OPTTYP", "Function option types"};
  DynamicArray<int> integers{*this, "OPTINT", "Function option integer options and menu entries"};
  DynamicArray<double> numbers{*this, "OPTDBL", "Double precision function options"};
  DynamicArray<std::string> texts{*this, "OPTTXT", "Text function options"};
} functionOptionRecord{{"FUNCOPT", "Function options"}};

// By how much a parameter moves when a derivative by it is formed.
inline constinit const struct IncrementFields : TableDefinition {
  // Variable, number of its parameter, kind of increment.
  Field<int[]> keys{*this, "IKEYS", kind::integersKey(3, 500),
                    "Record for variable, index of parameter, incrementtype."};
  Field<double> increment{*this, "INCVAL", "Parameter increment"};
} incrementRecord{{"PARINC", "Parameter increments"}};

// The result of an analysis.
inline constinit const struct ResultFields : TableDefinition {
  Field<std::string> key{*this, "CKEY", kind::textKey(12, 500), "Name in upper case of result"};
  Field<std::string> name{*this, "NAME", kind::text(12), "Name of result"};
  Field<std::string> description{*this, "DESC", kind::text(80), "Description of result"};
  DynamicArray<std::string> integerNames{*this, "IVL.KEY", "Keys to integer values"};
  DynamicArray<int> integerValues{*this, "IVL.VAL", "Integer values"};
  DynamicArray<std::string> numberNames{*this, "DVL.KEY", "Keys to double precision values"};
  DynamicArray<double> numberValues{*this, "DVL.VAL", "Double precision values"};
  DynamicArray<int> stateIntegers{*this, "IVEC", "IVEC"};
  DynamicArray<double> stateNumbers{*this, "RVEC", "RVEC"};
  DynamicArray<std::string> stateTexts{*this, "CVEC", "CVEC"};
  DynamicArray<std::string> identifications{*this, "ID", "IDs in use with this result"};
  DynamicArray<std::string> externalTexts{*this, "EXT.CHAR", "External programs character info"};
} resultRecord{{"RESULT", "Results header"}};

// A line of the run history.
inline constinit const struct HistoryFields : TableDefinition {
  Field<std::string> text{*this, "TXT", kind::varyingText, "One line of text"};
} historyRecord{{"HIS", "Results history"}};

// A part of a result; its arrays are settings whose keys begin with the identification.
inline constinit const struct ResultPartFields : TableDefinition {
  Field<std::string> key{*this, "CKEY", kind::textKey(6, 500), "Value of ID"};
  // Result, type, level, two numbers, step of the study, object.
  Field<int[]> keys{*this, "IKEYS", kind::integersKey(7, 500),
                    "Integer keys (result, type, part, cut, par-study, level)"};
} resultPartRecord{{"RES-ID", "Results IDs"}};

// The name of a coordinate or of a parameter, such as X-1 or X-Mean.
inline constinit const struct CoordinateNameFields : TableDefinition {
  Field<std::string> key{*this, "CKEY", kind::textKey(25, 500),
                         "Upper case of coordinate or parameter name"};
  Field<std::string> text{*this, "TEXT", kind::text(25), "Coordinate or parameter name"};
  // Type, subtype, variable, number of the coordinate or parameter.
  Field<int[]> keys{*this, "IKEYS", kind::integersKey(4, 500),
                    "Integer keys (type1, type2, record, coord)"};
} coordinateNameRecord{{"COORDNAM", "Coordinate and parameter names: X-1 X-Mean"}};

// A record that only the application may change.
inline constinit const struct ProtectionFields : TableDefinition {
  Field<int> protectedRecord{*this, "RECORD", kind::integerKey(500),
                             "Record number of write protected data"};
} protectionRecord{{"WRIPRO", "Write Protection"}};

}  // namespace korvelt
