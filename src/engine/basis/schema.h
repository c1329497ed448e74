// The tables of the engine. They hold all that an engineer defines (variables, functions, events)
// and all results. Fields are used by their handles:
//
//   const int dimension = get(variable, variableRecord::dimension);
//   put(variable, variableRecord::name, "Load", variableRecord::dimension, 1);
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
namespace valueRecord {
inline const Table table("VALUE");
// 1 number, 2 whole object, 3 one coordinate of it, 4 coordinate 0.
inline const Field<int> type("VALUE.ITYPE");
inline const Field<int> object("VALUE.RECORD");     // the variable or event; noRecord for a number
inline const Field<int> coordinate("VALUE.COORD");  // of types 2 to 4
inline const Field<double> number("VALUE.DBL");     // of type 1
inline const Field<int> owner("VALUE.FROM.REC");
inline const Field<std::string> ownerField("VALUE.FROM.FLD");  // such as "EVENT.LHS"
inline const Field<int> sensitive("VALUE.SENS");               // 1: sensitivities by it are wanted
}  // namespace valueRecord

// A random variable, or any other quantity that has a name.
namespace variableRecord {
inline const Table table("VARIABLE");
inline const Field<std::string> key("VARIABLE.CKEY");  // the name in capitals
inline const Field<int> self("VARIABLE.REC");          // its own address
inline const Field<std::string> name("VARIABLE.NAME");
inline const Field<std::string> description("VARIABLE.DESC");
inline const Field<std::string> type("VARIABLE.TYPE");      // a variableType
inline const Field<std::string> reference("VARIABLE.REF");  // name of its distribution or function
inline const Field<int> dimension("VARIABLE.DIM");
inline const Field<int> inputSequence("VARIABLE.INSEQ");
inline const DynamicArray<int> values("VARIABLE.VAL");  // valueRecords of its input
inline const DynamicArray<int> fitted("VARIABLE.FIT");  // positions, fitted first
inline const DynamicArray<double> fractiles("VARIABLE.FRAC");
inline const DynamicArray<double> probabilities("VARIABLE.CUMPRB");
inline const DynamicArray<double> weights("VARIABLE.WEIGHT");
inline const DynamicArray<double> splineOptions("VARIABLE.OPT");
// Parameters as the distributions compute with them.
inline const DynamicArray<double> computed("VARIABLE.CMP");
inline const Field<int> extreme("VARIABLE.EXT");  // power of an extreme value distribution
inline const Field<int> lower("VARIABLE.LOW");    // valueRecord: where it is cut off
inline const Field<int> upper("VARIABLE.UPP");
inline const DynamicArray<int> conditioning("VARIABLE.CONDIT");  // variables
inline const Field<int> timeDerivative("VARIABLE.TIMDER");       // a variable
inline const Field<int> start("VARIABLE.STP");                   // variableStartRecord
inline const Field<int> subLevel("VARIABLE.INTLEV");
inline const Field<int> options("VARIABLE.FOP");  // functionOptionRecord
inline const Field<int> process("VARIABLE.PRC");
inline const Field<int> searchInterval("VARIABLE.SIN");        // searchIntervalRecord
inline const Field<int> simulationDensity("VARIABLE.SIMVAR");  // a variable
inline const DynamicArray<double> strata("VARIABLE.STRATA");
}  // namespace variableRecord

// The correlation of two variables, entered in one of its two forms.
namespace correlationRecord {
inline const Table table("CORREL");
inline const Field<int> first("CORREL.RV1");
inline const Field<int> second("CORREL.RV2");
inline const Field<std::string> type("CORREL.TYPE");  // "BASIC" or "NORMALIZED"
inline const Field<int> basic("CORREL.BASIC");        // valueRecord, as is the next one
inline const Field<int> normalized("CORREL.NORMAL");
}  // namespace correlationRecord

// From one step to the next, a coordinate takes over the value of another one.
namespace stepUpdateRecord {
inline const Table table("STEPUPD");
// Variable and coordinate that change, then those that give the value.
inline const Field<int[]> coordinates("STEPUPD.SUP");
}  // namespace stepUpdateRecord

// A sub-library of functions.
namespace subLibraryRecord {
inline const Table table("SUBLIB");
inline const Field<std::string> key("SUBLIB.CKEY");
inline const Field<std::string> name("SUBLIB.NAME");
inline const Field<std::string> description("SUBLIB.DESC");
inline const Field<int> number("SUBLIB.NUMBER");
inline const Field<int> selected("SUBLIB.SELECT");  // 1: lists offer its functions
inline const DynamicArray<std::string> functions("SUBLIB.FUNNAM");
}  // namespace subLibraryRecord

// A function, whatever sub-library it belongs to.
namespace functionRecord {
inline const Table table("FUNCTION");
inline const Field<int> self("FUNCTION.REC");
inline const Field<std::string> key("FUNCTION.CKEY");
inline const Field<std::string> name("FUNCTION.NAME");
inline const Field<std::string> description("FUNCTION.DESC");
inline const Field<int> coordinates("FUNCTION.DIM");
inline const Field<int> subLibrary("FUNCTION.SUBLIB");
// In its sub-library; for those of the model the record below.
inline const Field<int> number("FUNCTION.FUNCNO");
inline const Field<int> arguments("FUNCTION.NARG");  // 0: any number
inline const Field<int> options("FUNCTION.FOP");     // functionOptionRecord
inline const Field<int> integral("FUNCTION.INT");    // integralRecord
inline const Field<int> surface("FUNCTION.RSU");     // surfaceRecord
inline const Field<int> formula("FUNCTION.SYM");     // formulaRecord
}  // namespace functionRecord

// What a formula adds to its function.
namespace formulaRecord {
inline const Table table("SYMFUNC");
inline const Field<int> self("SYMFUNC.REC");
inline const Field<std::string> key("SYMFUNC.CKEY");
inline const Field<std::string> name("SYMFUNC.NAME");
inline const Field<std::string> description("SYMFUNC.DESC");
inline const Field<int> arguments("SYMFUNC.NARG");
inline const Field<int> nameLength("SYMFUNC.NARN");
inline const Field<int> descriptionLength("SYMFUNC.NARD");
inline const DynamicArray<std::string> argumentNames("SYMFUNC.ARGNAM");
inline const DynamicArray<std::string> argumentDescriptions("SYMFUNC.ARGDES");
inline const DynamicArray<int> integers("SYMFUNC.ISYM");
inline const DynamicArray<std::string> texts("SYMFUNC.TSYM");
inline const DynamicArray<double> numbers("SYMFUNC.DSYM");
}  // namespace formulaRecord

// What an integral adds to its function.
namespace integralRecord {
inline const Table table("INTFUNC");
inline const Field<int> self("INTFUNC.REC");
inline const Field<std::string> key("INTFUNC.CKEY");
inline const Field<std::string> name("INTFUNC.NAME");
inline const Field<std::string> description("INTFUNC.DESC");
inline const Field<int> arguments("INTFUNC.NARG");
inline const Field<int> nameLength("INTFUNC.NARN");
inline const DynamicArray<std::string> argumentNames("INTFUNC.ARGNAM");
inline const Field<int> descriptionLength("INTFUNC.NARD");
inline const DynamicArray<std::string> argumentDescriptions("INTFUNC.ARGDES");
inline const Field<int> integrand("INTFUNC.INTFUN");  // functionRecord
inline const Field<int> integrandArguments("INTFUNC.IFNARG");
inline const Field<std::string> method("INTFUNC.METHOD");
inline const DynamicArray<std::string> texts("INTFUNC.TXT");
inline const DynamicArray<int> integers("INTFUNC.INT");
inline const DynamicArray<double> numbers("INTFUNC.DBL");
}  // namespace integralRecord

// What a response surface adds to its function.
namespace surfaceRecord {
inline const Table table("RSUFUNC");
inline const Field<int> self("RSUFUNC.REC");
inline const Field<std::string> key("RSUFUNC.CKEY");
inline const Field<std::string> name("RSUFUNC.NAME");
inline const Field<std::string> description("RSUFUNC.DESC");
inline const Field<std::string> approximatedKey("RSUFUNC.RFCKEY");
inline const Field<std::string> approximatedName("RSUFUNC.RFNAME");
inline const Field<std::string> approximatedDescription("RSUFUNC.RFDESC");
inline const Field<int> arguments("RSUFUNC.NARG");
inline const Field<int> nameLength("RSUFUNC.NARN");
inline const Field<int> textLength("RSUFUNC.NAPC");
inline const DynamicArray<std::string> argumentNames("RSUFUNC.ARGNAM");
inline const Field<int> descriptionLength("RSUFUNC.NARD");
inline const DynamicArray<std::string> argumentDescriptions("RSUFUNC.ARGDES");
inline const Field<int> approximated("RSUFUNC.APPFUN");  // functionRecord
inline const Field<int> approximatedArguments("RSUFUNC.AFNARG");
// FunctionOptionRecord, of the approximated function.
inline const Field<int> options("RSUFUNC.FOP");
inline const DynamicArray<std::string> texts("RSUFUNC.TXT");
inline const DynamicArray<int> terms("RSUFUNC.INT");
inline const DynamicArray<double> coefficients("RSUFUNC.DBL");
}  // namespace surfaceRecord

// An event: a comparison of two values, or a combination of events.
namespace eventRecord {
inline const Table table("EVENT");
inline const Field<std::string> key("EVENT.CKEY");
inline const Field<int> self("EVENT.REC");
inline const Field<std::string> name("EVENT.NAME");
inline const Field<std::string> description("EVENT.DESC");
// an eventType.
inline const Field<std::string> type("EVENT.TYPE");
// ValueRecord, as is the right side; noRecord unless it is single.
inline const Field<int> left("EVENT.LHS");
inline const Field<std::string> relation("EVENT.EVE");  // <, =, >, <= or >=
inline const Field<int> right("EVENT.RHS");
inline const DynamicArray<int> subevents("EVENT.SUB");  // valueRecords
inline const Field<int> start("EVENT.STP");             // eventStartRecord
inline const Field<int> measured("EVENT.MSV");          // valueRecord
}  // namespace eventRecord

// Where the search for the design point of an event starts.
namespace eventStartRecord {
inline const Table table("STARTPNT");
inline const Field<int> event("STARTPNT.EVE");
inline const DynamicArray<int> variables("STARTPNT.RV");
inline const DynamicArray<int> coordinates("STARTPNT.COORD");
inline const DynamicArray<int> given("STARTPNT.SPEC");
inline const DynamicArray<double> numbers("STARTPNT.DBL");
}  // namespace eventStartRecord

// Where searches start in the coordinates of a variable.
namespace variableStartRecord {
inline const Table table("STPNTVAR");
inline const Field<int> variable("STPNTVAR.VAR");
inline const DynamicArray<int> given("STPNTVAR.SPEC");
inline const DynamicArray<double> numbers("STPNTVAR.DBL");
}  // namespace variableStartRecord

// Between which bounds searches keep a variable.
namespace searchIntervalRecord {
inline const Table table("SEARVAR");
inline const Field<int> variable("SEARVAR.VAR");
// 1 bounds of the variable itself, 2 of its standard normal.
inline const Field<int> space("SEARVAR.SPA");
// Lower bound in space 1 and 2, upper bound in space 1 and 2.
inline const Field<int[]> given("SEARVAR.SPEC");
inline const Field<double[]> bounds("SEARVAR.DBL");
}  // namespace searchIntervalRecord

// The values of the options of a function; one array element for each option.
namespace functionOptionRecord {
inline const Table table("FUNCOPT");
// 1 function, 2 variable, 3 integral, 4 response surface.
inline const Field<int> ownerKind("FUNCOPT.TYPE");
inline const Field<int> owner("FUNCOPT.PARENT");
inline const DynamicArray<int> kinds("FUNCOPT.OPTTYP");
inline const DynamicArray<int> integers("FUNCOPT.OPTINT");
inline const DynamicArray<double> numbers("FUNCOPT.OPTDBL");
inline const DynamicArray<std::string> texts("FUNCOPT.OPTTXT");
}  // namespace functionOptionRecord

// By how much a parameter moves when a derivative by it is formed.
namespace incrementRecord {
inline const Table table("PARINC");
// Variable, number of its parameter, kind of increment.
inline const Field<int[]> keys("PARINC.IKEYS");
inline const Field<double> increment("PARINC.INCVAL");
}  // namespace incrementRecord

// The result of an analysis.
namespace resultRecord {
inline const Table table("RESULT");
inline const Field<std::string> key("RESULT.CKEY");
inline const Field<std::string> name("RESULT.NAME");
inline const Field<std::string> description("RESULT.DESC");
inline const DynamicArray<std::string> integerNames("RESULT.IVL.KEY");
inline const DynamicArray<int> integerValues("RESULT.IVL.VAL");
inline const DynamicArray<std::string> numberNames("RESULT.DVL.KEY");
inline const DynamicArray<double> numberValues("RESULT.DVL.VAL");
inline const DynamicArray<int> stateIntegers("RESULT.IVEC");
inline const DynamicArray<double> stateNumbers("RESULT.RVEC");
inline const DynamicArray<std::string> stateTexts("RESULT.CVEC");
inline const DynamicArray<std::string> identifications("RESULT.ID");
inline const DynamicArray<std::string> externalTexts("RESULT.EXT.CHAR");
}  // namespace resultRecord

// A line of the run history.
namespace historyRecord {
inline const Table table("HIS");
inline const Field<std::string> text("HIS.TXT");
}  // namespace historyRecord

// A part of a result; its arrays are settings whose keys begin with the identification.
namespace resultPartRecord {
inline const Table table("RES-ID");
inline const Field<std::string> key("RES-ID.CKEY");  // the identification: six characters
// Result, type, level, two numbers, step of the study, object.
inline const Field<int[]> keys("RES-ID.IKEYS");
}  // namespace resultPartRecord

// The name of a coordinate or of a parameter, such as X-1 or X-Mean.
namespace coordinateNameRecord {
inline const Table table("COORDNAM");
inline const Field<std::string> key("COORDNAM.CKEY");  // the name in capitals
inline const Field<std::string> text("COORDNAM.TEXT");
// Type, subtype, variable, number of the coordinate or parameter.
inline const Field<int[]> keys("COORDNAM.IKEYS");
}  // namespace coordinateNameRecord

// A record that only the application may change.
namespace protectionRecord {
inline const Table table("WRIPRO");
inline const Field<int> protectedRecord("WRIPRO.RECORD");
}  // namespace protectionRecord

}  // namespace korvelt
