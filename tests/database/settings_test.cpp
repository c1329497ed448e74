#include "database/settings.h"

#include <gtest/gtest.h>

#include "base/options.h"
#include "database/dynamic_arrays.h"
#include "database/id_dictionary.h"
#include "database/records.h"
#include "database/standard_settings.h"
#include "model_fixture.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

constexpr Banner program{"KORVELT", "", "2.2-05", "", "", " 6-OCT-2010"};

class Settings : public ModelTest {
 protected:
  Settings() {
    createModel();
    defineTables();
    installAll();
  }

  void defineTables() {
    DEIDDF();
    dedydf();
    DADEFT();
    ASSERT_EQ(DSDIRU(unit, 1), Status::Ok);
    ASSERT_EQ(DEIDRG(), Status::Ok);
    DASDIR(DSCDIR());
  }
  void installAll() { ASSERT_EQ(DASTDS(prefix, "hull", program, unit), Status::Ok); }
  void reopen() {
    ASSERT_EQ(closeModel(), Status::Ok);
    ASSERT_EQ(openModel(), Opening::Done);
    DASDIR(DSCDIR());
    resetSettingsAtOpening();
    installAll();
  }

  std::string prefix = "/models/";
  ShownMessages shown;
};

TEST_F(Settings, SurviveAReopening) {
  const struct {
    const char* table;
    int settings;
  } tables[] = {{"DIC", 65}, {"DRC", 13}, {"DDC", 8}, {"DCC", 29}, {"DIA", 2}, {"DCA", 0}};
  for (const auto& each : tables) EXPECT_EQ(DSNREC(Table(each.table)), each.settings) << each.table;
  EXPECT_EQ(DAGEIC("disp device "), 72);
  EXPECT_EQ(DAGEIA("GRA LIN M-TY"), std::vector<int>(20, -1));

  DACHIC("DISP WI LEFT", 10);
  DACHIC("PRINT DESTIN", 2);
  DACHRC("DRAW EYE X", 0.1);
  DACHDC("GRA X MIN", 0.1);
  DACHTC("TITLE USER 1", "Row B");
  DACHTC("TITLE PROG 1", "Row C");
  const int star = 8;
  EXPECT_EQ(DAPUIA("GRA LIN M-TY", {&star, 1}, 3), Status::Ok);
  reopen();
  EXPECT_EQ(DAGEIC("DISP WI LEFT"), 10);
  EXPECT_EQ(DAGEIC("PRINT DESTIN"), 1);
  EXPECT_EQ(DAGERC("DRAW EYE X"), 0.1);
  EXPECT_EQ(DAGEDC("GRA X MIN"), 0.1);
  EXPECT_EQ(DAGERC("GRA X MIN"), 0);
  EXPECT_EQ(DAGETC("TITLE USER 1"), "Row B");
  EXPECT_EQ(DAGETC("TITLE PROG 1"), "");
  EXPECT_EQ(DAGEIA("GRA LIN M-TY", 2, 3), (std::vector<int>{-1, 8, -1}));
  EXPECT_EQ(DSNREC(Table("DIC")), 65);
  EXPECT_EQ(shown.text(), "");

  DARSIC("DISP WI LEFT");
  EXPECT_EQ(DAGEIC("DISP WI LEFT"), 60);
}

TEST_F(Settings, ThatDoNotExistAreReported) {
  EXPECT_EQ(DAGEIC("No such"), 0);
  EXPECT_EQ(shown.text(),
            "      DAGEIC: Attempt to get a non-existing Integer Value\n"
            "      DAGEIC: Key: No such\n");
  shown.clear();
  DACHDC("No such", 2.5);
  EXPECT_NE(shown.text().find("DACHDC: Key: No such            Value: 2.5\n"), std::string::npos)
      << shown.text();
  shown.clear();
  DACHIC("No such", 12345678);
  EXPECT_NE(shown.text().find("Key: No such            Value:   12345678\n"), std::string::npos)
      << shown.text();
  shown.clear();
  DACHTC("No such", "text");
  EXPECT_NE(shown.text().find("DACHTC: Value: text\n"), std::string::npos) << shown.text();
  EXPECT_FALSE(DAEXST(SettingTable::IC, "COMPANY NAME"));
  EXPECT_TRUE(DAEXST(SettingTable::TC, "company name"));
  EXPECT_TRUE(DAEXST(SettingTable::TC, "DISPLAY GRAPHNAME")) << "keys are cut";
}

TEST_F(Settings, WorkWhateverDirectoryIsCurrent) {
  DirectoryShape shape;
  ASSERT_EQ(DSDIRO(0, 1, DirectoryMode::Create, shape), Opening::Done);
  EXPECT_EQ(DAGEIC("DISP WI TOP"), 100);
  EXPECT_EQ(DAINIC("OWN", 7), Status::Ok);
  EXPECT_EQ(DAINIC("OWN", 8, AtOpening::Reset), Status::Ok);
  EXPECT_EQ(DSCDIR(), (DirectoryName{0, 1}));
  EXPECT_EQ(DSDIRS(0, 1, CloseMode::Forget), Status::Ok);
  reopen();
  EXPECT_EQ(DAGEIC("OWN"), 7);
  ASSERT_EQ(closeModel(), Status::Ok);
  EXPECT_EQ(DAGEIC("OWN"), 0);
  EXPECT_NE(shown.text(), "");
}

// Paths that the model cannot hold serve this run; a blank path stands for the model's own.
TEST_F(Settings, KeepForeignPathsForOneRun) {
  DACHTC("FIL PLO PRFX", "/home/Bärbel/");
  EXPECT_EQ(DAGETC("FIL PLO PRFX"), "/home/Bärbel/");
  const std::string longPath = "/" + std::string(90, 'a');
  DACHTC("FIL PRT PRFX", longPath);
  EXPECT_EQ(DAGETC("FIL PRT PRFX"), longPath);
  DACHTC("FIL PRT PRFX", "/lists/");
  EXPECT_EQ(DAGETC("FIL PRT PRFX"), "/lists/");
  prefix = "/møre/";
  reopen();
  EXPECT_EQ(DAGETC("FIL PLO PRFX"), "/møre/");
  EXPECT_EQ(DAGETC("FIL PRT PRFX"), "/lists/");
}

// A copy of a model, or one that was moved, has files of its own.
TEST_F(Settings, BlankFollowsTheModelUntilSomebodyChooses) {
  EXPECT_EQ(DAINTC("OLD MODEL", "hull"), Status::Ok);  // as models began once
  EXPECT_EQ(DAINTC("OLD CHOICE", "hull"), Status::Ok);
  DACHTC("OLD CHOICE", "mine");
  for (const std::string name : {"deck", "jacket"}) {
    for (const char* key : {"OLD MODEL", "OLD CHOICE", "FIL PRT PRFX"})
      setMeaningOfBlank(key, name);
    EXPECT_EQ(DAGETC("OLD MODEL"), name);
    EXPECT_EQ(DAGETC("OLD CHOICE"), "mine");
    EXPECT_EQ(DAGETC("FIL PRT PRFX"), name);
    DACHTC("FIL PRT PRFX", name);  // an accepted dialog that nobody has changed
  }
}

TEST_F(Settings, ArraysGrowAndAreOverwritten) {
  const std::vector<int> three{7, 8, 9};
  const struct {
    int first;
    std::vector<int> expected;
  } cases[] = {
      {atEnd, {1, 2, 3, 4, 5, 7, 8, 9}},
      {2, {1, 7, 8, 9, 5}},
      {4, {1, 2, 3, 7, 8, 9}},
      {9, {1, 2, 3, 4, 5, 7, 8, 9}},
  };
  for (const auto& each : cases) {
    DADEIA("FIVE");
    EXPECT_EQ(DAPUIA("FIVE", std::vector{1, 2, 3, 4, 5}), Status::Ok);
    EXPECT_EQ(DAPUIA("FIVE", three, each.first), Status::Ok);
    EXPECT_EQ(DAGEIA("FIVE"), each.expected) << each.first;
  }
  EXPECT_EQ(DAGEIA("FIVE", 7), (std::vector{8, 9}));
  EXPECT_EQ(DAGEIA("FIVE", 8, 5), std::vector{9});
  EXPECT_TRUE(DAGEIA("FIVE", 12).empty());

  EXPECT_NE(DAPUDA("NEW", std::vector{1.0}, 3), Status::Ok);
  EXPECT_FALSE(DAEXST(SettingTable::DA, "NEW"));
  EXPECT_EQ(DAPUDA("NEW", {}), Status::Ok);
  EXPECT_TRUE(DAEXST(SettingTable::DA, "NEW"));
  EXPECT_EQ(DANVDA("NEW"), 0);

  EXPECT_EQ(DAPUTA("T", std::vector<std::string>{"a", "b"}), Status::Ok);
  EXPECT_EQ(DAPUTA("T", std::vector<std::string>{"longer", "c"}, 2), Status::Ok);
  EXPECT_EQ(DAGETA("T"), (std::vector<std::string>{"a", "longer", "c"}));
  EXPECT_EQ(DAPURA("T", std::vector{0.1}), Status::Ok);
  EXPECT_EQ(DAGERA("T"), std::vector{0.1});
}

TEST_F(Settings, ArraysAreDeletedByPatterns) {
  const auto create = [] {
    for (int i = 10; i < 60; ++i)
      EXPECT_EQ(DAPUDA("RES" + std::to_string(i), std::vector{1.0 * i}), Status::Ok);
    EXPECT_EQ(DAPUDA("RES", std::vector{0.0}), Status::Ok);
    EXPECT_EQ(DAPUDA("SUM", std::vector{0.0}), Status::Ok);
  };
  const struct {
    const char* pattern;
    int left;
  } cases[] = {{"RES", 51}, {"res1*", 42}, {"RES&", 52}, {"R&S&0", 47},
               {"*7", 47},  {"RES*", 1},   {"S*", 51},   {"*", 0}};
  for (const auto& each : cases) {
    create();
    DADEDA(each.pattern);
    EXPECT_EQ(DSNREC(Table("DDA")), each.left) << each.pattern;
    DADEDA("*");
  }
  create();
  EXPECT_EQ(DAGEDA("RES10"), std::vector{10.0});
  EXPECT_EQ(DAPUDA("RES A", std::vector{0.0}), Status::Ok);
  DADEDA("RES *");
  EXPECT_EQ(DSNREC(Table("DDA")), 52);
}

TEST_F(Settings, AreTakenFromTheOptionsOfTheRun) {
  hooks().hardcopies.list = {{13, "POSTSCRIPT"}, {80, "HPGL-2"}};
  UtCmdLine("KORVELT",
            "/COMPANY-NAME='M\xc3\xbcller' /DISPLAY-COLOUR=OFF /PLOT-COLOUR=GREY /PLOT-FORMAT=POST "
            "/PLOT-PAGE-SIZE=A0 /PLOT-ORIENTATION=LAND /EYEDIR-X=2 /EYEDIR-Y=3");
  EXPECT_FALSE(DAOPTS());
  EXPECT_EQ(DAGETC("COMPANY NAME"), "");
  EXPECT_NE(shown.text().find("ü"), std::string::npos);
  EXPECT_EQ(DAGEIC("DISP COLOUR"), 0);
  EXPECT_EQ(DAGEIC("PLOT COLOUR"), 0);
  EXPECT_EQ(DAGEIC("PLOT DEVICE"), 13);
  EXPECT_EQ(hooks().hardcopies.standard, 13);
  EXPECT_EQ(DAGEIC("PLOT PAGE-SI"), 4);
  EXPECT_NE(shown.text().find("The plot page size is not used: A0"), std::string::npos);
  EXPECT_EQ(DAGEIC("PLOT ORIENT"), 1);
  EXPECT_EQ(DAGERC("DRAW EYE X"), 0.6);
  EXPECT_NE(shown.text().find("EYEDIR-X, -Y and -Z belong together"), std::string::npos);
  UtCmdLine("KORVELT", "/EYEDIR-Z=1 /PLOT-PAGE-SIZE=A3");
  EXPECT_FALSE(DAOPTS());  // the company name
  EXPECT_EQ(DAGERC("DRAW EYE X"), 2);
  EXPECT_EQ(DAGEIC("PLOT PAGE-SI"), 3);
}

}  // namespace
}  // namespace korvelt
