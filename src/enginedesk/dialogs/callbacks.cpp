#include "enginedesk/dialogs/callbacks.h"

#include "enginedesk/dialogs/lists.h"

namespace korvelt {

void CBREGI() {
  fileEngineLists();
  fileVariableDialogs();
  fileEventDialogs();
  fileFunctionDialogs();
  fileObjectDialogs();
  fileAssignmentDialogs();
  fileProcessDialogs();
  fileFunctionOptionDialog();
  fileSamplingDialog();
  fileStudyDialogs();
  fileStartingPointDialogs();
  fileSettingDialogs();
  fileSelectionDialogs();
  fileRunDialogs();
  filePrintDialogs();
  fileFunctionPrints();
  fileStudyPrints();
  fileDisplayDialogs();
  fileDistributionDisplays();
  fileGetDialogs();
}

}  // namespace korvelt
