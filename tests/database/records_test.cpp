#include "database/records.h"

#include <algorithm>
#include <array>
#include <random>

#include "database/searches.h"
#include "database/tables.h"
#include "model_fixture.h"

namespace korvelt {
namespace {

class Records : public DirectoryTest {
 protected:
  static int create(int table) {
    int record = noRecord;
    EXPECT_EQ(DSRECN(table, record), Status::Ok);
    return record;
  }
};

const Table things("THG");

TEST_F(Records, LieInTheFileAsOtherProgramsExpect) {
  DSTAB("THG", "Thing");
  DSFLD("THG.A", kind::integer, "");
  DSFLD("THG.B", kind::doubleReal, "");
  DSFLD("THG.C", kind::integer, "");
  EXPECT_EQ(currentDirectory->field(1).offset, 5);
  EXPECT_EQ(currentDirectory->field(2).offset, 3);
  EXPECT_EQ(currentDirectory->field(3).offset, 8);
  EXPECT_EQ(currentDirectory->table(1).recordBytes, 36);

  EXPECT_EQ(create(things), 1);
  EXPECT_EQ(create(things), 81);
  EXPECT_EQ(create(things), 161);
  DSRECD(81);
  EXPECT_EQ(create(things), 82);
  EXPECT_FALSE(DSRECX(81));
  EXPECT_TRUE(DSRECX(82, things));
}

TEST_F(Records, HoldValuesOfEveryType) {
  DSTAB("THG", "Thing");
  DSFLD("THG.I", kind::integer, "");
  DSFLD("THG.R", kind::real, "");
  DSFLD("THG.D", kind::doubleReal, "");
  DSFLD("THG.T", kind::text(10), "");
  DSFLD("THG.OWN", kind::record, "");
  DSFLD("THG.IA", kind::integers(3), "");
  DSFLD("THG.DA", kind::doubleReals(2), "");
  DSFLD("THG.TA", kind::texts(2, 5), "");
  DSFLD("THG.VI", kind::varyingIntegers, "");
  DSFLD("THG.VR", kind::varyingReals, "");
  DSFLD("THG.VO", kind::varyingRecords, "");
  DSFLD("THG.VT", kind::varyingText, "");
  DSFLD("THG.VTA", kind::varyingTexts(6), "");
  DSFLD("THG.VD", kind::varyingDoubleReals, "");
  const Field<int> integer("THG.I"), owner("THG.OWN");
  const Field<float> real("THG.R");
  const Field<double> number("THG.D");
  const Field<std::string> text("THG.T"), longText("THG.VT");
  const Field<int[]> three("THG.IA"), integers("THG.VI"), owners("THG.VO");
  const Field<float[]> reals("THG.VR");
  const Field<double[]> two("THG.DA"), doubles("THG.VD");
  const Field<std::string[]> texts("THG.TA"), manyTexts("THG.VTA");

  // Two neighbours, so that a value that leaves its record shows.
  std::array<int, 2> records{};
  for (int& record : records)
    ASSERT_EQ(
        DSRECV(
            things,
            {{integers, 3}, {reals, 0}, {owners, 2}, {longText, 7}, {manyTexts, 2}, {doubles, 5}},
            record),
        Status::Ok);
  EXPECT_EQ(get(records[0], text), "");
  EXPECT_EQ(get(records[0], owner), noRecord);
  EXPECT_EQ(get(records[0], owners), (std::vector{noRecord, noRecord}));
  EXPECT_EQ(get(records[0], integers), (std::vector{0, 0, 0}));

  for (const int record : records) {
    put(record, integer, record, real, 1.5f, number, 0.1, text, "Joint", owner, records[1]);
    put(record, three, std::array{1, 2, 3}, two, std::array{0.25, 1e300}, texts,
        std::vector<std::string>{"ABCDEFG", "x"});
    put(record, integers, std::array{4, 5}, longText, "seven 7", manyTexts,
        std::vector<std::string>{"first", "second"}, doubles, std::vector(5, double(record)));
  }
  for (const int record : records) {
    int i;
    float r;
    double d;
    std::string t;
    get(record, integer, i, real, r, number, d, text, t);
    EXPECT_EQ(std::tuple(i, r, d, t), std::tuple(record, 1.5f, 0.1, "Joint"));
    EXPECT_EQ(get(record, three), (std::vector{1, 2, 3}));
    EXPECT_EQ(get(record, two), (std::vector{0.25, 1e300}));
    EXPECT_EQ(get(record, texts), (std::vector<std::string>{"ABCDE", "x"}));
    EXPECT_EQ(get(record, integers), (std::vector{4, 5}));
    EXPECT_EQ(get(record, reals), std::vector<float>{});
    EXPECT_EQ(get(record, longText), "seven 7");
    EXPECT_EQ(get(record, manyTexts), (std::vector<std::string>{"first", "second"}));
    EXPECT_EQ(get(record, doubles), std::vector(5, double(record)));
    EXPECT_EQ(DSFLDA(record, doubles)[4], record);
  }

  // A shorter array leaves the rest; a longer place takes what there is.
  put(records[0], three, std::array{9});
  std::array<int, 5> five{0, 0, 0, 7, 7};
  get(records[0], three, five);
  EXPECT_EQ(five, (std::array{9, 2, 3, 7, 7}));
  // What a model cannot hold shows as such.
  put(records[0], text, "\xC3\xB8l");
  EXPECT_EQ(get(records[0], text), "??l");

  const FieldLength length = DSFLDL(records[0], manyTexts);
  EXPECT_EQ(std::tuple(length.arrayRoom, length.arrayLength, length.textRoom, length.textLength),
            std::tuple(2, 2, 6, 6));
}

TEST_F(Records, BeginWithKeysThatSortLast) {
  DSTAB("THG", "");
  DSFLD("THG.NUM", kind::integerKey(2), "");
  DSFLD("THG.NAM", kind::textKey(10, 2), "");
  const Field<int> number("THG.NUM");
  const Field<std::string> name("THG.NAM");
  const int first = create(things), second = create(things);
  EXPECT_EQ(get(first, number), 1);
  EXPECT_EQ(get(second, number), 2);
  put(first, number, 41, name, "z");
  const int third = create(things);
  EXPECT_EQ(get(third, number), 42);
  EXPECT_EQ(DSADIX(name, 1), first);

  constexpr int greatest = 2147483647;
  put(third, number, greatest);
  EXPECT_EQ(get(create(things), number), greatest);
  int position;
  EXPECT_EQ(DSKEYI(number, greatest, &position), third);
  EXPECT_EQ(position, 3);
  EXPECT_EQ(DSKEYI(number, 3, &position), noRecord);
  EXPECT_EQ(position, 2);
}

TEST_F(Records, AreWalkedInEveryOrder) {
  DSTAB("THG", "");
  DSFLD("THG.NUM", kind::integerKey(2), "");
  const Field<int> number("THG.NUM");
  for (const int value : {3, 1, 2}) put(create(things), number, value);

  std::string seen;
  int stopAt = 0;
  const Visitor visit = [&](Visit action, int record) {
    if (action != Visit::Record) return seen += action == Visit::Begin ? '(' : ')', true;
    seen += std::to_string(get(record, number));
    return get(record, number) != stopAt;
  };
  EXPECT_TRUE(DSTRAV(things, Step::Next, visit));
  EXPECT_TRUE(DSTRAV(things, Step::Previous, visit));
  EXPECT_TRUE(DSTRAV(number, Step::Next, visit));
  EXPECT_TRUE(DSTRAV(number, Step::Previous, visit));
  stopAt = 2;
  EXPECT_FALSE(DSTRAV(number, Step::Next, visit));
  EXPECT_EQ(seen, "(312)(213)(123)(321)(12)");

  for (const int record : recordsOf(things)) DSRECD(record);
  EXPECT_EQ(DSNREC(things), 0);
}

TEST_F(Records, EndTheProgramWhenTheyAreMisused) {
  const TemporaryFolder folder;  // of the dumps
  DSTAB("THG", "");
  DSFLD("THG.NUM", kind::integer, "");
  DSFLD("THG.TWO", kind::integers(2), "");
  DSTAB("OTH", "");
  DSFLD("OTH.NUM", kind::integer, "");
  const int record = create(things), deleted = create(things);
  DSRECD(deleted);
  const auto ended = ::testing::ExitedWithCode(1);
  EXPECT_EXIT(get(record, Field<double>("THG.NUM")), ended, "");
  EXPECT_EXIT(get(record, Field<int>("OTH.NUM")), ended, "");
  EXPECT_EXIT(get(record, Field<int>("NONE")), ended, "");
  EXPECT_EXIT(get(deleted, Field<int>("THG.NUM")), ended, "");
  EXPECT_EXIT(get(noRecord, Field<int>("THG.NUM")), ended, "");
  EXPECT_EXIT(get(2147483647, Field<int>("THG.NUM")), ended, "");
  EXPECT_EXIT(put(record, Field<int[]>("THG.TWO"), std::array{1, 2, 3}), ended, "");
  EXPECT_EXIT(DSRECD(deleted), ended, "");
}

// Check against the plainest model: everything in memory, sorted anew whenever it is looked at.
struct Thing {
  int record;
  int number;
  std::string name;
  std::array<int, 2> pair;
  long numberAge, nameAge, pairAge;  // equal keys stand in the order in which they were stored
};

class SortedRecords : public Records, public ::testing::WithParamInterface<int> {};

TEST_P(SortedRecords, StaySortedByEveryKey) {
  const int entriesPerNode = GetParam();
  DSTAB("THG", "Thing");
  DSFLD("THG.NUM", kind::integerKey(entriesPerNode), "");
  DSFLD("THG.DAT", kind::doubleReal, "");
  DSFLD("THG.NAM", kind::textKey(6, entriesPerNode + 1), "");
  DSFLD("THG.PAR", kind::integersKeyBothWays(2, entriesPerNode), "");
  const Field<int> number("THG.NUM");
  const Field<double> data("THG.DAT");
  const Field<std::string> name("THG.NAM");
  const Field<int[]> pair("THG.PAR");

  std::mt19937 random(entriesPerNode);
  const auto below = [&](int limit) { return static_cast<int>(random() % limit); };
  std::vector<Thing> model;
  long age = 0;

  const auto compare = [&] {
    ASSERT_EQ(DSNREC(things), static_cast<int>(model.size()));
    int position = 0;
    for (const int record : recordsOf(things)) {
      EXPECT_EQ(record, model[position].record);
      EXPECT_EQ(get(record, data), record);
      ++position;
    }
    const auto expectOrder = [&](const FieldHandle& key, KeyOrder order, auto keyOf) {
      std::vector<Thing> sorted = model;
      std::stable_sort(sorted.begin(), sorted.end(),
                       [&](const Thing& a, const Thing& b) { return keyOf(a) < keyOf(b); });
      for (size_t i = 0; i < sorted.size(); ++i)
        ASSERT_EQ(DSADIX(key, static_cast<int>(i) + 1, order), sorted[i].record) << i;
    };
    expectOrder(number, KeyOrder::Forward,
                [](const Thing& t) { return std::pair(t.number, t.numberAge); });
    expectOrder(name, KeyOrder::Forward,
                [](const Thing& t) { return std::pair(t.name, t.nameAge); });
    expectOrder(pair, KeyOrder::Forward,
                [](const Thing& t) { return std::pair(t.pair, t.pairAge); });
    expectOrder(pair, KeyOrder::Reverse, [](const Thing& t) {
      return std::pair(std::array{t.pair[1], t.pair[0]}, t.pairAge);
    });
  };

  for (int step = 0; step < 4000; ++step) {
    const int phase = step / 1000;  // grow, change, shrink, grow again
    const int action = below(10);
    const int newest = phase == 2 ? 2 : 6;
    if (model.empty() || action < newest) {
      Thing thing{create(things),
                  below(100),
                  "N" + std::to_string(below(300)),
                  {below(10), below(10)},
                  ++age,
                  age,
                  age};
      put(thing.record, number, thing.number, data, thing.record, name, thing.name, pair,
          thing.pair);
      model.push_back(thing);
    } else if (action < 7) {
      Thing& thing = model[below(static_cast<int>(model.size()))];
      ++age;
      const int old = thing.number;
      thing.number = below(100);
      if (thing.number != old) thing.numberAge = age;
      put(thing.record, number, thing.number);
    } else {
      const int victim = below(static_cast<int>(model.size()));
      DSRECD(model[victim].record);
      EXPECT_FALSE(DSRECX(model[victim].record));
      model.erase(model.begin() + victim);
    }
    if (step % 200 == 0) compare();
  }
  for (const Thing& thing : model) {
    EXPECT_EQ(get(DSKEYC(name, thing.name), name), thing.name);
    EXPECT_EQ(get(DSKEYI(number, thing.number), number), thing.number);
    EXPECT_EQ(get(DSKIA1(pair, thing.pair, KeyOrder::Reverse), pair),
              (std::vector(thing.pair.begin(), thing.pair.end())));
  }
  EXPECT_EQ(DSKEYC(name, "N"), noRecord);

  while (!model.empty()) {
    const int victim = below(static_cast<int>(model.size()));
    DSRECD(model[victim].record);
    model.erase(model.begin() + victim);
    if (model.size() % 100 == 0) compare();
  }
  for (int table = 1; table <= 4; ++table) EXPECT_EQ(currentDirectory->access(table).records, 0);
}

INSTANTIATE_TEST_SUITE_P(NodeSizes, SortedRecords, ::testing::Values(2, 3, 7, 500));

}  // namespace
}  // namespace korvelt
