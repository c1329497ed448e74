// The callbacks of the engine's dialogs, which the built-in description names (the texts
// engine_*.txt in app/menutext/). Each file of this folder files its own.
#pragma once

#include "base/banners.h"

namespace korvelt {

inline constexpr Banner engineBanner{
    "MIRUSK", "General Purpose Probabilistic Analysis Program", "5.1-01", "", "", " 6-OCT-2010"};

// Files them all, once, at the start.
void CBREGI();

void fileVariableDialogs();
void fileEventDialogs();
void fileFunctionDialogs();
void fileObjectDialogs();
void fileAssignmentDialogs();
void fileProcessDialogs();
void fileFunctionOptionDialog();
void fileSamplingDialog();
void fileStudyDialogs();
void fileStartingPointDialogs();
void fileSettingDialogs();
void fileSelectionDialogs();
void fileRunDialogs();
void filePrintDialogs();
void fileFunctionPrints();
void fileStudyPrints();
void fileDisplayDialogs();
void fileDistributionDisplays();
void fileGetDialogs();

}  // namespace korvelt
