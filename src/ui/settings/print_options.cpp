#include <string>

#include "base/listing/print_devices.h"
#include "database/standard_settings.h"
#include "ui/settings/setting_items.h"
#include "ui/settings/special_dialogs.h"

namespace korvelt {
namespace {

using To = PrintSettings::To;
using Page = PrintSettings::Page;
constexpr SettingChoice destinations[] = {
    {"Screen", To::Screen}, {"File", To::File}, {"Csv File", To::SeparatedFile}};
constexpr SettingChoice pages[] = {{"Landscape", Page::Landscape},
                                   {"Portrait", Page::Portrait},
                                   {"WideAndLong", Page::WideAndLong}};

const SettingItem items[] = {
    {"Dest", printSettings.destination, destinations},
    {"Page", printSettings.page, pages},
    {"Nline", printSettings.screenLines},
    {"Pline", printSettings.pageLines},
    {"Prfx", fileSettings.printPrefix},
    {"Name", fileSettings.printName},
};

struct Device {
  std::string_view name;
  PrintDevice kind;
  int lines;
};

Device deviceFor(To destination) {
  constexpr int endless = 100000;
  switch (destination) {
    case To::File:
      return {"FILE", PrintDevice::Listing, get(printSettings.pageLines)};
    case To::SeparatedFile:
      return {"CSVFILE", PrintDevice::Separated, endless};
    default:
      return {"SCREEN", PrintDevice::Screen, get(printSettings.screenLines)};
  }
}

int pageWidth() {
  switch (get(printSettings.page)) {
    case Page::Landscape:
      return 131;
    case Page::WideAndLong:
      return 1310;
    default:
      return 79;
  }
}

std::string printFile() {
  return get(fileSettings.printPrefix) + '\n' + get(fileSettings.printName);
}

// Gives the print file its name, unless it is in use with this name already.
bool nameFile(To destination, std::string_view device, bool hasNewName) {
  static To lastNamed = To::Screen;                 // none
  const int inUse = get(fileSettings.printDevice);  // the number of its device
  if (inUse > 0 && destination == lastNamed && !hasNewName) return true;
  if (inUse > 0 && PTCFIL(inUse) != PrintStatus::Ok) return false;
  set(fileSettings.printDevice, 0);
  if (PTDFIL(device, get(fileSettings.printPrefix), get(fileSettings.printName)) != PrintStatus::Ok)
    return false;
  lastNamed = destination;
  return true;
}

void setPage(const Device& device) {
  const int unit = device.kind == PrintDevice::Screen ? 0 : get(fileSettings.printUnit);
  int number = 0;
  (void)PTDDEV(device.name, unit, device.kind, number);  // or finds the one that exists
  (void)DEVPAG(number, device.lines, pageWidth());
}

bool selectDevice(To destination, bool fileHasNewName) {
  const Device device = deviceFor(destination);
  setPage(deviceFor(To::Screen));
  setPage(device);
  if (destination != To::Screen && !nameFile(destination, device.name, fileHasNewName))
    return false;
  int number;
  if (PTSDEV(device.name, number) != PrintStatus::Ok) return false;
  if (destination != To::Screen) set(fileSettings.printDevice, number);
  return true;
}

}  // namespace

Status showPrintOptions() { return showSettings(items); }

Status storePrintOptions() {
  const To destinationBefore = get(printSettings.destination);
  const std::string fileBefore = printFile();
  if (storeSettings(items) != Status::Ok) return Status::Failed;
  if (selectDevice(get(printSettings.destination), printFile() != fileBefore)) return Status::Ok;
  set(printSettings.destination, destinationBefore);
  return Status::Failed;
}

}  // namespace korvelt
