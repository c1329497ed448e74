#pragma once

#include <initializer_list>

#include "base/status.h"
#include "database/fields.h"

namespace korvelt {

// Records: created, tested, counted, walked and deleted. A record is known by its address, a
// positive number that stays the same for as long as the record lives, also in the file.
//
//   int point;
//   if (DSRECN(fatiguePoints, point) != Status::Ok) return;  // no room: a message tells
//   put(point, pointName, "Joint 12");
//   for (const int each : recordsOf(fatiguePoints)) ...

inline constexpr int noRecord = -1;

// Creates a record. Its values are 0, blank, or noRecord; its keys are greater than all others.
Status DSRECN(int table, int& record);

// Creates a record of a table that has fields of varying length; each of them is named once, with
// the room that this record gives it: elements, or characters of a text.
//
//   DSRECV(spectra, {{frequencies, 12}, {cases, 1}}, record)
struct FieldRoom {
  const FieldHandle& field;
  int room;
};
Status DSRECV(int table, std::initializer_list<FieldRoom> rooms, int& record);

// Deletes a record. What its dynamic arrays hold stays behind: tables that have some use DERECD.
void DSRECD(int record);

// Whether there is such a record, in this table when one is given.
bool DSRECX(int record, int table = 0);

// The table of a record.
int DSRECT(int record);

// The number of records of a table.
int DSNREC(int table);

// The next record in the order of creation; noRecord stands before the first and after the last.
enum class Step { Next, Previous };
int DSADAD(int table, Step step, int record);

// All records of a table in the order of creation. The loop may delete the record it is at.
class RecordsOf {
 public:
  class Iterator {
   public:
    Iterator(int table, int record) : table_(table), record_(record), next_(after(record)) {}
    int operator*() const { return record_; }
    Iterator& operator++() {
      record_ = next_;
      next_ = after(record_);
      return *this;
    }
    bool operator==(const Iterator& other) const { return record_ == other.record_; }

   private:
    int after(int record) const {
      return record == noRecord ? noRecord : DSADAD(table_, Step::Next, record);
    }
    int table_, record_, next_;
  };

  explicit RecordsOf(int table) : table_(table) {}
  Iterator begin() const { return {table_, DSADAD(table_, Step::Next, noRecord)}; }
  Iterator end() const { return {table_, noRecord}; }

 private:
  int table_;
};
inline RecordsOf recordsOf(int table) { return RecordsOf(table); }

}  // namespace korvelt
