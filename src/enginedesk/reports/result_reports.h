// Reports of a stored result, or of one step of its parameter study, as the menu "Print Result"
// prints them.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/status.h"
#include "enginedesk/reports/definition_reports.h"
#include "enginedesk/reports/heading.h"

namespace korvelt {

enum class ReportPart { Summary, All, Importance, Sensitivity };

// ---- By the kind of analysis

// FORM and SORM: events, unions, intersections, conditioned and nested events.
Status RPFSRS(ReportPart what, const StoredResult& result);

// Probabilities by simulation. Later summaries of a series go on where the first one ended.
Status RPPSRS(ReportPart what, const StoredResult& result, bool continuesSeries = false);

// Distributions by mean-value FORM, and by simulation. Later summaries of a series go on where the
// first one ended. `coordinate` names the only one that is wanted of an object with several.
Status RPMVFM(const StoredResult& result);
Status RPDSIM(ReportPart what, const StoredResult& result, bool continuesSeries = false,
              const std::string& coordinate = {});

// What a simulation has stored, as a distribution. `coordinates`, from 1, are those of the analysed
// object that are wanted: at least one, and only one where values are given.
Status RPSAMP(const DistributionPoints& points, const std::vector<int>& coordinates,
              const StoredResult& result);

// A variable along a discrete process.
Status RPDPRS(ReportPart what, const StoredResult& result, bool continuesSeries = false);

// One point that the engineer has chosen.
Status RPDETM(ReportPart what, const StoredResult& result);

// ---- Of any analysis

// What the methods have written about how they went.
Status RPINTM();

// How many coordinates the analysed object has.
int RPNCOO(const StoredResult& result);

// ---- A parameter study: a row for each step, a column for each value

struct StudyColumns {
  std::vector<std::string> names;
  std::vector<std::vector<std::optional<double>>> rows;  // as PIRSVL gives them
};

// The importance factors in a step, or of a result without a study, in the order of their
// labels in the common part.
std::vector<double> importanceFactors(const StoredResult& result);

// The importance factors of these variables in all steps.
StudyColumns RPPSIF(const StoredResult& result, const std::vector<std::string>& variables);

// `object` takes the place of the analysed object in the heading when it is not blank. Fails
// when the result has another number of steps.
Status RPPSPR(const StoredResult& result, StudiedItem kind, std::string_view object,
              const StudyColumns& columns);

}  // namespace korvelt
