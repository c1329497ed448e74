#include "database/setting_list.h"

namespace korvelt {

int install(const StandardSettings& settings) {
  for (const StandardSetting& each : settings)
    if (const int status = install(each.key, each.value, each.then)) return status;
  return 0;
}

}  // namespace korvelt
