#include "database/dynamic_arrays.h"

#include <gtest/gtest.h>

#include <numeric>

#include "database/field_copy.h"
#include "database/id_dictionary.h"
#include "database/tables.h"
#include "model_fixture.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

const Table owners("OWN");
const DynamicArray<int> integers("OWN.INT");
const DynamicArray<float> reals("OWN.REA");
const DynamicArray<double> doubles("OWN.DBL");
const DynamicArray<std::string> texts("OWN.TXT");

class DynamicArrays : public ModelTest {
 protected:
  void SetUp() override {
    createModel();
    DEIDDF();
    dedydf();
    DSTAB("OWN", "Owner");
    DSFLD("OWN.NUM", kind::integer, "");
    DEDYFL("OWN.INT", DynamicKind::Integers, "");
    DEDYFL("OWN.REA", DynamicKind::Reals, "");
    DEDYFL("OWN.DBL", DynamicKind::DoubleReals, "");
    DEDYFL("OWN.TXT", DynamicKind::Texts, "");
    ASSERT_EQ(DSDIRU(unit, 1), Status::Ok);
    ASSERT_EQ(DEIDRG(), Status::Ok);
  }
  void TearDown() override { EXPECT_EQ(closeModel(), Status::Ok); }

  static int create(int table = owners) {
    int record = noRecord;
    EXPECT_EQ(DERECN(table, record), Status::Ok);
    return record;
  }
  static std::vector<int> upTo(int last) {
    std::vector<int> numbers(last);
    std::iota(numbers.begin(), numbers.end(), 1);
    return numbers;
  }

  ShownMessages shown;
};

TEST_F(DynamicArrays, HoldAnyNumberOfValues) {
  const Table pieces("VAR");
  const int record = create();
  EXPECT_EQ(get(record, integers), std::vector<int>());
  ASSERT_EQ(append(record, integers, upTo(12000)), Status::Ok);
  const std::vector<int> all = get(record, integers);
  EXPECT_EQ(DEDYNE(record, integers), 12000);
  EXPECT_EQ(std::accumulate(all.begin(), all.end(), 0), 72006000);
  EXPECT_EQ(get(record, integers, 4999, 3), (std::vector{4999, 5000, 5001}));
  EXPECT_EQ(get(record, integers, 11999), (std::vector{11999, 12000}));
  EXPECT_EQ(DSNREC(pieces), 3);

  ASSERT_EQ(overwrite(record, integers, 4999, std::array{-1, -2, -3}), Status::Ok);
  EXPECT_EQ(get(record, integers, 4998, 5), (std::vector{4998, -1, -2, -3, 5002}));

  ASSERT_EQ(put(record, integers, upTo(10)), Status::Ok);
  EXPECT_EQ(get(record, integers), upTo(10));
  EXPECT_EQ(DSNREC(pieces), 1);
  ASSERT_EQ(append(record, integers, upTo(2)), Status::Ok);
  EXPECT_EQ(get(record, integers, 10), (std::vector{10, 1, 2}));

  DERECD(record);
  EXPECT_EQ(DSNREC(pieces), 0);
}

TEST_F(DynamicArrays, HoldEveryType) {
  const int record = create();
  ASSERT_EQ(put(record, reals, std::array{1.5f, 2.5f}), Status::Ok);
  ASSERT_EQ(put(record, doubles, std::array{0.1, 1e300, -3.0}), Status::Ok);
  const std::vector<std::string> words{"one", "", "three"};
  ASSERT_EQ(put(record, texts, words), Status::Ok);
  EXPECT_EQ(get(record, reals), (std::vector{1.5f, 2.5f}));
  EXPECT_EQ(get(record, doubles, 2, 1), (std::vector{1e300}));
  EXPECT_EQ(get(record, texts), words);
  EXPECT_EQ(get(record, texts, 3, 5), (std::vector<std::string>{"three"}));

  // A longer text takes the place of a shorter one, in the middle and at the end.
  ASSERT_EQ(overwrite(record, texts, 2, std::vector<std::string>{"number two", "number three"}),
            Status::Ok);
  ASSERT_EQ(append(record, texts, std::vector<std::string>{"four"}), Status::Ok);
  ASSERT_EQ(overwrite(record, texts, 1, std::vector<std::string>{"number one"}), Status::Ok);
  EXPECT_EQ(get(record, texts),
            (std::vector<std::string>{"number one", "number two", "number three", "four"}));
  DSDALL(owners);
  EXPECT_EQ(DSNREC(Table("VAR")), 0);
}

TEST_F(DynamicArrays, RefuseWrongUse) {
  const int record = create();
  EXPECT_EQ(overwrite(record, integers, 2, upTo(1)), Status::Failed);
  ASSERT_EQ(overwrite(record, integers, 1, upTo(4)), Status::Ok);
  EXPECT_EQ(overwrite(record, integers, 4, upTo(2)), Status::Failed);
  EXPECT_EQ(put(record, DynamicArray<double>("OWN.INT"), std::array{1.0}), Status::Failed);
  EXPECT_EQ(get(record, integers, 3, 3), (std::vector{3, 4}));
  EXPECT_EQ(get(record, integers), upTo(4));
  const std::vector<std::string> expected{
      "JPUT, Creating a new record with wrong IPOS", "JPUT, Storing beyond the allocated area",
      "DEDYAD can only access DOUBLE  fields", "REQUESTED LENGTH OF DATA IS TOO BIG"};
  ASSERT_EQ(shown.size(), expected.size());
  for (size_t i = 0; i < expected.size(); ++i)
    EXPECT_NE(shown[i].text.find(expected[i]), std::string::npos) << shown[i].text;
}

TEST_F(DynamicArrays, StayAsTheyAreWhenThereIsNoRoom) {
  DirectoryShape small{"Small", 20, 20, 4 * 4096};
  ASSERT_EQ(DSDIRO(0, 1, DirectoryMode::Create, small), Opening::Done);
  dedydf();
  DSTAB("OWN", "Owner");
  DEDYFL("OWN.INT", DynamicKind::Integers, "");
  const int record = create();
  ASSERT_EQ(put(record, integers, upTo(10)), Status::Ok);
  EXPECT_NE(append(record, integers, upTo(20000)), Status::Ok);
  EXPECT_NE(put(record, integers, upTo(20000)), Status::Ok);
  EXPECT_EQ(get(record, integers), upTo(10));
  EXPECT_EQ(DSNREC(Table("VAR")), 1);
  ASSERT_EQ(DSDIRS(0, 1, CloseMode::Forget), Status::Ok);
}

TEST_F(DynamicArrays, AreKnownAfterReopening) {
  const int record = create();
  ASSERT_EQ(put(record, doubles, std::vector(6000, 0.5)), Status::Ok);
  ASSERT_EQ(closeModel(), Status::Ok);
  ASSERT_EQ(openModel(), Opening::Done);
  ASSERT_TRUE(DEIDFN());
  EXPECT_EQ(get(record, doubles), std::vector(6000, 0.5));

  // A table that gets an array when it has records already.
  DSTAB("OWN", "Owner");
  DEDYFL("OWN.NEW", DynamicKind::Integers, "");
  ASSERT_EQ(DEIDRG(), Status::Ok);
  const DynamicArray<int> added("OWN.NEW");
  const int younger = create();
  ASSERT_EQ(put(younger, added, upTo(3)), Status::Ok);
  EXPECT_EQ(get(record, added), std::vector<int>());
  shown.clear();
  EXPECT_NE(put(record, added, upTo(3)), Status::Ok);
  EXPECT_EQ(shown.size(), 1);
  int table, field, kind;
  ASSERT_TRUE(DSFLDN("OWN.NEW", table, field, kind));
  EXPECT_EQ(kind, static_cast<int>(DynamicKind::Integers));
  DSDALL(owners);
  EXPECT_EQ(DSNREC(Table("VAR")), 0);
}

TEST_F(DynamicArrays, AreCheckedWhenAModelIsOpened) {
  const int record = create();
  ASSERT_EQ(put(record, integers, upTo(5001)), Status::Ok);
  ASSERT_EQ(closeModel(), Status::Ok);
  const std::string good = readFile(model);
  const Field<int[]> chain("OWN.INT");  // kind, first piece, its table and field, count, last piece
  for (const int word : {0, 1, 4, 5}) {
    writeFile(model, good);
    ASSERT_EQ(openModel(), Opening::Done);
    std::vector<int> words = get(record, chain);
    words[word] += 8;
    put(record, chain, words);
    ASSERT_EQ(closeModel(), Status::Ok);
    EXPECT_EQ(openModel(), Opening::NoModel) << word;
  }
  writeFile(model, good);
  ASSERT_EQ(openModel(), Opening::Done);
}

// The values of a field, copied to others and read back as integers.
TEST_F(DynamicArrays, AreCopied) {
  DSTAB("CPY", "Copies");
  DSFLD("CPY.KEY", kind::integerKey(10), "");
  DSFLD("CPY.ONE", kind::integer, "");
  DSFLD("CPY.FIV", kind::integers(5), "");
  DSFLD("CPY.FOU", kind::integers(4), "");
  DSFLD("CPY.REA", kind::real, "");
  DSFLD("CPY.RAR", kind::reals(3), "");
  const Field<int> key("CPY.KEY"), one("CPY.ONE");
  const Field<int[]> five("CPY.FIV"), four("CPY.FOU");
  const int from = create(Table("CPY")), to = create();
  put(from, key, 7, one, 8, five, upTo(5));

  ASSERT_EQ(put(to, integers, upTo(9)), Status::Ok);
  EXPECT_EQ(DEFCOP(to, doubles, to, doubles), Status::Ok);  // nothing to copy
  EXPECT_EQ(DEFCOP(from, five, to, integers), Status::Ok);
  EXPECT_EQ(get(to, integers), upTo(5));
  EXPECT_EQ(DEFCOP(from, key, from, four), Status::Ok);
  EXPECT_EQ(get(from, four), (std::vector{7, 0, 0, 0}));
  EXPECT_EQ(DEFCOP(from, one, to, Field<int>("OWN.NUM")), Status::Ok);
  EXPECT_EQ(get(to, Field<int>("OWN.NUM")), 8);
  EXPECT_TRUE(shown.empty());

  EXPECT_EQ(DEFCOP(to, integers, from, four), Status::Failed);
  EXPECT_EQ(DEFCOP(from, Field<float>("CPY.REA"), from, Field<float[]>("CPY.RAR")), Status::Failed);
  ASSERT_EQ(shown.size(), 2);
  EXPECT_NE(shown[0].text.find("FROM field longer than TO field :"), std::string::npos);
  EXPECT_NE(shown[1].text.find("Incompatible FROM and TO field types: 115 2"), std::string::npos);
}

}  // namespace
}  // namespace korvelt
