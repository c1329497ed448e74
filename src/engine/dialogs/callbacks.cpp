#include "engine/dialogs/callbacks.h"

#include "engine/dialogs/lists.h"

namespace korvelt {

void CBREGI() {
  fileEngineLists();
  fileVariableDialogs();
  fileEventDialogs();
  fileObjectDialogs();
  fileRunDialogs();
  filePrintDialogs();
}

}  // namespace korvelt
