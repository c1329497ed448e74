// For tests: all that a model holds, as texts that can be compared. Where a record lies and in
// which order records were made doesn't count: a reference stands as the name of what it refers to.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <map>
#include <set>
#include <sstream>
#include <string>
#include <unordered_map>
#include <vector>

#include "database/dynamic_arrays.h"
#include "database/fields.h"
#include "database/records.h"
#include "database/schema.h"

namespace korvelt {

// The fields of a record, and all records by their names. Several can have the same one.
using RecordTexts = std::map<std::string, std::string>;
using ModelContents = std::map<std::string, std::multiset<RecordTexts>>;

class ModelReader {
 public:
  ModelReader() {
    for (const TableLayout* table : tables())
      for (const int record : recordsOf(table->number)) names_[record] = nameOf(record, *table);
  }

  ModelContents read() const {
    ModelContents contents;
    const std::string ofRun = "DIC FIL PRT STAT";  // the number of an open file
    for (const TableLayout* table : tables()) {
      for (const int record : recordsOf(table->number)) {
        RecordTexts texts;
        for (const FieldLayout* field : table->fields)
          texts[std::string(field->name.text())] = text(record, *field);
        if (names_.at(record) != ofRun) contents[names_.at(record)].insert(std::move(texts));
      }
    }
    return contents;
  }

 private:
  // Without those of the sessions and the parts of dynamic arrays.
  static std::vector<const TableLayout*> tables() {
    std::vector<const TableLayout*> all;
    for (const TableLayout& table : currentSchema().tables) {
      const std::string_view name = table.name.text();
      if (table.number != 0 && name != "ADM" && name != "VAR") all.push_back(&table);
    }
    return all;
  }

  // The table and the first text that the record has.
  static std::string nameOf(int record, const TableLayout& table) {
    const std::string name(table.name.text());
    for (const FieldLayout* field : table.fields) {
      if (field->valueClass != ValueClass::Text || field->dynamic) continue;
      const std::string text = get(record, Field<std::string>(field->name.text()));
      if (!text.empty()) return name + ' ' + text;
    }
    return name;
  }

  std::string text(int record, const FieldLayout& field) const {
    const std::string_view name = field.name.text();
    using enum ValueClass;
    if (field.dynamic) switch (*field.dynamic) {
        case DynamicKind::Integers:
          return list(get(record, DynamicArray<int>(name)));
        case DynamicKind::Reals:
          return list(get(record, DynamicArray<float>(name)));
        case DynamicKind::DoubleReals:
          return list(get(record, DynamicArray<double>(name)));
        case DynamicKind::Texts:
          return list(get(record, DynamicArray<std::string>(name)));
      }
    switch (field.valueClass) {
      case Integer:
        return list(std::vector{get(record, Field<int>(name))});
      case Integers:
        return list(get(record, Field<int[]>(name)));
      case Real:
        return list(std::vector{get(record, Field<float>(name))});
      case Reals:
        return list(get(record, Field<float[]>(name)));
      case DoubleReal:
        return list(std::vector{get(record, Field<double>(name))});
      case DoubleReals:
        return list(get(record, Field<double[]>(name)));
      case Text:
        return get(record, Field<std::string>(name));
      case Texts:
        return list(get(record, Field<std::string[]>(name)));
      default:
        return "?";
    }
  }

  template <class T>
  std::string list(const std::vector<T>& values) const {
    std::ostringstream all;
    all.precision(8);
    for (const T& value : values) {
      if (&value != values.data()) all << ' ';
      if constexpr (std::is_same_v<T, int>) {
        const auto named = value > 1000 ? names_.find(value) : names_.end();
        named == names_.end() ? all << value : all << named->second;
      } else {
        all << (value == T() ? T() : value);  // no -0
      }
    }
    return all.str();
  }

  std::unordered_map<int, std::string> names_;
};

// A number that tells one state of all records from another, soon.
inline uint64_t digestOfModel() {
  uint64_t sum = 1;
  for (const TableLayout& table : currentSchema().tables) {
    if (table.number == 0) continue;
    for (const int record : recordsOf(table.number)) {
      const int32_t* words = currentDirectory->words(record);
      for (int i = 0; i < currentDirectory->head(record).length; ++i)
        sum = (sum ^ static_cast<uint32_t>(words[i])) * 1099511628211u + 1;
    }
  }
  return sum;
}

// Dialogs show six digits of a number: the last ones may be lost.
inline bool isAlike(const std::string& one, const std::string& other) {
  if (one == other) return true;
  std::istringstream left(one), right(other);
  for (std::string a, b;;) {
    const bool hasMore = static_cast<bool>(left >> a);
    if (static_cast<bool>(right >> b) != hasMore) return false;
    if (!hasMore) return true;
    if (a == b) continue;
    char *endOfA, *endOfB;
    const double x = std::strtod(a.c_str(), &endOfA), y = std::strtod(b.c_str(), &endOfB);
    const bool areNumbers = *endOfA == '\0' && *endOfB == '\0';
    if (!areNumbers || std::abs(x - y) > 2e-5 * std::max(std::abs(x), std::abs(y))) return false;
  }
}

inline bool isAlike(const RecordTexts& one, const RecordTexts& other) {
  return std::ranges::all_of(
      one, [&](const auto& field) { return isAlike(field.second, other.at(field.first)); });
}

inline ModelContents contentsOfModel() { return ModelReader().read(); }

// What differs, in the words of a person who looks for the reason; empty when nothing does.
enum class New { IsAllowed, Differs };  // records that only the second has, or refers to
inline std::string differences(const ModelContents& before, const ModelContents& after,
                               New added = New::Differs) {
  static const std::multiset<RecordTexts> none;
  const auto recordsIn = [](const ModelContents& model, const std::string& name) -> const auto& {
    const auto found = model.find(name);
    return found == model.end() ? none : found->second;
  };
  std::set<std::string> names;
  for (const ModelContents* model : {&before, &after})
    for (const auto& [name, records] : *model) names.insert(name);

  std::string all;
  for (const std::string& name : names) {
    std::vector<RecordTexts> gone, come;
    std::ranges::set_difference(recordsIn(before, name), recordsIn(after, name),
                                std::back_inserter(gone));
    std::ranges::set_difference(recordsIn(after, name), recordsIn(before, name),
                                std::back_inserter(come));
    std::erase_if(gone, [&](const RecordTexts& each) {
      const auto same =
          std::ranges::find_if(come, [&](const RecordTexts& now) { return isAlike(each, now); });
      if (same == come.end()) return false;
      come.erase(same);
      return true;
    });
    for (std::size_t i = 0; i < std::max(gone.size(), come.size()); ++i) {
      if (i >= gone.size() && added == New::Differs) all += "  new: " + name + '\n';
      if (i >= come.size()) all += "  gone: " + name + '\n';
      if (i >= gone.size() || i >= come.size()) continue;
      for (const auto& [field, text] : gone[i])
        if (!isAlike(text, come[i][field]) && !(added == New::IsAllowed && text == "-1"))
          all += "  " + name + ", " + field + ": " + text + " -> " + come[i][field] + '\n';
    }
  }
  return all;
}

}  // namespace korvelt
