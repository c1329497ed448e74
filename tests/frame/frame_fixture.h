// Frames made from text, opened for reading.
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "database/model_file.h"
#include "database/settings.h"
#include "envfatigue/data/sn_curves.h"
#include "fefiles/results_file.h"
#include "frame/model/tables.h"
#include "makeframe/make_frame.h"
#include "support/shown_messages.h"
#include "support/temporary_folder.h"

namespace korvelt {

class FrameTest : public testing::Test {
 protected:
  static constexpr int unit = 12;

  // Makes the frame and opens its model and results; the superelement's tables are current.
  void openFrame(const std::string& text) {
    ASSERT_EQ(makeframe::makeFrame(text, "frame"), "");
    int directories = 0;
    DirectoryShape shape;
    ASSERT_EQ(DSDBFO(unit, FileStatus::Open, "frame.MOD", directories), Opening::Done);
    ASSERT_EQ(DSDIRO(unit, 1, DirectoryMode::ReadWrite, shape), Opening::Done);
    DASDIR(DSCDIR());
    EXPECT_EQ(checkFrameTables(), Status::Ok);
    EFTBSN();  // as every opening by the program does
    ASSERT_EQ(DSDIRU(unit, 1), Status::Ok);
    ASSERT_EQ(DSDIRO(unit, 2, DirectoryMode::ReadWrite, shape), Opening::Done);
    EXPECT_EQ(checkSuperelementTables(), Status::Ok);
    results = OPEN73(1, "", "frame", ".ZUN");
  }

  TemporaryFolder folder;
  ShownMessages shown;
  ResultsFile results = ResultsFile::Error;
};

}  // namespace korvelt
