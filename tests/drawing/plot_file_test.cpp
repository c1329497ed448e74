// Plot files: where they are made, and what the user is told when they can't be written.
#include <signal.h>
#include <sys/resource.h>

#include "database/standard_settings.h"
#include "drawing_fixture.h"
#include "platform/disc_file.h"

namespace korvelt {
namespace {

class PlotFiles : public DrawingTest {
 protected:
  PlotFiles() { set(displaySettings.destination, DisplaySettings::To::File); }

  Status plot(int points = 2) {
    return draw([&] {
      std::vector<double> x(points), y(points);
      for (int i = 0; i < points; ++i) x[i] = i, y[i] = i % 7;
      int curve;
      EXPECT_TRUE(PVCUR2(x, y, "Curve", CurveType::Points, curve));
    });
  }
  bool wasTold(std::string_view text) const {
    return messages.text().find(text) != std::string::npos;
  }
};

TEST_F(PlotFiles, CollectPagesUntilTheirNameChanges) {
  EXPECT_EQ(plot(), Status::Ok);
  EXPECT_EQ(plot(), Status::Ok);
  EXPECT_FALSE(wasTold("keeps the page size"));
  set(plotterSettings.pageSize, 3);
  EXPECT_EQ(plot(), Status::Ok);
  EXPECT_TRUE(wasTold("keeps the page size"));
  set(fileSettings.plotName, "other plot");
  EXPECT_EQ(plot(), Status::Ok);
  EXPECT_TRUE(readFile("hull.PS").ends_with("%%Pages: 3\n"));
  PVEXIT();
  EXPECT_TRUE(readFile("other plot.PS").ends_with("%%Pages: 1\n"));
  EXPECT_TRUE(wasTold("Closed plot file:"));
}

TEST_F(PlotFiles, GoOnWhenTheUserGoesBackToThem) {
  for (int round = 1; round <= 3; ++round)
    for (const std::string file : {"curves", "frames"}) {
      set(fileSettings.plotName, file);
      EXPECT_EQ(plot(), Status::Ok);
      EXPECT_TRUE(readFile(file + ".PS").ends_with("%%Pages: " + std::to_string(round) + "\n"));
    }
  set(fileSettings.plotPrefix, "./");  // said in another way, it is the same file
  EXPECT_EQ(plot(), Status::Ok);
  set(fileSettings.plotPrefix, "");
  EXPECT_TRUE(readFile("frames.PS").ends_with("%%Pages: 4\n"));
  EXPECT_FALSE(std::filesystem::exists("curves.PS.bak"));
  EXPECT_FALSE(std::filesystem::exists("frames.PS.bak"));

  // One that was removed while it was open begins anew.
  std::filesystem::remove("frames.PS");
  EXPECT_EQ(plot(), Status::Ok);
  EXPECT_TRUE(readFile("frames.PS").ends_with("%%Pages: 1\n"));

  // One that somebody else has written meanwhile is an older one.
  writeFile("curves.PS", "other");
  set(fileSettings.plotName, "curves");
  EXPECT_EQ(plot(), Status::Ok);
  EXPECT_TRUE(wasTold("has been changed by others"));
  EXPECT_EQ(readFile("curves.PS.bak"), "other");
  EXPECT_TRUE(readFile("curves.PS").ends_with("%%Pages: 1\n"));
}

TEST_F(PlotFiles, KeepAnOlderOne) {
  writeFile("hull.PS", "older");
  EXPECT_EQ(plot(), Status::Ok);
  EXPECT_EQ(readFile("hull.PS.bak"), "older");
}

TEST_F(PlotFiles, StayWhereAnotherRunIsWritingThem) {
  writeFile("hull.PS", "theirs");
  const DiscFile another = lockOf("hull.PS");
  EXPECT_EQ(plot(), Status::Failed);
  EXPECT_TRUE(wasTold("Another run is writing it."));
  EXPECT_EQ(readFile("hull.PS"), "theirs");
}

TEST_F(PlotFiles, AreMadeOnlyWhereNothingStands) {
  std::filesystem::create_symlink("nothing", "hull.PS");
  EXPECT_EQ(plot(), Status::Failed);
  EXPECT_TRUE(wasTold("File exists"));
  EXPECT_FALSE(std::filesystem::exists("nothing"));
}

TEST_F(PlotFiles, AMissingFolderDoesNotStopTheScreen) {
  set(fileSettings.plotPrefix, "missing/");
  EXPECT_EQ(plot(), Status::Failed);
  EXPECT_TRUE(wasTold("Cannot open plot file"));
  set(displaySettings.destination, DisplaySettings::To::Screen);
  EXPECT_EQ(plot(), Status::Ok);
  EXPECT_TRUE(screen.find("Curve"));
}

TEST_F(PlotFiles, APrinterGetsEachPictureWhenItIsComplete) {
  set(plotterSettings.device, printerDevice);
  hooks().printPicture = [](const Picture&) { return false; };
  EXPECT_EQ(plot(), Status::Failed);
  EXPECT_TRUE(wasTold("can't be printed"));

  std::vector<Picture> printed;
  hooks().printPicture = [&](const Picture& picture) {
    printed.push_back(picture);
    return true;
  };
  EXPECT_EQ(plot(), Status::Ok);
  EXPECT_EQ(plot(), Status::Ok);
  ASSERT_EQ(printed.size(), 2u);
  EXPECT_EQ(printed[0].background, (Rgb{255, 255, 255}));
  for (const PagePoint& point : printed[0].points)
    EXPECT_TRUE(point.x >= 0 && point.x <= 1 && point.y >= 0 && point.y <= 1);
}

// Journals made in windows, and their models, may have chosen the printer.
TEST_F(PlotFiles, TakeWhatCannotBePrintedWithoutWindows) {
  EXPECT_TRUE(hooks().hardcopies.find("WINDOWS-PRINTER"));
  set(plotterSettings.device, printerDevice);
  EXPECT_EQ(plot(), Status::Ok);
  EXPECT_TRUE(wasTold("Only windows can print"));
  EXPECT_TRUE(readFile("hull.PS").ends_with("%%Pages: 1\n"));
}

TEST_F(PlotFiles, AModelMayHoldAnyLineTypeOfTheGrid) {
  constexpr int penPlotter = 80;
  set(plotterSettings.device, penPlotter);
  for (const int grid : {-3, 0, 1, 99}) {
    set(drawingSettings.grid, grid);
    EXPECT_EQ(plot(), Status::Ok);
  }
}

TEST_F(PlotFiles, StayAsTheyAreWhenAPictureFails) {
  const auto plotLogarithms = [&](double first) {
    return draw([&] {
      int curve;
      EXPECT_TRUE(
          PVCUR2(std::vector{first, 10.0}, std::vector{1.0, 2.0}, "", CurveType::Points, curve));
      setPVOASP(Axis::X, Spacing::Logarithmic);
    });
  };
  writeFile("hull.PS", "older");
  EXPECT_EQ(plotLogarithms(-1), Status::Failed);
  EXPECT_EQ(readFile("hull.PS"), "older");
  EXPECT_EQ(plotLogarithms(1), Status::Ok);
  const std::string one = readFile("hull.PS");
  EXPECT_EQ(plotLogarithms(-1), Status::Failed);
  EXPECT_EQ(readFile("hull.PS"), one);
  EXPECT_EQ(plotLogarithms(1), Status::Ok);
  EXPECT_TRUE(readFile("hull.PS").ends_with("%%Pages: 2\n"));

  set(displaySettings.destination, DisplaySettings::To::Screen);
  EXPECT_EQ(plot(), Status::Ok);
  EXPECT_EQ(plotLogarithms(-1), Status::Failed);
  EXPECT_TRUE(screen.find("Curve"));
}

TEST_F(PlotFiles, KeepTheirPagesWhenTheDiscIsFull) {
  signal(SIGXFSZ, SIG_IGN);
  rlimit before;
  getrlimit(RLIMIT_FSIZE, &before);
  const rlimit small{32768, before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &small);
  EXPECT_EQ(plot(5000), Status::Failed);
  EXPECT_FALSE(std::filesystem::exists("hull.PS"));
  EXPECT_EQ(plot(), Status::Ok);
  const std::string one = readFile("hull.PS");
  EXPECT_EQ(plot(5000), Status::Failed);
  setrlimit(RLIMIT_FSIZE, &before);
  EXPECT_EQ(readFile("hull.PS"), one);
  EXPECT_TRUE(wasTold("Cannot close plot file"));
  EXPECT_TRUE(wasTold("keeps the pages that it had"));
  // The next one begins a new file.
  EXPECT_EQ(plot(), Status::Ok);
  EXPECT_TRUE(readFile("hull.PS").ends_with("%%Pages: 1\n"));
  EXPECT_EQ(readFile("hull.PS.bak"), one);
}

}  // namespace
}  // namespace korvelt
