#include "database/setting_list.h"

namespace korvelt {

Status install(const StandardSettings& settings) {
  for (const StandardSetting& each : settings)
    if (install(each.key, each.value, each.then) != Status::Ok) return Status::Failed;
  return Status::Ok;
}

}  // namespace korvelt
