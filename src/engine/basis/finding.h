// Finding the objects of a model: variables, events, functions and results by their names, and what
// can be asked of each.
//
// Names have at most 12 characters; a longer one is cut, and case does not matter. They are unique
// within a kind: an event and a variable may have the same name. None of these routines reports
// that an object does not exist; callers do, in their own words.
#pragma once

#include <string>
#include <string_view>

#include "database/setting_groups.h"
#include "engine/basis/schema.h"

namespace korvelt {

enum class ModelObject {
  Variable,
  Event,
  Function,
  SubLibrary,
  Result,
  ResultPart,  // by its identification of six characters
  Formula,
  Integral,
  ResponseSurface
};

// The record of an object, or noRecord.
int PDFIRE(ModelObject kind, std::string_view name);

// The name of a variable, event, function, result or sub-library; of a response surface the name of
// the function that it stands for. Blank for noRecord and for other records.
std::string PDGENA(int record);

// Whether the object exists; without a name, whether there is any of its kind.
bool PIEXOB(ModelObject kind, std::string_view name = {});

// Whether the model holds what a menu entry works on.
enum class Existing {
  Univariate,         // a variable with a fixed distribution of one coordinate: see PIISUV
  TwoUnivariates,     // two of them
  TwoOneDimensional,  // two random variables with one coordinate
  FittedUnivariate,   // one whose distribution is fitted
  Distribution,       // a variable of the type "DISTRIBUTION"
  FunctionVariable,   // a variable of the type "FUNCTION"
  Correlation,
  EventStart,          // an event with a starting point
  VariableStart,       // a variable with a starting point
  DefaultResult,       // the result that has the default name
  IntermediateResults  // a run history
};
bool PIEXOB(Existing what);

// How many objects of this kind there are, or univariates, or variables of the type "DISTRIBUTION".
int PIGENO(ModelObject kind);
int univariates();
int distributions();

// The description and the type of an object; blank when it does not exist.
std::string PIGEDE(ModelObject kind, std::string_view name);
std::string PIGETY(ModelObject kind, std::string_view name);

// ---- Questions about one record; false for noRecord and for records of other tables

bool PIISSE(int record);  // a single event
bool PIISCE(int record);  // a conditioned event
bool PIISDI(int record);  // a variable with a distribution from the library
bool PIISSP(int record);  // with a spline distribution
bool PIISDF(int record);  // with a fitted distribution
bool PIIS1D(int record);  // a variable with one coordinate; also a value that refers to an object
// A variable of one of these three types, with one coordinate, whose input values are numbers or
// constants.
bool PIISUV(int record);

// The number of coordinates of a variable.
int PIGEDM(int variable);

// The default of a text setting, whatever its value is at present.
std::string PIGEDT(const Setting<std::string>& setting);

}  // namespace korvelt
