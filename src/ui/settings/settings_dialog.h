// A dialog of settings that a person knows by their labels:
//
//   constexpr LabelledSetting options[] = {{"Nstep", snSettings.steps, "Number of time steps"},
//                                          {"Method", snSettings.method, "Analysis method"}};
//
//   return settingsDialog(call, options);  // shows them when it opens, stores them when accepted
#pragma once

#include <span>
#include <string_view>

#include "database/setting_groups.h"
#include "ui/dialogs/dialog_callback.h"
#include "ui/settings/setting_items.h"

namespace korvelt {

class LabelledSetting {
 public:
  template <class T>
  constexpr LabelledSetting(std::string_view ident, const Setting<T>& setting,
                            std::string_view label)
      : ident_(ident), label_(label), setting_(setting), show_(itemFor<T>.show), store_(store<T>) {}

  void show() const { show_(ident_, setting_.key()); }
  // False when the dialog has no value; the reason is recorded then.
  bool store(DialogCall& call) const { return store_(*this, call); }

 private:
  template <class T>
  static bool store(const LabelledSetting& item, DialogCall& call) {
    T value{};
    if (!call.get(item.ident_, item.label_, value)) return false;
    set(static_cast<const Setting<T>&>(item.setting_), value);
    return true;
  }

  std::string_view ident_, label_;
  const SettingHandle& setting_;
  void (*show_)(std::string_view ident, std::string_view key);
  bool (*store_)(const LabelledSetting& item, DialogCall& call);
};

inline Status settingsDialog(DialogCall& call, std::span<const LabelledSetting> items) {
  for (const LabelledSetting& item : items)
    if (call.has("+Upd"))
      item.show();
    else if (!item.store(call))
      return Status::Failed;
  return Status::Ok;
}

}  // namespace korvelt
