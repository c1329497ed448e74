#include "database/errors.h"

#include "base/messages.h"
#include "base/record_files.h"
#include "database/model_changes.h"
#include "model_fixture.h"
#include "random_work.h"
#include "support/shown_messages.h"

using namespace korvelt;

namespace {

class DatabaseErrors : public ModelTest {
 protected:
  bool shows(std::string_view text) const { return shown.text().find(text) != std::string::npos; }

  ShownMessages shown;
};

}  // namespace

TEST_F(DatabaseErrors, SaysWhatIsWrong) {
  const HiddenMessages ofAnAnalysis(Hidden::All);
  {
    const ModelChanges command;
    DSERRO(-9, "DSIDAL");
    EXPECT_TRUE(shows("%DS--------INFO:  Failed to ALLOCATE space: the model is full"));
    const std::string once = shown.text();
    DSERRO(-9, "DSIDAL");
    EXPECT_EQ(shown.text(), once);
  }
  DSERRO(-17, "DSDBFO", {12345678, 941101}, "old.MOD");
  EXPECT_TRUE(shows("old.MOD"));
  EXPECT_TRUE(shows("DATABASE file version = ******  DS version = 941101"));
  DSERRO(-13, "DSDBFO", {recordMissing}, "short.MOD");
  EXPECT_TRUE(shows("DATABASE file is empty or incomplete"));
}

TEST_F(DatabaseErrors, CountsThoseInDescriptions) {
  createModel();
  DSTAB("PNT", "Point");
  DSFLD("PNT.NAM", kind::text(0), "Name");
  EXPECT_TRUE(shows("FIELD description ERROR detected in DSFLD"));
  EXPECT_EQ(DSDIRU(unit, 1), Status::Failed);
  EXPECT_EQ(currentDirectory, nullptr);
  DirectoryInquiry inquiry;
  EXPECT_EQ(DSDIRI(unit, 1, inquiry), Status::Ok);
  EXPECT_FALSE(inquiry.defined);
  EXPECT_EQ(closeModel(), Status::Ok);
}

TEST_F(DatabaseErrors, LeavesTheModelAloneWhenTheProgramEnds) {
  createModel({"Input data", 20, 40, 1 << 20});
  RandomWork::defineTables();
  RandomWork work(1);
  work.step();
  ASSERT_EQ(savePoint(), Status::Ok);
  const std::string saved = readFile(model);
  work.step();
  EXPECT_THROW(DSERRO(-5, "DSTEST"), ProcessEnded);
  EXPECT_TRUE(shows("%DS--------FATAL: INTERNAL DS ERROR detected in DSTEST"));
  EXPECT_TRUE(shows("Illegal error number =   -5"));
  EXPECT_TRUE(shows("Either this model is damaged, or the program has a fault:\n      " + model));
  EXPECT_EQ(readFile(model).substr(0, saved.size()), saved);

  const std::string dump = readFile("dsdump.dmp");
  for (const char* part : {"DATA STRUCTURE SYSTEM (DS)", "TXDIR= Input data", "PNT.NAM",
                           "VIRTUAL DATA ARRAY", "NAME and DESCRIPTION"})
    EXPECT_NE(dump.find(part), std::string::npos) << part;
  EXPECT_EQ(dump.find("-ADR\n"), std::string::npos);
  EXPECT_EQ(openModel(), Opening::NotClosedBefore);
}
