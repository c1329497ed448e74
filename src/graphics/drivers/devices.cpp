#include "graphics/drivers/devices.h"

#include <algorithm>

#include "base/hooks.h"
#include "graphics/drivers/metafile/driver.h"
#include "graphics/drivers/neutral_file.h"
#include "graphics/drivers/picture_driver.h"
#include "graphics/drivers/plotters.h"
#include "graphics/drivers/postscript/driver.h"

namespace korvelt {
namespace {

// Takes everything and shows nothing.
class NoDriver final : public Driver {
 public:
  Sheet sheet() const override { return {}; }
  void colours(int, std::span<const Rgb>) override {}
  void polyline(std::span<const PagePoint>, const Pen&) override {}
  void polygon(std::span<const PagePoint>, int) override {}
  void marker(PagePoint, MarkerType, double, int) override {}
  void text(const PageText&, int) override {}
  void newPage() override {}
  bool flush() override { return true; }
  bool close() override { return true; }
};

std::unique_ptr<Driver> openNothing(const DeviceSetup&) { return std::make_unique<NoDriver>(); }

constexpr Device devices[] = {
    {screenDevice, "X-WINDOW", "", openScreen},
    {1, "DUMMY", "", openNothing},
    {printerDevice, "WINDOWS-PRINTER", "", openPrinter},
    {335, "CGM-BINARY", ".CGM", openBinaryMetafile},
    {8, "", ".PLO", openNeutralFile},
    {235, "", ".CGMC", openCharacterMetafile},
    {435, "", ".CGMT", openClearTextMetafile},
    {93, "HPGL-2", ".HPG2", openHpgl2},
    {80, "HPGL-7550", ".HP70", openPenPlotter, true},
    {4, "", ".HP75", openHp7475, true},
    {9, "", ".HP74", openHp7470, true},
    {18, "", ".HP80", openHp7580, true},
    {83, "", ".HP44", openHp7440, true},
    {postScriptDevice, "POSTSCRIPT", ".PS", openPostScript},
};

}  // namespace

const Device* findDevice(int code) {
  const Device* const found = std::ranges::find(devices, code, &Device::code);
  return found == std::end(devices) ? nullptr : found;
}

void VXDEVL() {
  GraphicsDevices displays{{}, screenDevice}, hardcopies{{}, postScriptDevice};
  for (const Device& device : devices)
    if (!device.name.empty())
      (device.isDisplay() ? displays : hardcopies)
          .list.push_back({device.code, std::string(device.name)});
  hooks().displays = std::move(displays);
  hooks().hardcopies = std::move(hardcopies);
}

}  // namespace korvelt
