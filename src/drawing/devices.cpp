#include "drawing/devices.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <fstream>
#include <utility>

#include "base/files.h"
#include "base/hooks.h"
#include "base/io_status.h"
#include "base/refusal.h"
#include "drawing/output.h"
#include "drawing/state.h"
#include "graphics/drivers/devices.h"
#include "graphics/kernel/workstations.h"
#include "platform/disc_file.h"

namespace korvelt {
namespace {

struct PageSize {
  int longMm, shortMm;
};
constexpr PageSize pageSizes[] = {{1128, 780}, {780, 564}, {564, 390},
                                  {390, 282},  {282, 195}, {195, 141}};

constexpr int a4 = 4;

struct PlotFile {
  std::string name;  // empty: none is open
  int device = 0;
  int pageSize = 0;  // as it was when the file was opened, like the colours
  bool colour = false;
  std::ofstream stream;
};

struct Output {
  int device = screenDevice;
  std::vector<int> displays;  // that are open
  PlotFile file;
  PlotSettings settings;
  ScreenWindow window;
  bool toldOfNoScreen = false;
};
Output output;

constexpr double pageTop = 0.94;  // above it nothing is drawn

// The shorter side of the chosen page, as a share of the sheet that the device has.
double chosenPage() {
  const int page = output.device == printerDevice ? a4 : output.file.pageSize;
  return pageSizes[page].shortMm / 1000.0 / GXQWSC().metres;
}
bool sheetIsTooSmall() {
  constexpr double margins = 0.1;
  return chosenPage() > 1 + margins;
}

Status closePlotFile() {
  PlotFile& file = output.file;
  if (file.name.empty()) return Status::Ok;
  const bool isDrawn = GXCLOS(file.device);
  file.stream.close();
  const std::string name = std::exchange(file.name, "");
  if (isDrawn && !file.stream.fail()) {
    say(0, {"Closed plot file:", name});
    return Status::Ok;
  }
  say(2, {"Ploven error: Cannot close plot file:", name, "It is not complete: the disc is full?"});
  return Status::Failed;
}

Status refuseFile(const std::string& name, std::string_view why) {
  say(2, {"Ploven error: Cannot open plot file:", name, why});
  return Status::Failed;
}

Status openPlotFile(const Device& device) {
  const PlotSettings& settings = output.settings;
  PlotFile& file = output.file;
  const std::string name = UTFNAM(settings.prefix, settings.name, device.extension);
  if (name == file.name) {
    if (settings.pageSize != file.pageSize || settings.colour != file.colour)
      say(2, {"The plot file " + name + " keeps the page size and the colours that it began with.",
              "Give the next plot file another name to change them."});
    GXSLWS(device.code);
    GXCLRW(device.code);
    return Status::Ok;
  }
  if (closePlotFile() != Status::Ok) return Status::Failed;
  if (!isFileName(name)) return refuseFile(name, "No file can have this name.");
  if (UTBACK(name, name + ".bak") < 0) return refuseFile(name, "The older file can't be kept.");
  file.stream = std::ofstream(name, std::ios::binary | onlyNewFile);
  if (!file.stream) return refuseFile(name, UTSERR(errno));

  // Sheets smaller than A4 are drawn on A4.
  const PageSize& sheet = pageSizes[std::min(settings.pageSize, 4)];
  if (GXOPEN(device.code, {.file = &file.stream,
                           .colour = settings.colour,
                           .pageSize = settings.pageSize,
                           .longMm = sheet.longMm,
                           .shortMm = sheet.shortMm}) != Status::Ok)
    return Status::Failed;
  file.name = name;
  file.device = device.code;
  file.pageSize = settings.pageSize;
  file.colour = settings.colour;
  say(0, {"Opened plot file:", name});
  if (sheetIsTooSmall())
    say(2, {"The largest sheet of the plotter is smaller than the chosen page.",
            "The picture is drawn on that."});
  return Status::Ok;
}

Status openPrinter() {
  const PageSize& sheet = pageSizes[a4];
  if (GXOPEN(printerDevice, {.longMm = sheet.longMm, .shortMm = sheet.shortMm}) != Status::Ok)
    return Status::Failed;
  say(0, "Online printer connected");
  return Status::Ok;
}

Status openDisplay(const Device& device) {
  if (std::ranges::find(output.displays, device.code) != output.displays.end()) {
    GXSLWS(device.code);
    GXCLRW(device.code);
    return Status::Ok;
  }
  if (GXOPEN(device.code, {}) != Status::Ok) return Status::Failed;
  output.displays.push_back(device.code);
  if (device.code == screenDevice && !hooks().canvas() &&
      !std::exchange(output.toldOfNoScreen, true))
    say(1, "There is no screen for this picture. PLOT writes it to a file.");
  return Status::Ok;
}

}  // namespace

PlotSettings& plotSettings() { return output.settings; }

Status PVSDEV(int device) {
  if (lacks(Need::Started, "PVSDEV") || lacks(Need::NoDrawing, "PVSDEV")) return Status::Failed;
  output.device = device;
  return Status::Ok;
}

Status openOutput() {
  const Device* const device = findDevice(output.device);
  if (!device) return refuseNow("There is no graphics device with the code", output.device);
  if (device->isPrinter()) return openPrinter();
  return device->isDisplay() ? openDisplay(*device) : openPlotFile(*device);
}

bool outputIsOnPaper() {
  const Device* const device = findDevice(output.device);
  return device && !device->isDisplay();
}

bool outputHasPens() {
  const Device* const device = findDevice(output.device);
  return device && device->hasPens;
}

Rectangle outputSurface() {
  if (!outputIsOnPaper()) return {};
  constexpr double foot = 0.03;
  const double top = output.device == 93 ? 0.86 : pageTop;
  const Sheet sheet = GXQWSC();
  const double size = sheetIsTooSmall() ? 1 / pageTop : chosenPage();
  const double half = (top - foot) / 2;
  return {{(sheet.width / 2 - half) * size, (sheet.width / 2 + half) * size},
          {foot * size, top * size}};
}

Status finishPage() {
  // A file that lacks a part of this page takes no further one.
  if (output.device == output.file.device && !flushDevice(output.device)) return closePlotFile();
  if (output.device != printerDevice) return Status::Ok;
  if (GXCLOS(printerDevice)) {
    say(0, "Plot flushed to printer");
    return Status::Ok;
  }
  say(2, {"Ploven error: The picture can't be printed.", "Is there a printer?"});
  return Status::Failed;
}

Status closeOutput() {
  for (const int device : std::exchange(output.displays, {})) (void)GXCLOS(device);
  return closePlotFile();
}

ScreenWindow PVOWWS() { return output.window; }

bool setPVOWWS(const ScreenWindow& window) {
  const auto& [left, right, bottom, top] = window;
  const bool isUsable =
      0 <= left && left < right && right <= 120 && 0 <= bottom && bottom < top && top <= 100;
  if (isUsable) output.window = window;
  return isUsable;
}

}  // namespace korvelt
