#include "base/stop.h"

#include "base/end_process.h"
#include "base/files.h"

namespace korvelt {

void UTSTOP() { (void)UTCLSQ(UTUNIT().output); }

void UTEXIT(int status) { endProcess(status); }

void WALK() {
  for (const char* line : {"        ", "        ", " %PROGRAM WALKBACK BY AUXLIB:WALK:",
                           " _________________________________", "        ", " %NOT IMPLEMENTED"})
    writeRecord(UTUNIT().output, line);
}

}  // namespace korvelt
