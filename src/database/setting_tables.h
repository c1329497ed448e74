// The tables that hold the settings, and the way to a setting by its key. What is in a record is
// the matter of settings.cpp (single values) and array_settings.cpp.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "database/records.h"
#include "database/settings.h"

namespace korvelt {

inline constexpr int longestSettingText = 80;  // characters

class SettingRecords {
 public:
  SettingRecords(std::string_view table, int keyLength);

  const Table table;
  const Field<std::string> key;

  // The key as the model has it: cut to its length, in capitals, without trailing blanks.
  std::string keyText(std::string_view key) const;

  // The record of a setting, or noRecord. Settings are asked for in inner loops: a hash remembers
  // where they lie.
  int find(std::string_view key);

  Status create(std::string_view key, int& record);
  void remove(int record);

 private:
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  const Field<int> fieldCount_;
  const int keyLength_;
  std::unordered_map<std::string, int, Hash, std::equal_to<>> known_;
  long stamp_ = -1;  // of the directory in which they are known
};

SettingRecords& settingRecords(SettingTable table);

// Deletes a setting whose key holds a name: "*" and "&" in it are ordinary characters.
void removeSetting(SettingTable table, std::string_view key);

}  // namespace korvelt
