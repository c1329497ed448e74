#include "graphics/kernel/workstations.h"

#include <algorithm>

#include "base/refusal.h"
#include "graphics/drivers/devices.h"
#include "graphics/kernel/kernel.h"

namespace korvelt {
namespace {

constexpr std::size_t mostWorkstations = 4;

auto find(int device) {
  return std::ranges::find(kernel().workstations, device, &OpenWorkstation::device);
}

Status cannotOpen(int device, std::string_view why) {
  line("Cannot open the graphics device", device);
  return refuseNow(why);
}

}  // namespace

Kernel& kernel() {
  static Kernel state;
  return state;
}

Status GXOPEN(int device, const DeviceSetup& setup) {
  std::vector<OpenWorkstation>& all = kernel().workstations;
  if (find(device) != all.end()) return cannotOpen(device, "It is open already.");
  if (all.size() == mostWorkstations) return cannotOpen(device, "Too many devices are open.");
  const Device* type = findDevice(device);
  if (!type) return cannotOpen(device, "There is no such device.");
  bringDriver(device, type->open(setup));
  return Status::Ok;
}

void GXSLWS(int device) {
  const auto found = find(device);
  if (found == kernel().workstations.end()) return;
  endLine();
  kernel().driver = found->driver.get();
}

std::unique_ptr<Driver> takeDriver(int device) {
  const auto found = find(device);
  if (found == kernel().workstations.end()) return nullptr;
  endLine();
  std::unique_ptr<Driver> driver = std::move(found->driver);
  if (kernel().driver == driver.get()) kernel().driver = nullptr;
  kernel().workstations.erase(found);
  return driver;
}

void bringDriver(int device, std::unique_ptr<Driver> driver) {
  endLine();
  kernel().driver = driver.get();
  kernel().workstations.push_back({device, std::move(driver)});
}

bool GXCLOS(int device) {
  const std::unique_ptr<Driver> driver = takeDriver(device);
  return !driver || driver->close();
}

bool endFile(int device) {
  const auto found = find(device);
  if (found == kernel().workstations.end()) return true;
  endLine();
  return found->driver->close();
}

bool flushDevice(int device) {
  const auto found = find(device);
  if (found == kernel().workstations.end()) return true;
  endLine();
  return found->driver->flush();
}

void GXCLRW(int device) {
  const auto found = find(device);
  if (found == kernel().workstations.end()) return;
  endLine();
  found->driver->newPage();
}

Sheet GXQWSC() { return kernel().driver ? kernel().driver->sheet() : Sheet(); }

std::optional<PagePoint> GXRLOC(const std::optional<RubberBand>& band) {
  endLine();
  return kernel().driver ? kernel().driver->locate(band) : std::nullopt;
}

}  // namespace korvelt
