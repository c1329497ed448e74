#include "database/standard_settings.h"

#include <string>
#include <vector>

#include "base/hooks.h"
#include "database/setting_list.h"

namespace korvelt {
namespace {

constexpr AtOpening reset = AtOpening::Reset;

StandardSettings displayAndDrawing() {
  constexpr int xWindow = 72;
  const GraphicsDevices& displays = hooks().displays;
  const bool hasXWindow = displays.nameOf(xWindow) != "UNKNOWN";
  return {
      {"COMPANY NAME", ""},
      {"DISP COLOUR", 1},          // 1 colours, 0 none
      {"DISP DESTINA", 1, reset},  // 1 screen, 2 file
      {"DISP WI LEFT", 60},        // window borders: 1 to 120 from left to right,
      {"DISP WI RIGH", 120},
      {"DISP WI BOTT", 40},  // 1 to 100 from bottom to top
      {"DISP WI TOP", 100},
      {"DISP DEVICE", hasXWindow ? xWindow : displays.standard},  // code of a display
      {"DISPLAY ACTION", ""},  // what is displayed, and how it came there: see the displays
      {"DISPLAY GRAPHNAM", "GRAPH COMMON"},
      {"DISPLAY ORIGIN", ""},
      {"DRAW EYE X", 0.6F},  // from where views in space are seen
      {"DRAW EYE Y", -1.0F},
      {"DRAW EYE Z", 0.5F},
      {"DRAW CHARACT", 1},     // characters: 0 the device's own, 1 drawn
      {"DRAW FONT", 0},        // 0 simple, 1 grotesque, 2 roman, 3 roman italic, 4 roman bold
      {"DRAW FONT SZ", 2},     // 1 absolute: width in mm, 2 relative: factor
      {"DRAW FONT MM", 2.0F},  // the width
      {"DRAW FONT FA", 1.0F},  // the factor
      {"DRAW FRAME", 0},
      {"DRAW GRID", 1},
  };
}

// Blank folders and names of files mean those of the model, wherever it is copied or moved to.
StandardSettings files(int databaseUnit) {
  return {
      {"FIL DBS UNIT", databaseUnit},
      {"FIL DMP UNIT", 7},
      {"FIL JNL EXT", ".jnl"},
      {"FIL JNL UNIT", 9},
      {"FIL PLO PRFX", ""},  // plot file
      {"FIL PLO NAME", ""},
      {"FIL PRT PRFX", ""},  // print file
      {"FIL PRT NAME", ""},
      {"FIL PRT STAT", 0, reset},  // number of its device while one is in use
      {"FIL PRT UNIT", 4},
      {"FIL PRT EXT", ".lis"},
      {"FIL RIF PRFX", ""},  // results interface file
      {"FIL RIF NAME", "R1"},
      {"FIL RIF EXT", ".zun"},
  };
}

StandardSettings graphs() {
  const std::vector<int> automatic(20, -1);  // for each of the lines 1 to 20
  return {
      {"GRA BAR 3D-O", 1},
      {"GRA BAR ABSC", 1},
      {"GRA BAR ANNO", 1},
      {"GRA BAR FILL", -1},  // all fillings: -1 hollow, 0 solid, 1 hatched
      {"GRA BAR WIDT", 0.8},
      {"GRA BAR WIDT", 0.8F},
      {"GRA HIS COLU", 20},  // columns of a histogram
      {"GRA HIS FILL", 0},
      // -1 automatic, 0 blank, 1 solid, 2 end point, 3 dotted, 4 dashed, 5 dash dot
      {"GRA LIN L-TY", automatic},
      {"GRA LIN MARK", 1},    // markers: 1 on, 0 off
      {"GRA LIN M-SI", 2.0},  // their size
      {"GRA LIN M-SI", 2.0F},
      // -1 automatic, 1 delta, 2 nabla, 3 plus, 4 cross, 5 square, 6 diamond, 8 star
      {"GRA LIN M-TY", automatic},
      {"GRA PIE FILL", 0},
      {"GRA PIE EXPL", 1},  // 2: the segment with this name stands out
      {"GRA PIE SEGM", ""},
      {"GRA PIE LAB VIS", 2},  // labels: 1 hidden, 2 shown
      {"GRA PIE LAB ORI", 1},  // 1 horizontal, 2 rotated
      {"GRA PIE LAB VAL", 2},  // 1 without value, 2 with it
      {"GRA PIE LAB POS", 2},  // 1 outside, 2 automatic, 3 inside
  };
}

StandardSettings axis(std::string_view letter) {
  const std::string start = "GRA " + std::string(letter);
  return {
      {start + " DEC-FO", 0},  // numbers: 0 general, 1 integer, 2 fixed, 3 exponential
      {start + " FIX/FR", 0},  // limits: 0 free, 1 fixed to these
      {start + " LOGLIN", 1},  // 1 linear, 2 logarithmic
      {start + " MIN", 0.0},  {start + " MIN", 0.0F}, {start + " MAX", 1.0},
      {start + " MAX", 1.0F}, {start + " TITLE", 1},  // 1 automatic, 2 the text of the same key
      {start + " TITLE", ""},
  };
}

StandardSettings plotAndPrint() {
  return {
      {"PLOT COLOUR", 0},
      {"PLOT DEVICE", hooks().hardcopies.standard},  // code of a plot format
      {"PLOT PAGE-SI", 4},                           // 1 to 5: A1 to A5; 0 stands for A4 as well
      {"PLOT ORIENT", 2},                            // 1 landscape, 2 portrait
      {"PRINT DEC-FO", 1},
      {"PRINT DESTIN", 1, reset},   // 1 screen, 2 file, 3 file with semicolons
      {"PRINT ORIENT", 2},          // 1 landscape, 2 portrait, 3 wide and long
      {"PRINT SCR-HE", 24, reset},  // lines of a screen
      {"PRINT PAG-HE", 60, reset},  // lines of a page
  };
}

StandardSettings programAndTitles(const Banner& program) {
  StandardSettings settings = {
      {"PROGRAM NAME", program.program},
      {"SYSTEM NAME", "TALVO"},
      {"VERSION DATE", program.date},
      {"VERSION ID", program.version},
  };
  for (const char* line : {"1", "2", "3", "4"})
    settings.push_back({std::string("TITLE PROG ") + line, "", reset});
  for (const char* line : {"1", "2", "3", "4"})
    settings.push_back({std::string("TITLE USER ") + line, ""});
  return settings;
}

// Whether an entry of the Set menu applies: -1 it does, 0 not yet.
StandardSettings menuMarks() {
  StandardSettings settings;
  for (const char* entry :
       {"CMPNAM", "DISPLAY", "DRAWING", "GRA BAR", "GRA HIS", "GRA LIN", "GRA PIE", "GRA X",
        "GRA Y", "GRA Z", "GRAPH", "PLOT", "PRINT", "TITLE"})
    settings.push_back({std::string("VLD SET ") + entry, 0});
  return settings;
}

}  // namespace

int DASTDS(std::string_view modelPrefix, std::string_view modelName, const Banner& program,
           int databaseUnit) {
  for (const StandardSettings& settings :
       {displayAndDrawing(), files(databaseUnit), graphs(), axis("X"), axis("Y"), axis("Z"),
        plotAndPrint(), programAndTitles(program), menuMarks()})
    if (const int status = install(settings)) return status;

  for (const char* key : {"FIL PLO PRFX", "FIL PRT PRFX", "FIL RIF PRFX"})
    setMeaningOfBlank(key, modelPrefix);
  for (const char* key : {"FIL PLO NAME", "FIL PRT NAME"}) setMeaningOfBlank(key, modelName);
  return 0;
}

}  // namespace korvelt
