// Dialogs that show and change settings. A table says which item shows which setting:
//
//   constexpr SettingChoice fillings[] = {{"Hollow", -1}, {"Solid", 0}, {"Hatched", 1}};
//   const SettingItem histogram[] = {{"Col", "GRA HIS COLU", integerItem},
//                                    {"Fill", "GRA HIS FILL", fillings}};
//
//   return showSettings(histogram);   // when the dialog opens
//   return storeSettings(histogram);  // when it is accepted
//
// Items that the dialog doesn't have are passed over.
#pragma once

#include <span>
#include <string>
#include <string_view>

namespace korvelt {

// An alternative of an item, and the value of the integer setting that it stands for.
struct SettingChoice {
  std::string_view text;
  int code;
};
using Choices = std::span<const SettingChoice>;

// Both return the status of a dialog callback: 0 done, 1 keep the dialog open. Storing ends at the
// first item that has no usable value; what was stored before stays.
struct SettingItem;
[[nodiscard]] int showSettings(std::span<const SettingItem> items);
[[nodiscard]] int storeSettings(std::span<const SettingItem> items);

// The same for one item and one setting. They return 0 when done, -1 when the dialog has no such
// item, 1 when the item has no value, 2 when its value could not be read, 3 when it is none of the
// choices.
//
// Show an integer, real, double or text setting, or an integer 1 as a pressed toggle:
[[nodiscard]] int DASIIC(std::string_view ident, std::string_view key);
[[nodiscard]] int DASIRC(std::string_view ident, std::string_view key);
[[nodiscard]] int DASIDC(std::string_view ident, std::string_view key);
[[nodiscard]] int DASITC(std::string_view ident, std::string_view key);
[[nodiscard]] int DASILC(std::string_view ident, std::string_view key);
// Store them:
[[nodiscard]] int DAGIIC(std::string_view ident, std::string_view key);
[[nodiscard]] int DAGIRC(std::string_view ident, std::string_view key);
[[nodiscard]] int DAGIDC(std::string_view ident, std::string_view key);
[[nodiscard]] int DAGITC(std::string_view ident, std::string_view key);
[[nodiscard]] int DAGILC(std::string_view ident, std::string_view key);
// The same for a double setting whose value the real setting of the same key repeats:
[[nodiscard]] int storeDoubleAndReal(std::string_view ident, std::string_view key);
// Show and store an integer setting as one of several choices:
[[nodiscard]] int DAPALT(std::string_view ident, std::string_view key, Choices choices);
[[nodiscard]] int DAGIAC(std::string_view ident, std::string_view key, Choices choices);

// The choice that a text stands for, in full or as an abbreviation that fits no other; nullptr when
// there is none.
const SettingChoice* findChoice(Choices choices, std::string_view text);

// How a setting is shown in an item, and stored from it.
struct SettingBridge {
  int (*show)(std::string_view ident, std::string_view key);
  int (*store)(std::string_view ident, std::string_view key);
};
inline constexpr SettingBridge integerItem{DASIIC, DAGIIC};
inline constexpr SettingBridge realItem{DASIRC, DAGIRC};
inline constexpr SettingBridge doubleItem{DASIDC, DAGIDC};
inline constexpr SettingBridge doubleAndRealItem{DASIDC, storeDoubleAndReal};
inline constexpr SettingBridge textItem{DASITC, DAGITC};
inline constexpr SettingBridge toggleItem{DASILC, DAGILC};

// An item may belong to one choice of another: it is stored only while that integer setting, which
// stands before it in the table, has this value.
struct OnlyWith {
  std::string key;
  int code;
};

struct SettingItem {
  SettingItem(std::string itemIdent, std::string settingKey, const SettingBridge& itemBridge,
              OnlyWith condition = {})
      : ident(std::move(itemIdent)),
        key(std::move(settingKey)),
        bridge(itemBridge),
        onlyWith(std::move(condition)) {}
  SettingItem(std::string itemIdent, std::string settingKey, Choices alternatives,
              OnlyWith condition = {})
      : ident(std::move(itemIdent)),
        key(std::move(settingKey)),
        choices(alternatives),
        onlyWith(std::move(condition)) {}

  std::string ident;
  std::string key;
  SettingBridge bridge{};
  Choices choices;  // when there are any, the bridge is not used
  OnlyWith onlyWith;
};

}  // namespace korvelt
