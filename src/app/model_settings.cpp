// The settings of a model that has just been opened, and the listing that they shape.
#include <algorithm>

#include "app/model.h"
#include "app/program.h"
#include "base/files.h"
#include "base/hooks.h"
#include "base/listing/devices.h"
#include "base/listing/page_writer.h"
#include "base/listing/print_table.h"
#include "base/refusal.h"
#include "database/settings.h"
#include "database/standard_settings.h"
#include "ui/activation/run.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// The entries of the Set menu that apply from the beginning; the others wait until there is
// something that they are for.
using MenuMark = const Setting<int>*;
constexpr MenuMark offeredInNewModels[] = {
    &setMenuMarks.company,    &setMenuMarks.display, &setMenuMarks.drawing, &setMenuMarks.graph,
    &setMenuMarks.histograms, &setMenuMarks.lines,   &setMenuMarks.pies,    &setMenuMarks.xAxis,
    &setMenuMarks.yAxis,      &setMenuMarks.zAxis,   &setMenuMarks.plot,    &setMenuMarks.print,
    &setMenuMarks.title};
constexpr MenuMark offeredInOldModels[] = {&setMenuMarks.histograms, &setMenuMarks.pies,
                                           &setMenuMarks.title};

void offer(std::span<const MenuMark> menuEntries) {
  constexpr int offered = -1;
  for (const MenuMark entry : menuEntries) set(*entry, offered);
}

// A model may come from somebody else, with files that he has chosen.
void tellOfChosenFile(std::string_view what, const Setting<std::string>& prefix,
                      const Setting<std::string>& name, const std::string& usual) {
  const std::string chosen = get(prefix) + get(name);
  if (chosen == usual) return;
  line("This model sends its", what, "to:");
  line(chosen);
  MSGUSE(Level::Information);
}

}  // namespace

Status installSettings(std::string_view prefix, std::string_view name, ModelStatus status) {
  DASDIR(DSCDIR());
  if (status == ModelStatus::IsOld) resetSettingsAtOpening();
  if (DASTDS(prefix, name, modelKind().program, modelUnit) != Status::Ok) return Status::Failed;
  const std::string usual = UTFNAM(prefix, name, "");
  tellOfChosenFile("listings", fileSettings.printPrefix, fileSettings.printName, usual);
  tellOfChosenFile("plots", fileSettings.plotPrefix, fileSettings.plotName, usual);
  if (status == ModelStatus::IsNew)
    offer(offeredInNewModels);
  else
    offer(offeredInOldModels);
  // In windows pictures stand in the window, whatever an earlier run has done with them.
  if (isInWindows()) set(displaySettings.device, hooks().displays.standard);
  if (!DAOPTS()) noteRefusedCommand();
  return Status::Ok;
}

Status KRVPTI() {
  PTPDEF();
  // The Print dialog offers the page of the option PRINT-PAGESIZE; it takes no shorter one.
  constexpr int shortestPage = 5;
  set(printSettings.pageLines, std::max(NLPAGE(), shortestPage));
  PTINIT(get(fileSettings.dumpUnit));
  int device;
  using enum PrintStatus;
  PrintStatus status = PTPHDG(get(programSettings.system), modelKind().program);
  if (status == Ok)
    status = PTDDEV("FILE", get(fileSettings.printUnit), PrintDevice::Listing, device);
  if (status == Ok) status = PTDDEV("SCREEN", UTUNIT().output, PrintDevice::Screen, device);
  if (status == Ok) status = PTSDEV("SCREEN", device);
  return status == Ok ? Status::Ok : refuseAt(Level::StrongWarning, PTMTXT(status));
}

}  // namespace korvelt
