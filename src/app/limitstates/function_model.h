// The variable of the engine that computes a function of the application for a fatigue point or an
// inspection. The records that describe it set options and feed the groups of inputs:
//
//   FunctionModel model(libraryName::snFailure);
//   if (CMNLSI(model) != Status::Ok || FAPLSI(model, weld) != Status::Ok || ...)
//     return Status::Failed;
//   return model.update("W1-SNFail", "SN failure limit state for fatigue point W1");
//
// Every argument then finds its parameter in the record that feeds its group. Those that no
// parameter gives are set by name.
//
// Routines return Ok, or Failed after a recorded error; message lines say why.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "app/limitstates/inputs.h"
#include "app/tables/welds.h"
#include "base/status.h"
#include "engine/functions/function_options.h"
#include "engine/objects/variables.h"

namespace korvelt {

class FunctionModel {
 public:
  explicit FunctionModel(std::string_view function);

  // A menu takes the name of an entry. The option must exist.
  void option(std::string_view name, const OptionValue& value);
  // The record of a table, such as "SNM", with the values of its parameters.
  void record(std::string_view table, int record) { records_[std::string(table)] = record; }
  void argument(std::string_view name, const InputValue& value) { set_[name] = value; }

  Status update(std::string_view variable, std::string_view description) const;

  const std::string& function() const { return function_; }
  const FunctionOptions& options() const { return options_; }
  Status findArguments(InputValues& arguments) const;
  // The values (parameters/values.h) that arguments of this function have at present.
  Status valuesOf(const InputLists& inputs, std::vector<int>& values) const;

 private:
  // The value (parameters/values.h) that an argument has; noRecord, after a recorded error.
  int findValue(const InputArgument& argument, const InputLists& inputs) const;

  std::string function_;
  std::vector<FunctionOptionRule> rules_;
  FunctionOptions options_;
  std::map<std::string, int> records_;
  std::map<std::string_view, InputValue> set_;  // arguments
};

// The variable that a value of a parameter is in the engine.
InputValue inputOf(int value);

// ---- What the records of a weld contribute

// Start and end of the service life.
Status CMNLSI(FunctionModel& model);

// Its owner, a point or an inspection, and its geometry.
Status FAPLSI(FunctionModel& model, const Weld& weld);

// The design curve lies two standard deviations below the mean.
enum class CurveUse { Mean, Design };
Status SNMLSI(FunctionModel& model, const Weld& weld, CurveUse use);

// The stress ranges; of those from the sea also its waves and the force data.
Status STRLSI(FunctionModel& model, const Weld& weld);

// ---- For the sea (sea_model.cpp)
// The scatter diagrams of the wave directions, or none.
enum class UseOfWaves { All, None };
Status WSSLSI(FunctionModel& model, UseOfWaves use);
Status FSILSI(FunctionModel& model, const Weld& weld);

// ---- For crack growth (crack_model.cpp)
Status CGMLSI(FunctionModel& model, const Weld& weld);
// The geometry function must fit the law of the crack growth model.
Status CGFLSI(FunctionModel& model, const Weld& weld);
Status CGWLSI(FunctionModel& model, const Weld& weld);

}  // namespace korvelt
