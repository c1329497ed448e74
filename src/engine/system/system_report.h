// What an analysis of a system prints and stores.
#pragma once

#include <string>

#include "engine/system/cut_set.h"

namespace korvelt {

// Adds lines to the message that name the events of a cut set.
void EVDESC(const AnalysisModel& model, const CutSets& event, const CutSets::CutSet& cutSet);

// One line of results: "FORM  Reliability index:       3.0000". Undefined values say so.
void putIndex(std::string_view label, const std::optional<double>& index);
void putProbability(std::string_view label, const std::optional<double>& probability);

// Those of FORM and SORM that are defined, as reliability indices and as probabilities.
void printProbability(const std::optional<double>& logForm, const std::optional<double>& logSorm);
// The same where an equality takes part: then they are densities.
void printDensity(const std::optional<double>& logForm, const std::optional<double>& logSorm);

// One cut set (from 0), and the points at which it was linearised. Of a system with one cut set the
// values are those of the whole system.
Status FSCUT(Analysis& analysis, const CutSets& event, const SystemRequest& request, int cutSet,
             const SystemResult& system);

// The bounds of a union.
Status FSBOUN(Analysis& analysis, const CutSets& event, const SystemRequest& request,
              const SystemResult& system);

// ---- Shared with conditional results and processes

// 1 for each sensitivity parameter on which the events of a cut set depend, else 0.
std::vector<int> activeParameters(const AnalysisModel& model, const CutSets::CutSet& set);

std::optional<double> probabilityOf(const std::optional<double>& logP);

// The probabilities of FORM and SORM that are defined, their indices, and the sensitivities of SORM
// or else of FORM.
void storeProbability(ResultPart& part, const std::optional<double>& logForm,
                      const std::optional<double>& logSorm, Numbers byParameters, bool atStart);

// A density with its sensitivities.
void storeDensity(ResultPart& part, const std::optional<double>& logForm,
                  const std::optional<double>& logSorm, Numbers byParameters);

// Says what speaks against the design points, unless that was so in the step before.
void tellDoubt(const CutSetLinearisation& found, const CutSetLinearisation* before);

}  // namespace korvelt
