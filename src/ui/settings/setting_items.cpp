#include "ui/settings/setting_items.h"

#include <algorithm>
#include <vector>

#include "base/keywords.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "database/settings.h"
#include "ui/dialogs/dialog_values.h"

namespace korvelt {
namespace {

constexpr int noItem = -1;
constexpr int unreadable = 2;
constexpr int noChoice = 3;

template <class Show>
int ifThere(std::string_view ident, Show show) {
  if (!XSTEST(Inquiry::Ident, ident)) return noItem;
  show();
  return 0;
}

template <class Value, class Store>
int ifGiven(std::string_view ident, int (*get)(std::string_view, Value&), Store store) {
  if (!XSTEST(Inquiry::Ident, ident)) return noItem;
  Value value{};
  const int status = get(ident, value);
  if (status == 0) store(value);
  return status == 0 || status == noValue ? status : unreadable;
}

void reportOutOfRange(std::string_view key, int code, Choices choices) {
  const int shift = 1 - choices.front().code;
  MSGPUT("Alternative index out of range in DAPALT");
  MSGPUT(" KEY:");
  MSGTXT(1, key);
  MSGTXT(5, "IALT:");
  MSGINT(1, code + shift);
  MSGTXT(5, "Stored index:");
  MSGINT(1, code);
  MSGTXT(5, "Shift:");
  MSGINT(1, shift);
  MSGPUT("Alternatives:");
  MSGUSE(2);
  for (const SettingChoice& choice : choices) {
    MSGTXT(5, choice.text);
    MSGUSE(0);
  }
}

int showItem(const SettingItem& item) {
  return item.choices.empty() ? item.bridge.show(item.ident, item.key)
                              : DAPALT(item.ident, item.key, item.choices);
}

int storeItem(const SettingItem& item) {
  const OnlyWith& other = item.onlyWith;
  if (!other.key.empty() && DAGEIC(other.key) != other.code) return 0;
  return item.choices.empty() ? item.bridge.store(item.ident, item.key)
                              : DAGIAC(item.ident, item.key, item.choices);
}

}  // namespace

int showSettings(std::span<const SettingItem> items) {
  for (const SettingItem& item : items)
    if (showItem(item) > 0) return 1;
  return 0;
}

int storeSettings(std::span<const SettingItem> items) {
  for (const SettingItem& item : items)
    if (storeItem(item) > 0) return 1;
  return 0;
}

int DASIIC(std::string_view ident, std::string_view key) {
  return ifThere(ident, [&] { XSPINT(ident, DAGEIC(key)); });
}
int DASIRC(std::string_view ident, std::string_view key) {
  return ifThere(ident, [&] { XSPREA(ident, static_cast<float>(DAGERC(key))); });
}
int DASIDC(std::string_view ident, std::string_view key) {
  return ifThere(ident, [&] { XSPDBL(ident, DAGEDC(key)); });
}
int DASITC(std::string_view ident, std::string_view key) {
  return ifThere(ident, [&] { XSPTXT(ident, chosenText(key)); });
}
int DASILC(std::string_view ident, std::string_view key) {
  return ifThere(ident, [&] { XSPLOG(ident, DAGEIC(key) == 1); });
}

int DAGIIC(std::string_view ident, std::string_view key) {
  return ifGiven(ident, XSGINT, [&](int value) { DACHIC(key, value); });
}
int DAGIRC(std::string_view ident, std::string_view key) {
  return ifGiven(ident, XSGREA, [&](float value) { DACHRC(key, GRR2DP(value)); });
}
int DAGIDC(std::string_view ident, std::string_view key) {
  return ifGiven(ident, XSGDBL, [&](double value) { DACHDC(key, value); });
}
int storeDoubleAndReal(std::string_view ident, std::string_view key) {
  const int status = DAGIDC(ident, key);
  if (status == 0) DACHRC(key, DAGEDC(key));
  return status;
}
int DAGITC(std::string_view ident, std::string_view key) {
  return ifGiven(ident, XSGTXT, [&](const std::string& value) { DACHTC(key, value); });
}
int DAGILC(std::string_view ident, std::string_view key) {
  return ifGiven(ident, XSGLOG, [&](bool value) { DACHIC(key, value ? 1 : 0); });
}

int DAPALT(std::string_view ident, std::string_view key, Choices choices) {
  if (!XSTEST(Inquiry::Ident, ident)) return noItem;
  const int code = DAGEIC(key);
  const auto choice = std::ranges::find(choices, code, &SettingChoice::code);
  if (choice == choices.end()) {
    reportOutOfRange(key, code, choices);
    return noChoice;
  }
  XSPTXT(ident, choice->text);
  return 0;
}

int DAGIAC(std::string_view ident, std::string_view key, Choices choices) {
  const SettingChoice* choice = nullptr;
  const int status = ifGiven(ident, XSGTXT, [&](const std::string& text) {
    choice = findChoice(choices, text);
    if (choice) DACHIC(key, choice->code);
  });
  return status == 0 && !choice ? noChoice : status;
}

const SettingChoice* findChoice(Choices choices, std::string_view text) {
  std::vector<std::string_view> texts;
  for (const SettingChoice& choice : choices) texts.push_back(choice.text);
  const int position = CSABBR(text, texts);
  return position < 1 ? nullptr : &choices[static_cast<std::size_t>(position) - 1];
}

}  // namespace korvelt
