// Tables that reports of several methods have in common. Each prints one part of the current
// result.
#pragma once

#include <string_view>

#include "base/listing/report_table.h"
#include "base/status.h"
#include "engine/results/queries.h"

namespace korvelt {

// How a table stands among others.
enum class Within {
  Alone,    // it begins a listing, with a heading of its own
  Listing,  // of such tables: it follows another one
  Report    // of everything about a result
};

// What the other words of a report's header say: "FORM/SORM ANALYSIS".
std::string_view headerOfMethod(const StoredResult& result);

struct SensitivityTable {
  const ResultItem<double>& derivatives;
  std::string_view column;    // "dBeta/dPar"
  std::string_view quantity;  // "Beta"
  double value = 0;           // of the quantity

  // Of simulations: the standard deviations of the derivatives, and their column.
  const ResultItem<double>* deviations = nullptr;
  std::string_view deviationColumn = {};

  // Of a simulated object with several coordinates: which one, from 1, and its name.
  int coordinate = 1;
  std::string coordinateName = {};
};
Status RPSENS(const StoredPart& part, Within within, const StoredResult& result,
              const SensitivityTable& table);

// By how much a result changes when the parameter grows by the part of it that the settings tell.
// None where the parameter is nearly 0.
std::optional<double> RPSNMS(double derivative, double parameter);

// The importance factors, the largest ones first, and the members of their groups.
Status RPIMPF(const StoredPart& part, Within within, const StoredResult& result);

}  // namespace korvelt
