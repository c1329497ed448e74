#pragma once

#include <algorithm>
#include <array>
#include <string_view>

#include "base/text.h"

namespace korvelt {

struct TableLayout;
struct FieldLayout;

// Tables and fields are known by their names. A handle finds its table or field in whatever
// directory is current, keeps it, and looks again only when another directory is current or this
// one was defined anew. Make them constants of the file that uses them:
//
//   const Table fatiguePoints("FAP");
//   const Field<std::string> pointName("FAP.NAM");

// A name of at most 16 characters; longer ones are cut, as the model file does.
struct ShortName {
  std::array<char, 16> letters{};

  explicit constexpr ShortName(std::string_view name) {
    letters.fill(' ');
    std::copy_n(name.begin(), std::min(name.size(), letters.size()), letters.begin());
  }
  constexpr std::string_view text() const { return trimEnd({letters.data(), letters.size()}); }
  bool operator==(const ShortName&) const = default;
};

class Table {
 public:
  explicit constexpr Table(std::string_view name) : name_(name) {}

  bool exists() const;  // in the current directory

  // A table stands for its number wherever one is asked for: DSNREC(fatiguePoints). Asking for the
  // number of a table that does not exist ends the program.
  operator int() const;

 private:
  const TableLayout* find() const;

  ShortName name_;
  mutable long stamp_ = -1;  // of the directory in which it was found last
  mutable const TableLayout* layout_ = nullptr;
};

// A field of any type.
class FieldHandle {
 public:
  explicit constexpr FieldHandle(std::string_view name) : name_(name) {}

  std::string_view name() const { return name_.text(); }
  bool exists() const;  // in the current directory

  // Where the field lies and what it holds (schema.h). Asking this of a field that does not exist
  // ends the program.
  const FieldLayout& layout() const;

 private:
  const FieldLayout* find() const;
  const FieldLayout* findAnew() const;
  void reportMissing() const;

  ShortName name_;
  mutable long stamp_ = -1;
  mutable const FieldLayout* layout_ = nullptr;
};

// A field with values of the type T: int (also records and keys), float, double, std::string, or an
// array of them: int[], float[], double[], std::string[]. Use with another type than the field was
// defined with ends the program.
template <class T>
class Field : public FieldHandle {
 public:
  using FieldHandle::FieldHandle;
};

}  // namespace korvelt
