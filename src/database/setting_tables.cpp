#include "database/setting_tables.h"

#include <array>
#include <variant>

#include "base/text.h"
#include "database/directory.h"
#include "database/dynamic_arrays.h"
#include "database/searches.h"
#include "database/tables.h"

namespace korvelt {
namespace {

constexpr int valueKeyLength = 16;
constexpr int arrayKeyLength = 24;

struct Definition {
  std::string_view table;
  std::string_view description;
  std::string_view words;  // in the description of its first field
  std::variant<FieldKind, DynamicKind> values;
};

// In the order of SettingTable. The words are those of all models there are.
constexpr Definition definitions[] = {
    {"DIC", "Integer value", "integer value", kind::integer},
    {"DRC", "Real value", "Real value", kind::real},
    {"DDC", "Double precision value", "Double prc value", kind::doubleReal},
    {"DCC", "Text value", "Text value", kind::text(longestSettingText)},
    {"DIA", "Integer array", "integer array", DynamicKind::Integers},
    {"DRA", "Real array", "real array", DynamicKind::Reals},
    {"DDA", "Double presicion array", "double pres. array", DynamicKind::DoubleReals},
    {"DCA", "Text array", "text array", DynamicKind::Texts},
};

std::string fieldName(std::string_view table, std::string_view field) {
  return std::string(table) + "." + std::string(field);
}

}  // namespace

SettingRecords::SettingRecords(std::string_view name, int keyLength)
    : table(name),
      key(fieldName(name, "KEY")),
      fieldCount_(fieldName(name, "NFL")),
      keyLength_(keyLength) {}

std::string SettingRecords::keyText(std::string_view text) const {
  return CsUpper(trimEnd(text.substr(0, keyLength_)));
}

int SettingRecords::find(std::string_view text) {
  if (!currentDirectory || !table.exists()) return noRecord;
  if (stamp_ != currentDirectory->stamp()) {
    known_.clear();
    stamp_ = currentDirectory->stamp();
  }
  std::array<char, arrayKeyLength> letters;  // as keyText would give them, but without a string
  text = trimEnd(text.substr(0, keyLength_));
  for (std::size_t i = 0; i < text.size(); ++i) letters[i] = upperCase(text[i]);
  text = {letters.data(), text.size()};

  if (const auto known = known_.find(text); known != known_.end()) return known->second;
  const int record = DSKEYC(key, text);
  if (record != noRecord) known_.emplace(text, record);
  return record;
}

Status SettingRecords::create(std::string_view text, int& record) {
  if (DERECN(table, record) != Status::Ok) return Status::Failed;
  const int fields = keyLength_ == valueKeyLength ? 5 : 3;
  put(record, key, keyText(text), fieldCount_, fields);
  return Status::Ok;
}

void SettingRecords::remove(int record) {
  known_.erase(get(record, key));
  DERECD(record);
}

SettingRecords& settingRecords(SettingTable table) {
  static std::vector<SettingRecords> all;
  if (all.empty())
    for (const Definition& each : definitions) {
      const bool isArray = std::holds_alternative<DynamicKind>(each.values);
      all.emplace_back(each.table, isArray ? arrayKeyLength : valueKeyLength);
    }
  return all[static_cast<std::size_t>(table)];
}

bool DAEXST(SettingTable table, std::string_view key) {
  const InDirectory guard(DASDIR());
  return settingRecords(table).find(key) != noRecord;
}

void DADEFT() {
  constexpr int entriesPerNode = 500;
  for (const auto& [table, description, words, values] : definitions) {
    DSTAB(table, description);
    DSFLD(fieldName(table, "NFL"), kind::integer,
          "Number of fields in the " + std::string(words) + " table");
    if (const auto* array = std::get_if<DynamicKind>(&values)) {
      DSFLD(fieldName(table, "KEY"), kind::textKey(arrayKeyLength, entriesPerNode),
            "Identification of array");
      DEDYFL(fieldName(table, "ARR"), *array, "Used array");
      continue;
    }
    const FieldKind& value = std::get<FieldKind>(values);
    DSFLD(fieldName(table, "KEY"), kind::textKey(valueKeyLength, entriesPerNode),
          "Identification of value");
    DSFLD(fieldName(table, "DEF"), value, "Initial value");
    DSFLD(fieldName(table, "CUR"), value, "Current value");
    DSFLD(fieldName(table, "RES"), kind::integer, "1: Reset to default at start. 0: Keep current");
  }
}

void removeSetting(SettingTable table, std::string_view key) {
  const InDirectory guard(DASDIR());
  SettingRecords& records = settingRecords(table);
  if (const int record = records.find(key); record != noRecord) records.remove(record);
}

}  // namespace korvelt
