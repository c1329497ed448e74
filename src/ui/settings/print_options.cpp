#include <string>

#include "base/listing/print_devices.h"
#include "database/settings.h"
#include "ui/settings/setting_items.h"
#include "ui/settings/special_dialogs.h"

namespace korvelt {
namespace {

enum Destination { toScreen = 1, toFile = 2, toSeparatedFile = 3 };
enum Orientation { landscape = 1, portrait = 2, wideAndLong = 3 };

constexpr SettingChoice destinations[] = {
    {"Screen", toScreen}, {"File", toFile}, {"Csv File", toSeparatedFile}};
constexpr SettingChoice orientations[] = {
    {"Landscape", landscape}, {"Portrait", portrait}, {"WideAndLong", wideAndLong}};

const SettingItem items[] = {
    {"Dest", "PRINT DESTIN", destinations}, {"Page", "PRINT ORIENT", orientations},
    {"Nline", "PRINT SCR-HE", integerItem}, {"Pline", "PRINT PAG-HE", integerItem},
    {"Prfx", "FIL PRT PRFX", textItem},     {"Name", "FIL PRT NAME", textItem},
};

struct Device {
  std::string_view name;
  PrintDevice kind;
  int lines;
};

Device deviceFor(int destination) {
  constexpr int endless = 100000;
  switch (destination) {
    case toFile:
      return {"FILE", PrintDevice::Listing, DAGEIC("PRINT PAG-HE")};
    case toSeparatedFile:
      return {"CSVFILE", PrintDevice::Separated, endless};
    default:
      return {"SCREEN", PrintDevice::Screen, DAGEIC("PRINT SCR-HE")};
  }
}

int pageWidth() {
  switch (DAGEIC("PRINT ORIENT")) {
    case landscape:
      return 131;
    case wideAndLong:
      return 1310;
    default:
      return 79;
  }
}

std::string printFile() { return DAGETC("FIL PRT PRFX") + '\n' + DAGETC("FIL PRT NAME"); }

// Gives the print file its name, unless it is in use with this name already.
bool nameFile(int destination, std::string_view device, bool hasNewName) {
  static int lastNamed = 0;
  const int inUse = DAGEIC("FIL PRT STAT");  // the number of its device
  if (inUse > 0 && destination == lastNamed && !hasNewName) return true;
  if (inUse > 0 && PTCFIL(inUse) != 0) return false;
  DACHIC("FIL PRT STAT", 0);
  if (PTDFIL(device, DAGETC("FIL PRT PRFX"), DAGETC("FIL PRT NAME")) != 0) return false;
  lastNamed = destination;
  return true;
}

void setPage(const Device& device) {
  const int unit = device.kind == PrintDevice::Screen ? 0 : DAGEIC("FIL PRT UNIT");
  int number = 0;
  (void)PTDDEV(device.name, unit, device.kind, number);  // or finds the one that exists
  (void)DEVPAG(number, device.lines, pageWidth());
}

bool selectDevice(int destination, bool fileHasNewName) {
  const Device device = deviceFor(destination);
  setPage(deviceFor(toScreen));
  setPage(device);
  if (destination != toScreen && !nameFile(destination, device.name, fileHasNewName)) return false;
  int number;
  if (PTSDEV(device.name, number) != 0) return false;
  if (destination != toScreen) DACHIC("FIL PRT STAT", number);
  return true;
}

}  // namespace

int showPrintOptions() { return showSettings(items); }

int storePrintOptions() {
  const int destinationBefore = DAGEIC("PRINT DESTIN");
  const std::string fileBefore = printFile();
  if (const int status = storeSettings(items); status != 0) return status;
  if (selectDevice(DAGEIC("PRINT DESTIN"), printFile() != fileBefore)) return 0;
  DACHIC("PRINT DESTIN", destinationBefore);
  return 1;
}

}  // namespace korvelt
