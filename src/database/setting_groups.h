// Settings that are declared once: key, type, initial value and meaning. Who has settings declares
// them in groups, in the order in which a new model gets them:
//
//   inline constinit const struct SnSettings : SettingGroup {
//     Setting<int> steps{*this, "SNM NUM STEP", 10};
//     Setting<bool> showsImportance{*this, "SNM IMP FACT", false};
//   } snSettings;
//
//   snSettings.install();  // at every opening of a model
//   if (get(snSettings.showsImportance)) set(snSettings.steps, 12);
//
// A group that exists several times has a word for the "*" in its keys:
//
//   struct AxisSettings : SettingGroup {
//     Setting<bool> isFixed{*this, "GRA * FIX/FR", false};
//   };
//   inline constinit const AxisSettings xAxisSettings{{"X"}}, yAxisSettings{{"Y"}};
//
// One that others install, such as the writer of a frame, has no group:
//
//   constexpr Setting<std::string> loadSet{"LOADSET"};
//
// A list of any length that a model has from the first time on that it is set:
//
//   constexpr ListSetting<double> calibrationTimes{"CGC TIME POINTS"};
//
//   for (const double time : get(calibrationTimes)) ...
//   if (set(calibrationTimes, times) != Status::Ok) ...  // takes the place of the former one
//
// Keys that are made at run time use the routines of settings.h.
#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "database/handles.h"
#include "database/settings.h"

namespace korvelt {

class SettingGroup;

// A double setting whose value the real setting of the same key repeats.
struct DoubleAndReal {
  double value;
};

// The type of the value is the type of the setting: float stands for single precision.
using InitialValue =
    std::variant<int, float, double, DoubleAndReal, std::string_view, std::span<const int>>;

// Installs one setting, unless the model has it.
Status install(std::string_view key, const InitialValue& value, AtOpening then);

// A setting of any type.
class SettingHandle {
 public:
  constexpr std::string_view key() const { return key_.text(); }
  constexpr const InitialValue& initial() const { return initial_; }

 protected:
  constexpr SettingHandle(SettingGroup& group, std::string_view key, const InitialValue& initial,
                          AtOpening then);
  explicit constexpr SettingHandle(std::string_view key) : key_(key) {}

 private:
  friend class SettingGroup;

  ShortName key_;
  InitialValue initial_ = 0;
  AtOpening then_ = AtOpening::Keep;
  const SettingHandle* previous_ = nullptr;  // in its group
};

class SettingGroup {
 public:
  constexpr SettingGroup() = default;
  constexpr SettingGroup(std::string_view word) : word_(word) {}

  // Installs the settings that the model lacks, in the order of their declaration. Initial values
  // that are only known now stand in `known`.
  struct Known {
    const SettingHandle& setting;
    InitialValue value;
  };
  Status install(std::initializer_list<Known> known = {}) const;

 private:
  friend class SettingHandle;

  constexpr ShortName keyOf(std::string_view key) const {
    const std::size_t star = key.find('*');
    if (star == key.npos) return ShortName(key);
    return {key.substr(0, star), word_, key.substr(star + 1)};
  }

  std::string_view word_ = {};
  const SettingHandle* last_ = nullptr;
};

constexpr SettingHandle::SettingHandle(SettingGroup& group, std::string_view key,
                                       const InitialValue& initial, AtOpening then)
    : key_(group.keyOf(key)), initial_(initial), then_(then), previous_(group.last_) {
  group.last_ = this;
}

// What a setting of the type T is given: real numbers are double outside of the model.
template <class T>
struct SettingArgument : std::type_identity<T> {};
template <>
struct SettingArgument<float> : std::type_identity<double> {};
template <>
struct SettingArgument<DoubleAndReal> : std::type_identity<double> {};
template <>
struct SettingArgument<std::string> : std::type_identity<std::string_view> {};
template <>
struct SettingArgument<int[]> : std::type_identity<std::span<const int>> {};

// A setting of the type T: int, bool (1 or 0 in the model), an enum, float, double, DoubleAndReal,
// std::string or int[].
template <class T>
class Setting : public SettingHandle {
 public:
  using Argument = typename SettingArgument<T>::type;

  constexpr Setting(SettingGroup& group, std::string_view key, Argument initial = {},
                    AtOpening then = AtOpening::Keep)
      : SettingHandle(group, key, stored(initial), then) {}
  explicit constexpr Setting(std::string_view key) : SettingHandle(key) {}

 private:
  static constexpr InitialValue stored(Argument value) {
    if constexpr (std::is_same_v<T, bool> || std::is_enum_v<T>)
      return static_cast<int>(value);
    else if constexpr (std::is_same_v<T, DoubleAndReal>)
      return DoubleAndReal{value};
    else if constexpr (std::is_same_v<T, float>)
      return static_cast<float>(value);
    else
      return value;
  }
};

template <class T>
auto get(const Setting<T>& setting) {
  if constexpr (std::is_same_v<T, std::string>)
    return DAGETC(setting.key());
  else if constexpr (std::is_same_v<T, int[]>)
    return DAGEIA(setting.key());
  else if constexpr (std::is_same_v<T, double>)
    return DAGEDC(setting.key());
  else if constexpr (std::is_same_v<typename Setting<T>::Argument, double>)
    return DAGERC(setting.key());
  else if constexpr (std::is_same_v<T, bool>)
    return DAGEIC(setting.key()) == 1;
  else
    return static_cast<T>(DAGEIC(setting.key()));
}

template <class T>
requires(!std::is_array_v<T>) void set(const Setting<T>& setting,
                                       typename Setting<T>::Argument value) {
  if constexpr (std::is_same_v<T, std::string>)
    DACHTC(setting.key(), value);
  else if constexpr (std::is_same_v<T, float>)
    DACHRC(setting.key(), value);
  else if constexpr (std::is_same_v<typename Setting<T>::Argument, double>)
    DACHDC(setting.key(), value);
  else
    DACHIC(setting.key(), static_cast<int>(value));
  if constexpr (std::is_same_v<T, DoubleAndReal>) DACHRC(setting.key(), value);
}

// A list of int, double or std::string; float stands for single precision.
template <class T>
struct ListSetting {
  std::string_view key;
};
std::vector<int> get(const ListSetting<int>& list);
std::vector<double> get(const ListSetting<float>& list);
std::vector<double> get(const ListSetting<double>& list);
std::vector<std::string> get(const ListSetting<std::string>& list);
Status set(const ListSetting<int>& list, std::span<const int> values);
Status set(const ListSetting<float>& list, std::span<const double> values);
Status set(const ListSetting<double>& list, std::span<const double> values);
Status set(const ListSetting<std::string>& list, std::span<const std::string> values);

// Gives a list its first values, unless the model has it.
template <class T, class Value = std::conditional_t<std::is_same_v<T, float>, double, T>>
Status install(const ListSetting<T>& list, const std::vector<Value>& values = {}) {
  constexpr SettingTable table = std::is_same_v<T, int>      ? SettingTable::IA
                                 : std::is_same_v<T, float>  ? SettingTable::RA
                                 : std::is_same_v<T, double> ? SettingTable::DA
                                                             : SettingTable::TA;
  return DAEXST(table, list.key) ? Status::Ok : set(list, values);
}

}  // namespace korvelt
