#include "graphics/kernel/workstations.h"

#include <algorithm>
#include <utility>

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
  all.push_back({device, type->open(setup)});
  (void)redirectOutput(all.back().driver.get());
  return Status::Ok;
}

void GXSLWS(int device) {
  const auto found = find(device);
  if (found != kernel().workstations.end()) (void)redirectOutput(found->driver.get());
}

bool GXCLOS(int device) {
  const auto found = find(device);
  if (found == kernel().workstations.end()) return true;
  endLine();
  const std::unique_ptr<Driver> driver = std::move(found->driver);
  if (kernel().driver == driver.get()) kernel().driver = nullptr;
  kernel().workstations.erase(found);
  return driver->close();
}

void GXCLRW(const RecordedPage& page) {
  endLine();
  if (!kernel().driver) return;
  kernel().driver->newPage();
  page.playOn(*kernel().driver);
}

Driver* redirectOutput(Driver* to) {
  endLine();
  return std::exchange(kernel().driver, to);
}

Sheet GXQWSC() { return kernel().driver ? kernel().driver->sheet() : Sheet(); }

std::optional<PagePoint> GXRLOC(const std::optional<RubberBand>& band) {
  endLine();
  return kernel().driver ? kernel().driver->locate(band) : std::nullopt;
}

}  // namespace korvelt
