// Random work on a small model: records of two tables come, change and go.
#pragma once

#include <array>
#include <random>
#include <string>
#include <vector>

#include "database/directory.h"
#include "database/dynamic_arrays.h"
#include "database/id_dictionary.h"
#include "database/records.h"
#include "database/searches.h"
#include "database/tables.h"

namespace korvelt {

class RandomWork {
 public:
  explicit RandomWork(unsigned seed) : random_(seed) {}

  static void defineTables() {
    DEIDDF();
    dedydf();
    DSTAB("PNT", "Point");
    DSFLD("PNT.NAM", kind::textKey(16, 4), "Name");
    DSFLD("PNT.NUM", kind::integerKey(3), "Number");
    DSFLD("PNT.PAR", kind::integersKeyBothWays(2, 5), "Pair");
    DSFLD("PNT.VAL", kind::doubleReals(3), "Values");
    DSFLD("PNT.OWN", kind::record, "Spectrum");
    DEDYFL("PNT.LST", DynamicKind::Integers, "List");
    DEDYFL("PNT.TXT", DynamicKind::Texts, "Texts");
    DSTAB("SPC", "Spectrum");
    DSFLD("SPC.FRQ", kind::varyingReals, "Frequencies");
    DSFLD("SPC.TXT", kind::varyingText, "Remark");
    DSFLD("SPC.HGT", kind::varyingDoubleReals, "Heights");
    if (currentDirectory->descriptionErrors == 0 && DEIDRG() != Status::Ok) {
      ADD_FAILURE();
    }
  }

  // Creates, changes or deletes some records.
  void step() {
    for (int i = upTo(8); i >= 0; --i) {
      const int action = upTo(9);
      if (DSNREC(points) > 400 || action == 0)
        removeOne(points);
      else if (action == 1)
        removeOne(spectra);
      else if (action == 2)
        addSpectrum();
      else if (action < 6)
        addPoint();
      else
        changePoint();
    }
  }

  // A number that tells one state of the records from another.
  static uint64_t digest() {
    uint64_t sum = 1;
    const auto add = [&](uint64_t value) { sum = (sum ^ value) * 1099511628211u + 1; };
    for (const Table* table : {&points, &spectra, &values}) {
      add(DSNREC(*table));
      for (const int record : recordsOf(*table)) {
        const int32_t* words = currentDirectory->words(record);
        for (int i = 0; i < currentDirectory->head(record).length; ++i) add(words[i]);
      }
    }
    return sum;
  }

  // Reads everything in all ways there are.
  static void readAll() {
    for (const int record : recordsOf(points)) {
      get(record, name), get(record, number), get(record, pair), get(record, three);
      get(record, list), get(record, texts);
      if (DSRECX(get(record, owner), spectra)) get(get(record, owner), remark);
    }
    for (const int record : recordsOf(spectra))
      get(record, frequencies), get(record, remark), get(record, heights);
    for (int i = 1; i <= DSNREC(points); ++i) {
      get(DSADIX(name, i), name), get(DSADIX(number, i), number);
      get(DSADIX(pair, i, KeyOrder::Reverse), pair);
    }
  }

 private:
  inline static const Table points{"PNT"}, spectra{"SPC"}, values{"VAR"};
  inline static const Field<std::string> name{"PNT.NAM"}, remark{"SPC.TXT"};
  inline static const Field<int> number{"PNT.NUM"}, owner{"PNT.OWN"};
  inline static const Field<int[]> pair{"PNT.PAR"};
  inline static const Field<double[]> three{"PNT.VAL"}, heights{"SPC.HGT"};
  inline static const Field<float[]> frequencies{"SPC.FRQ"};
  inline static const DynamicArray<int> list{"PNT.LST"};
  inline static const DynamicArray<std::string> texts{"PNT.TXT"};

  int upTo(int most) { return std::uniform_int_distribution(0, most)(random_); }

  int any(int table) {
    int record = DSADAD(table, upTo(1) ? Step::Next : Step::Previous, noRecord);
    for (int i = upTo(20); i > 0 && record != noRecord; --i)
      if (const int next = DSADAD(table, Step::Next, record); next != noRecord) record = next;
    return record;
  }
  void removeOne(int table) {
    if (const int record = any(table); record != noRecord) DERECD(record);
  }
  void addPoint() {
    int record;
    if (DERECN(points, record) == Status::Ok) change(record);
  }
  void changePoint() {
    if (const int record = any(points); record != noRecord) change(record);
  }
  void change(int record) {
    const std::array<int, 2> two = {upTo(5), upTo(5)};
    const std::array<double, 3> numbers = {upTo(9) / 3.0, 0.5, -1e300};
    put(record, name, "Joint " + std::to_string(upTo(99)), number, upTo(1000), pair, two);
    put(record, three, numbers, owner, any(spectra));
    const std::vector<std::string> words(upTo(2), "a remark");
    // A damaged model may refuse some of this.
    if (upTo(3) == 0) {
      (void)put(record, list, std::vector(upTo(9), 7));
      (void)put(record, texts, words);
    } else {
      (void)append(record, list, two);
    }
  }
  void addSpectrum() {
    int record;
    const int count = upTo(30) == 0 ? 5000 : upTo(40);  // now and then longer than a page
    if (DSRECV(spectra, {{frequencies, count}, {remark, 20}, {heights, upTo(3)}}, record) !=
        Status::Ok)
      return;
    put(record, frequencies, std::vector<float>(count, 0.25f), remark, "measured");
  }

  std::mt19937 random_;
};

}  // namespace korvelt
