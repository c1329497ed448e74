#include "database/field_copy.h"

#include <algorithm>
#include <vector>

#include "base/messages.h"
#include "database/dynamic_arrays.h"
#include "database/schema.h"

namespace korvelt {

namespace {

// A field takes part in copies to and from fields of the same class.
struct CopyClass {
  int number;  // as messages show it
  const char* name;
};
constexpr CopyClass integer{101, "INTEGER"}, integers{1, "INTEGER"};
constexpr CopyClass real{115, "REAL"}, reals{2, "REAL"};
constexpr CopyClass doubleReal{119, "DOUBLE PRECISION"}, doubleReals{3, "DOUBLE PRECISION"};
constexpr CopyClass notCopied{-2, "ERROR"};

CopyClass classOf(const FieldLayout& field) {
  if (field.dynamic) {
    switch (*field.dynamic) {
      case DynamicKind::Integers:
        return integers;
      case DynamicKind::Reals:
        return reals;
      case DynamicKind::DoubleReals:
        return doubleReals;
      case DynamicKind::Texts:
        return notCopied;
    }
  }
  if (field.record) return notCopied;
  switch (field.valueClass) {
    case ValueClass::Integer:
      return field.index ? integers : integer;  // a key counts as an array of one
    case ValueClass::Integers:
      return integers;
    case ValueClass::Real:
      return real;
    case ValueClass::Reals:
      return reals;
    case ValueClass::DoubleReal:
      return doubleReal;
    case ValueClass::DoubleReals:
      return doubleReals;
    default:
      return notCopied;
  }
}

struct Place {
  int record;
  const FieldHandle& field;

  const FieldLayout& layout() const { return field.layout(); }
  bool isSingle() const { return layout().storage == KindTraits::single; }

  int length() const {
    if (classOf(layout()).number == notCopied.number) return 0;
    if (isSingle()) return 1;
    const FieldLength length = DEFLDL(record, field);
    return length.arrayLength < 0 ? length.arrayRoom : length.arrayLength;
  }
};

template <class T>
std::vector<T> read(const Place& place) {
  const std::string_view name = place.field.name();
  if (place.layout().dynamic) return get(place.record, DynamicArray<T>(name));
  if (place.isSingle()) return {get(place.record, Field<T>(name))};
  return get(place.record, Field<T[]>(name));
}

template <class T>
Status write(const Place& place, std::vector<T> values) {
  const std::string_view name = place.field.name();
  if (place.layout().dynamic) return put(place.record, DynamicArray<T>(name), values);
  if (place.isSingle()) {
    put(place.record, Field<T>(name), values.front());
    return Status::Ok;
  }
  const Field<T[]> array(name);
  if (place.layout().index) {  // a key is stored whole
    std::vector<T> key = get(place.record, array);
    std::ranges::copy(values, key.begin());
    values = std::move(key);
  }
  put(place.record, array, values);
  return Status::Ok;
}

void describe(const char* what, const Place& place) {
  MSGPUT(what);
  MSGINT(1, DSRECT(place.record));
  MSGINT(1, place.record);
  MSGINT(1, place.layout().number);
  MSGTXT(0, ", size =");
  MSGINT(1, place.length());
  MSGTXT(1, classOf(place.layout()).name);
}

// Issues the message begun with what both places are.
Status fail(const Place& from, const Place& to) {
  MSGPUT("ERROR reported by DEFCOP with parameters:");
  describe("From :", from);
  describe("To   :", to);
  MSGUSE(Level::Warning);
  return Status::Failed;
}

}  // namespace

Status DEFCOP(int fromRecord, const FieldHandle& fromField, int toRecord,
              const FieldHandle& toField) {
  const Place from{fromRecord, fromField}, to{toRecord, toField};
  const int copyClass = classOf(from.layout()).number, target = classOf(to.layout()).number;
  if (copyClass != target || copyClass == notCopied.number) {
    MSGPUT("Incompatible FROM and TO field types:");
    MSGINT(1, copyClass);
    MSGINT(1, target);
    return fail(from, to);
  }
  const int length = from.length();
  if (length == 0) return Status::Ok;
  if (!to.layout().dynamic && to.length() < length) {
    MSGPUT("FROM field longer than TO field :");
    MSGPUT("NFRM =");
    MSGINT(1, length);
    MSGPUT("NTO  =");
    MSGINT(1, to.length());
    return fail(from, to);
  }
  Status status;
  switch (copyClass) {
    case integer.number:
    case integers.number:
      status = write(to, read<int>(from));
      break;
    case real.number:
    case reals.number:
      status = write(to, read<float>(from));
      break;
    default:
      status = write(to, read<double>(from));
  }
  return status == Status::Ok ? status : fail(from, to);
}

}  // namespace korvelt
