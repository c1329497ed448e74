// Reports of the current result, as the menu "Print Result" and parameter studies print them.
// Everything comes from the stored result.
//
// They return 0, also when the person stopped the output, or a status after a message.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "enginedesk/reports/definition_reports.h"
#include "enginedesk/reports/heading.h"

namespace korvelt {

enum class ReportPart { Summary, All, Importance, Sensitivity };

// ---- By the kind of analysis; `step` is that of a parameter study, from 1, or 0

// FORM and SORM: events, unions, intersections, conditioned and nested events.
[[nodiscard]] int RPFSRS(ReportPart what, int step);

// Probabilities by simulation. Later summaries of a series go on where the first one ended.
[[nodiscard]] int RPPSRS(ReportPart what, int step, bool continuesSeries = false);

// Distributions by mean-value FORM, and by simulation. Later summaries of a series go on where the
// first one ended. `coordinate` names the only one that is wanted of an object with several.
[[nodiscard]] int RPMVFM(int step);
[[nodiscard]] int RPDSIM(ReportPart what, int step, bool continuesSeries = false,
                         const std::string& coordinate = {});

// What a simulation has stored, as a distribution. `coordinates`, from 1, are those of the analysed
// object that are wanted: at least one, and only one where values are given.
[[nodiscard]] int RPSAMP(const DistributionPoints& points, const std::vector<int>& coordinates,
                         int step);

// A variable along a discrete process.
[[nodiscard]] int RPDPRS(ReportPart what, int step, bool continuesSeries = false);

// One point that the engineer has chosen.
[[nodiscard]] int RPDETM(ReportPart what, int step);

// ---- Of any analysis

// What the methods have written about how they went.
[[nodiscard]] int RPINTM();

// How many coordinates the analysed object has.
int RPNCOO(int step);

// ---- A parameter study: a row for each step, a column for each value

struct StudyColumns {
  std::vector<std::string> names;
  std::vector<std::vector<std::optional<double>>> rows;  // as PIRSVL gives them
};

// The importance factors in a step, or of a result without a study for 0, in the order of their
// labels in the common part.
std::vector<double> importanceFactors(int step);

// The importance factors of these variables in all steps.
StudyColumns RPPSIF(const std::vector<std::string>& variables);

// `object` takes the place of the analysed object in the heading when it is not blank. 1: the
// result has another number of steps.
[[nodiscard]] int RPPSPR(StudiedItem kind, std::string_view object, const StudyColumns& columns);

}  // namespace korvelt
