#pragma once

#include <string_view>
#include <vector>

#include "database/settings.h"

namespace korvelt {

// Settings of the engine that an analysis changes for itself. Afterwards the engineer's are back.
class TemporarySettings {
 public:
  TemporarySettings() = default;
  ~TemporarySettings() {
    for (auto each = before_.rbegin(); each != before_.rend(); ++each)
      DACHIC(each->key, each->value);
  }
  TemporarySettings(const TemporarySettings&) = delete;
  TemporarySettings& operator=(const TemporarySettings&) = delete;

  // `key` must outlive this object.
  void set(std::string_view key, int value) {
    before_.push_back({key, DAGEIC(key)});
    DACHIC(key, value);
  }

 private:
  struct Setting {
    std::string_view key;
    int value;
  };
  std::vector<Setting> before_;
};

}  // namespace korvelt
