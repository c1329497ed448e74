// The settings of a model that has just been opened, and the listing that they shape.
#include <algorithm>

#include "app/model.h"
#include "app/program.h"
#include "base/files.h"
#include "base/hooks.h"
#include "base/listing/devices.h"
#include "base/listing/page_writer.h"
#include "base/listing/print_table.h"
#include "base/messages.h"
#include "database/settings.h"
#include "database/standard_settings.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// The entries of the Set menu that apply from the beginning; the others wait until there is
// something that they are for.
constexpr std::string_view offeredInNewModels[] = {
    "VLD SET CMPNAM",  "VLD SET DISPLAY", "VLD SET DRAWING", "VLD SET GRAPH", "VLD SET GRA HIS",
    "VLD SET GRA LIN", "VLD SET GRA PIE", "VLD SET GRA X",   "VLD SET GRA Y", "VLD SET GRA Z",
    "VLD SET PLOT",    "VLD SET PRINT",   "VLD SET TITLE"};
constexpr std::string_view offeredInOldModels[] = {"VLD SET GRA HIS", "VLD SET GRA PIE",
                                                   "VLD SET TITLE"};

void offer(std::span<const std::string_view> menuEntries) {
  constexpr int offered = -1;
  for (std::string_view entry : menuEntries) DACHIC(entry, offered);
}

// A model may come from somebody else, with files that he has chosen.
void tellOfChosenFile(std::string_view what, std::string_view prefixKey, std::string_view nameKey,
                      const std::string& usual) {
  const std::string chosen = DAGETC(prefixKey) + DAGETC(nameKey);
  if (chosen == usual) return;
  line("This model sends its", what, "to:");
  line(chosen);
  MSGUSE(0);
}

}  // namespace

int installSettings(std::string_view prefix, std::string_view name, ModelStatus status) {
  DASDIR(DSCDIR());
  if (status == ModelStatus::IsOld) resetSettingsAtOpening();
  if (int failed = DASTDS(prefix, name, modelKind().program, modelUnit)) return failed;
  const std::string usual = UTFNAM(prefix, name, "");
  tellOfChosenFile("listings", "FIL PRT PRFX", "FIL PRT NAME", usual);
  tellOfChosenFile("plots", "FIL PLO PRFX", "FIL PLO NAME", usual);
  if (status == ModelStatus::IsNew)
    offer(offeredInNewModels);
  else
    offer(offeredInOldModels);
  // In windows pictures stand in the window, whatever an earlier run has done with them.
  if (isInWindows()) DACHIC("DISP DEVICE", hooks().displays.standard);
  DAOPTS();
  return 0;
}

int KRVPTI() {
  PTPDEF();
  // The Print dialog offers the page of the option PRINT-PAGESIZE; it takes no shorter one.
  constexpr int shortestPage = 5;
  DACHIC("PRINT PAG-HE", std::max(NLPAGE(), shortestPage));
  PTINIT(DAGEIC("FIL DMP UNIT"));
  int device;
  int failed = PTPHDG(DAGETC("SYSTEM NAME"), modelKind().program);
  if (!failed) failed = PTDDEV("FILE", DAGEIC("FIL PRT UNIT"), PrintDevice::Listing, device);
  if (!failed) failed = PTDDEV("SCREEN", UTUNIT().output, PrintDevice::Screen, device);
  if (!failed) failed = PTSDEV("SCREEN", device);
  if (failed) say(3, {PTMTXT(failed)});
  return failed;
}

}  // namespace korvelt
