#include "database/settings.h"

#include <map>
#include <type_traits>

#include "base/messages.h"
#include "base/numbers.h"
#include "base/text.h"
#include "database/setting_tables.h"

namespace korvelt {
namespace {

DirectoryName settingsDirectory;

// What the settings of one type keep.
template <class T>
struct Values {
  SettingTable table;
  std::string tableName;
  std::string_view code;  // ends the names of their routines
  std::string_view type;  // in messages
  Field<T> initial{tableName + ".DEF"};
  Field<T> current{tableName + ".CUR"};
  Field<int> resets{tableName + ".RES"};
};

const Values<int> integers{SettingTable::IC, "DIC", "IC", "Integer"};
const Values<float> reals{SettingTable::RC, "DRC", "RC", "Real"};
const Values<double> doubles{SettingTable::DC, "DDC", "DC", "Double prec."};
const Values<std::string> texts{SettingTable::TC, "DCC", "TC", "Text"};

// What stands for a setting that is blank in the model, by its key.
struct BlankText {
  std::string meaning;
  std::string given;  // in this run; the model cannot hold it
};
std::map<std::string, BlankText> blankTexts;

BlankText& blankText(std::string_view key) {
  return blankTexts[settingRecords(SettingTable::TC).keyText(key)];
}

const BlankText* findBlankText(std::string_view key) {
  if (blankTexts.empty()) return nullptr;
  const auto found = blankTexts.find(settingRecords(SettingTable::TC).keyText(key));
  return found == blankTexts.end() ? nullptr : &found->second;
}

bool fitsModel(std::string_view text) {
  return text.size() <= longestSettingText && firstNonAscii(text).empty();
}

// Begins the report of a setting that doesn't exist. `more` follows the key in its line.
template <class T>
std::string startMissing(const Values<T>& values, std::string_view routine, std::string_view verb,
                         std::string_view key, std::string_view more = "") {
  const std::string start = std::string(routine).append(values.code).append(": ");
  MSGPUT(start + "Attempt to " + std::string(verb) + " a non-existing " + std::string(values.type) +
         " Value");
  MSGPUT(start + "Key: $$$$$$$$$$$$$$$$" + std::string(more));
  MSGFTX(key.substr(0, 16));
  return start;
}

void reportNotChanged(std::string_view key, int value) {
  startMissing(integers, "DACH", "change", key, "   Value: $$$$$$$$$$");
  MSGFIN(value);
}
void reportNotChanged(std::string_view key, float value) {
  startMissing(reals, "DACH", "change", key, "   Value:");
  MSGREA(1, value);
}
void reportNotChanged(std::string_view key, double value) {
  startMissing(doubles, "DACH", "change", key, "   Value:");
  MSGDBL(1, value);
}
void reportNotChanged(std::string_view key, const std::string& value) {
  MSGPUT(startMissing(texts, "DACH", "change", key) + "Value:");
  MSGTXT(1, value);
}

template <class T>
T valueOf(const Values<T>& values, std::string_view key) {
  const InDirectory guard(DASDIR());
  const int record = settingRecords(values.table).find(key);
  if (record != noRecord) return get(record, values.current);
  startMissing(values, "DAGE", "get", key);
  MSGUSE(Level::Usual);
  return {};
}

template <class T>
void change(const Values<T>& values, std::string_view key, const std::type_identity_t<T>& value) {
  const InDirectory guard(DASDIR());
  const int record = settingRecords(values.table).find(key);
  if (record != noRecord) return put(record, values.current, value);
  reportNotChanged(key, value);
  MSGUSE(Level::Usual);
}

template <class T>
Status install(const Values<T>& values, std::string_view key, const std::type_identity_t<T>& value,
               AtOpening then) {
  const InDirectory guard(DASDIR());
  SettingRecords& records = settingRecords(values.table);
  if (records.find(key) != noRecord) return Status::Ok;
  int record;
  if (records.create(key, record) != Status::Ok) return Status::Failed;
  put(record, values.initial, value, values.current, value, values.resets,
      then == AtOpening::Reset ? 1 : 0);
  return Status::Ok;
}

template <class T>
void reset(const Values<T>& values, std::string_view key) {
  const InDirectory guard(DASDIR());
  const int record = settingRecords(values.table).find(key);
  if (record != noRecord) return put(record, values.current, get(record, values.initial));
  startMissing(values, "DARS", "reset", key);
  MSGUSE(Level::Usual);
}

template <class T>
void resetAtOpening(const Values<T>& values) {
  for (const int record : recordsOf(settingRecords(values.table).table))
    if (get(record, values.resets) == 1) put(record, values.current, get(record, values.initial));
}

}  // namespace

DirectoryName DASDIR() { return settingsDirectory; }
void DASDIR(DirectoryName directory) {
  settingsDirectory = directory;
  blankTexts.clear();
}

int DAGEIC(std::string_view key) { return valueOf(integers, key); }
double DAGERC(std::string_view key) { return GRR2DP(valueOf(reals, key)); }
double DAGEDC(std::string_view key) { return valueOf(doubles, key); }
std::string DAGETC(std::string_view key) {
  const std::string text = chosenText(key);
  const BlankText* blank = text.empty() ? findBlankText(key) : nullptr;
  return blank ? blank->meaning : text;
}
std::string chosenText(std::string_view key) {
  const std::string text = valueOf(texts, key);
  const BlankText* blank = text.empty() ? findBlankText(key) : nullptr;
  return blank ? blank->given : text;
}

void DACHIC(std::string_view key, int value) { change(integers, key, value); }
void DACHRC(std::string_view key, double value) { change(reals, key, static_cast<float>(value)); }
void DACHDC(std::string_view key, double value) { change(doubles, key, value); }
void DACHTC(std::string_view key, std::string_view value) {
  value = trimEnd(value);
  BlankText& blank = blankText(key);
  if (value == blank.meaning) value = {};
  const bool fits = fitsModel(value), wasGiven = blank.given == value;
  change(texts, key, std::string(fits ? value : ""));
  blank.given = fits ? "" : value;
  if (!fits && !wasGiven)
    say(Level::Note,
        {"A model cannot keep this text. It holds until the model is closed:", blank.given});
}

void setMeaningOfBlank(std::string_view key, std::string_view text) {
  blankText(key).meaning = trimEnd(text);
  // Older models began with what blank meant when they were made.
  const InDirectory guard(DASDIR());
  const int record = settingRecords(SettingTable::TC).find(key);
  const std::string initial = record == noRecord ? "" : get(record, texts.initial);
  if (initial.empty()) return;
  put(record, texts.initial, std::string());
  if (get(record, texts.current) == initial) put(record, texts.current, std::string());
}

Status DAINIC(std::string_view key, int value, AtOpening then) {
  return install(integers, key, value, then);
}
Status DAINRC(std::string_view key, double value, AtOpening then) {
  return install(reals, key, static_cast<float>(value), then);
}
Status DAINDC(std::string_view key, double value, AtOpening then) {
  return install(doubles, key, value, then);
}
Status DAINTC(std::string_view key, std::string_view value, AtOpening then) {
  const bool fits = fitsModel(trimEnd(value));
  if (!fits && !DAEXST(SettingTable::TC, key)) blankText(key).given = trimEnd(value);
  return install(texts, key, std::string(fits ? value : ""), then);
}

void DARSIC(std::string_view key) { reset(integers, key); }
void DARSRC(std::string_view key) { reset(reals, key); }
void DARSDC(std::string_view key) { reset(doubles, key); }
void DARSTC(std::string_view key) {
  reset(texts, key);
  blankText(key).given.clear();
}

void resetSettingsAtOpening() {
  const InDirectory guard(DASDIR());
  resetAtOpening(integers);
  resetAtOpening(doubles);
  resetAtOpening(reals);
  resetAtOpening(texts);
}

}  // namespace korvelt
