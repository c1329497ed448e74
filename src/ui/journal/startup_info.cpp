#include "ui/journal/startup_info.h"

#include "base/banners.h"
#include "base/environment.h"
#include "base/text.h"

namespace korvelt {

StartupInfo QuStartupInfo() {
  const Banner program = GETBAN(0);
  const Installation& machine = UTINST();
  const auto text = [](std::string_view given) { return std::string(CsTrim(given)); };
  return {.module = text(program.program),
          .version = text(program.version),
          .versionDate = text(program.date),
          .subtitle = text(program.title),
          .userName = UTUSER(),
          .computer = text(machine.processor),
          .operatingSystem = text(machine.system),
          .installation = text(machine.name)};
}

}  // namespace korvelt
