#include "engine/results/result_parts.h"

#include <array>
#include <ranges>

#include "base/number_fields.h"
#include "base/refusal.h"
#include "base/text.h"
#include "database/searches.h"
#include "database/settings.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/finding.h"
#include "engine/basis/object_names.h"
#include "engine/basis/schema.h"
#include "engine/results/result_names.h"

namespace korvelt {
namespace {

constexpr std::string_view workingName = "# ## ## ## #";  // no person can type this

constexpr bool hasObject(PartType type) {
  return type == PartType::Common || type == PartType::GeneratedDistribution;
}

std::array<int, 7> keysOf(int result, PartKey key, int step) {
  if (key.type == PartType::Common) key.level = PartLevel::None, step = 0;
  if (key.type == PartType::CutSet) key.first = std::max(key.first, 1);
  const bool hasFirst = key.type == PartType::CutSet || key.type == PartType::GeneratedDistribution;
  const bool hasSecond = hasFirst || key.type == PartType::GlobalEvent;
  return {result,
          static_cast<int>(key.type),
          static_cast<int>(key.level),
          hasFirst ? key.first : 0,
          hasSecond ? key.second : 0,
          step,
          hasObject(key.type) ? key.object : 0};
}

// ---- Identifications: "#" and a number, which is counted on for as long as the model lives. When
// all numbers are taken, a letter and four letters or digits follow "#"; these count as the numbers
// behind the highest one.

constexpr int lowestNumber = -9999, highestNumber = 99999;
constexpr int firstOfFiveLetters = 10 * 36 * 36 * 36 * 36;  // A0000 as a number to the base 36
constexpr int lastOfAll = highestNumber + 26 * 36 * 36 * 36 * 36;

std::string identificationOf(int number) {
  if (number <= highestNumber) return '#' + integerField(number, 5);
  std::string identification = "#     ";
  int rest = number - highestNumber - 1 + firstOfFiveLetters;
  for (int place = 5; place > 0; --place, rest /= 36)
    identification[place] = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ"[rest % 36];
  return identification;
}

// The place of an identification among all that are taken; 0 when it is free.
int placeOf(int number) {
  int place;
  const bool isTaken = DSKEYC(resultPartRecord.key, identificationOf(number), &place) != noRecord;
  return isTaken ? place : 0;
}

// Whether all identifications from one number to another are taken. They must stand side by side
// in the order of the key.
bool areTaken(int first, int last) {
  const int from = placeOf(first);
  if (from == 0) return false;
  const int to = placeOf(last);
  return to != 0 && std::abs(to - from) == last - first;
}

// The first free number from one to another.
std::optional<int> firstFree(int first, int last) {
  // Numbers of the same length and sign stand side by side, and so do those with a letter.
  for (const int end : {-1000, -100, -10, -1, 9, 99, 999, 9999, highestNumber, lastOfAll}) {
    if (first > end || first > last) continue;
    const auto numbers = std::views::iota(first, std::min(end, last) + 1);
    if (!areTaken(numbers.front(), numbers.back()))
      return *std::ranges::partition_point(
          numbers, [&](int number) { return areTaken(numbers.front(), number); });
    first = end + 1;
  }
  return std::nullopt;
}

std::string newIdentification() {
  const int next = std::clamp(get(analysisSettings.lastPart), lowestNumber - 1, highestNumber) + 1;
  std::optional<int> number = firstFree(next, highestNumber);
  if (!number) number = firstFree(lowestNumber, highestNumber);
  if (number)
    set(analysisSettings.lastPart, *number);
  else
    number = firstFree(highestNumber + 1, lastOfAll);
  return number ? identificationOf(*number) : std::string{};
}

std::string makePart(int result, const std::array<int, 7>& keys) {
  int record;
  if (DERECN(resultPartRecord, record) != Status::Ok) return {};
  const std::string identification = newIdentification();
  if (identification.empty() ||
      append(result, resultRecord.identifications, std::array{identification}) != Status::Ok) {
    DERECD(record);
    return {};
  }
  put(record, resultPartRecord.key, identification, resultPartRecord.keys, keys);
  return identification;
}

void deleteArrays(const std::string& identification) {
  const std::string all = identification + '*';
  DADEIA(all);
  DADEDA(all);
  DADETA(all);
}

// ---- Arrays of a part are settings.

std::string keyOf(std::string_view identification, std::string_view item) {
  return std::string(identification) + std::string(item);
}

int countOf(std::string_view key, int) { return DANVIA(key); }
int countOf(std::string_view key, double) { return DANVDA(key); }
int countOf(std::string_view key, const std::string&) { return DANVTA(key); }

void remove(std::string_view key, int) { DADEIA(key); }
void remove(std::string_view key, double) { DADEDA(key); }
void remove(std::string_view key, const std::string&) { DADETA(key); }

Status store(std::string_view key, std::span<const int> values) { return DAPUIA(key, values); }
Status store(std::string_view key, std::span<const double> values) { return DAPUDA(key, values); }
Status store(std::string_view key, std::span<const std::string> values) {
  return DAPUTA(key, values);
}

std::vector<int> load(std::string_view key, int, int first, int count) {
  return DAGEIA(key, first, count);
}
std::vector<double> load(std::string_view key, double, int first, int count) {
  return DAGEDA(key, first, count);
}
std::vector<std::string> load(std::string_view key, const std::string&, int first, int count) {
  return DAGETA(key, first, count);
}

template <class T>
Status replace(const std::string& identification, std::string_view item,
               std::span<const T> values) {
  const std::string key = keyOf(identification, item);
  if (countOf(key, T{}) > static_cast<int>(values.size())) remove(key, T{});
  if (store(key, values) == Status::Ok) return Status::Ok;
  deleteArrays(identification);
  return refuseNow("Cannot store results on the database");
}

// ---- Named values. Their names lie in one text, six characters each.

constexpr std::size_t nameLength = 6;

template <class T>
Status putNamed(int result, const DynamicArray<std::string>& nameField,
                const DynamicArray<T>& field, const std::vector<std::pair<std::string, T>>& named) {
  std::string names;
  std::vector<T> values;
  for (const auto& [name, value] : named) {
    names += padded(name, nameLength);
    values.push_back(value);
  }
  if (put(result, nameField, std::array{names}) != Status::Ok) return Status::Failed;
  return put(result, field, values);
}

template <class T>
std::vector<std::pair<std::string, T>> getNamed(int result,
                                                const DynamicArray<std::string>& nameField,
                                                const DynamicArray<T>& field) {
  std::vector<std::pair<std::string, T>> named;
  const std::vector<std::string> names = get(result, nameField);
  const std::vector<T> values = get(result, field);
  if (names.empty()) return named;
  const std::string_view all = names.front();
  for (std::size_t i = 0; i < values.size() && i * nameLength < all.size(); ++i)
    named.emplace_back(trimEnd(all.substr(i * nameLength, nameLength)), values[i]);
  return named;
}

template <class T>
std::optional<T> valueOf(std::string_view name,
                         const std::vector<std::pair<std::string, T>>& named) {
  for (const auto& [each, value] : named)
    if (each == trimEnd(name)) return value;
  say(Level::SevereError, "The current result does not hold the value", name);
  return std::nullopt;
}

int storedResults = 0;

Status cannotCreate() { return refuseNow("Cannot create new Result record in database"); }

}  // namespace

void ResultPart::write(std::string_view name, std::span<const int> values) {
  if (on() && !values.empty()) status_ = replace(identification_, name, values);
}
void ResultPart::write(std::string_view name, std::span<const double> values) {
  if (on() && !values.empty()) status_ = replace(identification_, name, values);
}
void ResultPart::write(std::string_view name, std::span<const std::string> values) {
  if (on() && !values.empty()) status_ = replace(identification_, name, values);
}

Status ResultWriter::open() {
  // One may have been left by an analysis that was cut short.
  if (const int left = PDFIRE(ModelObject::Result, workingName); left != noRecord) RSIDDE(left);
  int record;
  if (DERECN(resultRecord, record) != Status::Ok) return cannotCreate();
  put(record, resultRecord.key, workingName, resultRecord.name, workingName);
  record_ = record;
  return Status::Ok;
}

ResultPart ResultWriter::part(const PartKey& key) {
  if (!on()) return {};
  const std::array keys = keysOf(record_, key, step_);
  const int existing = DSKIA1(resultPartRecord.keys, keys);
  ResultPart part(existing != noRecord ? get(existing, resultPartRecord.key)
                                       : makePart(record_, keys));
  if (part.identification_.empty()) {
    say(Level::Warning, "Cannot store results on the database");
    part.status_ = Status::Failed;
  }
  return part;
}

Status ResultWriter::finish(const NamedOptions& values, const StoredState& state) {
  if (!on()) return Status::Ok;
  const ResultFields& table = resultRecord;
  if (putNamed(record_, table.integerNames, table.integerValues, values.integers) != Status::Ok ||
      putNamed(record_, table.numberNames, table.numberValues, values.numbers) != Status::Ok ||
      put(record_, table.stateIntegers, state.integers) != Status::Ok ||
      put(record_, table.stateNumbers, state.numbers) != Status::Ok ||
      put(record_, table.stateTexts, std::array{state.text}) != Status::Ok) {
    discard();
    return cannotCreate();
  }
  const std::string standard = PIGEDT(analysisSettings.result);
  if (const int last = PDFIRE(ModelObject::Result, standard); last != noRecord) RSIDDE(last);
  put(record_, table.key, CsUpper(standard), table.name, standard);
  set(analysisSettings.result, standard);
  ++storedResults;
  record_ = 0;
  return Status::Ok;
}

int countOfStoredResults() { return storedResults; }

void ResultWriter::discard() {
  if (on()) RSIDDE(record_);
  record_ = 0;
}

template <class T>
int StoredPart::count(const ResultItem<T>& item) const {
  return exists() ? countOf(keyOf(identification_, item.name), T{}) : 0;
}

template <class T>
std::vector<T> StoredPart::values(const ResultItem<T>& item) const {
  if (!exists()) return {};
  return load(keyOf(identification_, item.name), T{}, 1, allValues);
}

template <class T>
std::optional<T> StoredPart::value(const ResultItem<T>& item, int position) const {
  if (!exists() || position < 1) return std::nullopt;
  std::vector<T> found = load(keyOf(identification_, item.name), T{}, position, 1);
  if (found.empty()) return std::nullopt;
  if constexpr (std::is_same_v<T, double>)
    if (found.front() == undefinedNumber) return std::nullopt;
  return std::move(found.front());
}

#define KORVELT_FOR(T)                                                    \
  template int StoredPart::count(const ResultItem<T>&) const;             \
  template std::vector<T> StoredPart::values(const ResultItem<T>&) const; \
  template std::optional<T> StoredPart::value(const ResultItem<T>&, int) const
KORVELT_FOR(int);
KORVELT_FOR(double);
KORVELT_FOR(std::string);
#undef KORVELT_FOR

StoredResult::StoredResult(std::string_view name, int step)
    : name_(name), record_(PDFIRE(ModelObject::Result, name)), step_(step) {}

StoredResult StoredResult::at(int step) const {
  StoredResult result = *this;
  result.step_ = step;
  return result;
}

StoredPart StoredResult::part(const PartKey& key) const {
  if (!exists()) return {};
  const int part = DSKIA1(resultPartRecord.keys, keysOf(record_, key, step_));
  return part == noRecord ? StoredPart{} : StoredPart(get(part, resultPartRecord.key));
}

NamedOptions StoredResult::values() const {
  if (!exists()) return {};
  return {getNamed(record_, resultRecord.integerNames, resultRecord.integerValues),
          getNamed(record_, resultRecord.numberNames, resultRecord.numberValues)};
}

StoredState StoredResult::state() const {
  if (!exists()) return {};
  const std::vector<std::string> texts = get(record_, resultRecord.stateTexts);
  return {get(record_, resultRecord.stateIntegers), get(record_, resultRecord.stateNumbers),
          texts.empty() ? std::string{} : texts.front()};
}

StoredResult currentResult(int step) { return StoredResult(get(analysisSettings.result), step); }

std::optional<int> RSIVAL(const StoredResult& result, std::string_view name) {
  return valueOf(name, result.values().integers);
}
std::optional<double> RSDVAL(const StoredResult& result, std::string_view name) {
  return valueOf(name, result.values().numbers);
}

Status PISARE(std::string_view name, std::string_view description) {
  const std::string standard = PIGEDT(analysisSettings.result);
  const int result = PDFIRE(ModelObject::Result, standard);
  if (result == noRecord) return refuseNow("There is no result that can be saved");
  const int other = PDFIRE(ModelObject::Result, name);
  if (other != noRecord && other != result) {
    say(Level::Information, "The existing result named:", name, "has been overwritten");
    RSIDDE(other);
  }
  put(result, resultRecord.description, description);
  if (other == result) return Status::Ok;
  put(result, resultRecord.key, CsUpper(name), resultRecord.name, name);
  noteResultName(name);
  if (CsEqualNc(currentResult().name(), standard)) {
    set(analysisSettings.result, name);
    say(Level::Information, name, "is now the selected result");
  }
  return Status::Ok;
}

void RSIDDE(int result) {
  const std::vector<std::string> identifications = get(result, resultRecord.identifications);
  for (const std::string& identification : identifications | std::views::reverse) {
    deleteArrays(identification);
    const int part = DSKEYC(resultPartRecord.key, identification);
    if (part != noRecord) DERECD(part);
  }
  PDDEWP(result);
  DERECD(result);
}

}  // namespace korvelt
