#include "graphics/kernel/workstations.h"

#include <algorithm>

#include "base/messages.h"
#include "graphics/drivers/devices.h"
#include "graphics/kernel/kernel.h"

namespace korvelt {
namespace {

constexpr std::size_t mostWorkstations = 4;

auto find(int device) {
  return std::ranges::find(kernel().workstations, device, &OpenWorkstation::device);
}

int refuse(std::string_view why, int device) {
  line("Cannot open the graphics device", device);
  line(why);
  MSGUSE(2);
  return -1;
}

}  // namespace

Kernel& kernel() {
  static Kernel state;
  return state;
}

int GXOPEN(int device, const DeviceSetup& setup) {
  std::vector<OpenWorkstation>& all = kernel().workstations;
  if (find(device) != all.end()) return refuse("It is open already.", device);
  if (all.size() == mostWorkstations) return refuse("Too many devices are open.", device);
  const Device* type = findDevice(device);
  if (!type) return refuse("There is no such device.", device);
  endLine();
  all.push_back({device, type->open(setup)});
  kernel().driver = all.back().driver.get();
  return 0;
}

void GXSLWS(int device) {
  const auto found = find(device);
  if (found == kernel().workstations.end()) return;
  endLine();
  kernel().driver = found->driver.get();
}

int GXCLOS(int device) {
  const auto found = find(device);
  if (found == kernel().workstations.end()) return 0;
  endLine();
  const int failed = found->driver->close();
  if (kernel().driver == found->driver.get()) kernel().driver = nullptr;
  kernel().workstations.erase(found);
  return failed;
}

int flushDevice(int device) {
  const auto found = find(device);
  if (found == kernel().workstations.end()) return 0;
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
