// The settings that all parts of the program share: display, drawing, graphs, plots, print, files
// and titles.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "base/banners.h"
#include "database/setting_groups.h"

namespace korvelt {

inline constexpr Banner settingsBanner{"DALIB", "DS Auxiliary library", "1.5-05", "",
                                       "",      " 6-OCT-2010"};

// Installs them; to be called at every opening of a model. Plots, listings and results files are
// named after the model's prefix and name until the person says otherwise.
Status DASTDS(std::string_view modelPrefix, std::string_view modelName, const Banner& program,
              int databaseUnit);

// Copies the options of the run that stand for settings, such as /PLOT-COLOUR, into them; to be
// called after the settings were installed. False: one can't be used, and a message has said why.
bool DAOPTS();

inline constinit const struct DisplaySettings : SettingGroup {
  enum class To { Screen = 1, File };

  Setting<std::string> company{*this, "COMPANY NAME"};
  Setting<bool> colour{*this, "DISP COLOUR", true};
  Setting<To> destination{*this, "DISP DESTINA", To::Screen, AtOpening::Reset};
  Setting<int> left{*this, "DISP WI LEFT", 60};  // window borders: 1 to 120 from left to right,
  Setting<int> right{*this, "DISP WI RIGH", 120};
  Setting<int> bottom{*this, "DISP WI BOTT", 40};  // 1 to 100 from bottom to top
  Setting<int> top{*this, "DISP WI TOP", 100};
  Setting<int> device{*this, "DISP DEVICE"};  // code of a display
  // What is displayed, and how it came there: see the displays
  Setting<std::string> action{*this, "DISPLAY ACTION"};
  Setting<std::string> graph{*this, "DISPLAY GRAPHNAM", "GRAPH COMMON"};
  Setting<std::string> origin{*this, "DISPLAY ORIGIN"};
} displaySettings;

inline constinit const struct DrawingSettings : SettingGroup {
  enum class Characters { Hardware, Software };
  enum class Font { Simple, Grotesque, Roman, RomanItalic, RomanBold };
  enum class FontSize { Millimetres = 1, Relative };

  Setting<float> eyeX{*this, "DRAW EYE X", 0.6};  // from where views in space are seen
  Setting<float> eyeY{*this, "DRAW EYE Y", -1.0};
  Setting<float> eyeZ{*this, "DRAW EYE Z", 0.5};
  Setting<Characters> characters{*this, "DRAW CHARACT", Characters::Software};
  Setting<Font> font{*this, "DRAW FONT", Font::Simple};
  Setting<FontSize> fontSize{*this, "DRAW FONT SZ", FontSize::Relative};
  Setting<float> fontMillimetres{*this, "DRAW FONT MM", 2.0};  // width of a letter
  Setting<float> fontFactor{*this, "DRAW FONT FA", 1.0};
  Setting<bool> frame{*this, "DRAW FRAME", false};
  Setting<int> grid{*this, "DRAW GRID", 1};  // 0 none, 1 dotted, others: type of line
} drawingSettings;

// Blank folders and names of files mean those of the model, wherever it is copied or moved to.
inline constinit const struct FileSettings : SettingGroup {
  Setting<int> databaseUnit{*this, "FIL DBS UNIT"};
  Setting<int> dumpUnit{*this, "FIL DMP UNIT", 7};
  Setting<std::string> journalExtension{*this, "FIL JNL EXT", ".jnl"};
  Setting<int> journalUnit{*this, "FIL JNL UNIT", 9};
  Setting<std::string> plotPrefix{*this, "FIL PLO PRFX"};
  Setting<std::string> plotName{*this, "FIL PLO NAME"};
  Setting<std::string> printPrefix{*this, "FIL PRT PRFX"};
  Setting<std::string> printName{*this, "FIL PRT NAME"};
  // Number of the print file's device while one is in use
  Setting<int> printDevice{*this, "FIL PRT STAT", 0, AtOpening::Reset};
  Setting<int> printUnit{*this, "FIL PRT UNIT", 4};
  Setting<std::string> printExtension{*this, "FIL PRT EXT", ".lis"};
  Setting<std::string> resultsPrefix{*this, "FIL RIF PRFX"};  // results interface file
  Setting<std::string> resultsName{*this, "FIL RIF NAME", "R1"};
  Setting<std::string> resultsExtension{*this, "FIL RIF EXT", ".zun"};
} fileSettings;

inline constexpr std::array<int, 20> automaticTypes = [] {
  std::array<int, 20> types;
  types.fill(-1);
  return types;
}();

inline constinit const struct GraphSettings : SettingGroup {
  enum class Filling { Hollow = -1, Solid, Hatched };
  enum class Switch { Off = 1, On };
  enum class Direction { Horizontal = 1, Rotated };
  enum class LabelPlace { Outside = 1, Automatic, Inside };

  Setting<int> barOrder{*this, "GRA BAR 3D-O", 1};
  Setting<int> barAbscissa{*this, "GRA BAR ABSC", 1};
  Setting<int> barAnnotation{*this, "GRA BAR ANNO", 1};
  Setting<Filling> barFilling{*this, "GRA BAR FILL", Filling::Hollow};
  Setting<DoubleAndReal> barWidth{*this, "GRA BAR WIDT", 0.8};
  Setting<int> histogramColumns{*this, "GRA HIS COLU", 20};
  Setting<Filling> histogramFilling{*this, "GRA HIS FILL", Filling::Solid};
  // Of each of the lines 1 to 20: -1 automatic, 0 blank, 1 solid, 2 end point, 3 dotted, 4 dashed,
  // 5 dash dot
  Setting<int[]> lineTypes{*this, "GRA LIN L-TY", automaticTypes};
  Setting<bool> markers{*this, "GRA LIN MARK", true};
  Setting<DoubleAndReal> markerSize{*this, "GRA LIN M-SI", 2.0};
  // -1 automatic, 1 delta, 2 nabla, 3 plus, 4 cross, 5 square, 6 diamond, 8 star
  Setting<int[]> markerTypes{*this, "GRA LIN M-TY", automaticTypes};
  Setting<Filling> pieFilling{*this, "GRA PIE FILL", Filling::Solid};
  Setting<Switch> pieExplodes{*this, "GRA PIE EXPL", Switch::Off};  // this segment stands out:
  Setting<std::string> pieSegment{*this, "GRA PIE SEGM"};
  Setting<Switch> pieLabels{*this, "GRA PIE LAB VIS", Switch::On};
  Setting<Direction> pieLabelDirection{*this, "GRA PIE LAB ORI", Direction::Horizontal};
  Setting<Switch> pieLabelValues{*this, "GRA PIE LAB VAL", Switch::On};
  Setting<LabelPlace> pieLabelPlace{*this, "GRA PIE LAB POS", LabelPlace::Automatic};
} graphSettings;

struct AxisSettings : SettingGroup {
  enum class Numbers { General, Integer, Fixed, Exponential };
  enum class Scale { Linear = 1, Logarithmic };
  enum class Title { Default = 1, Specified };

  Setting<Numbers> numbers{*this, "GRA * DEC-FO", Numbers::General};
  Setting<bool> isFixed{*this, "GRA * FIX/FR", false};  // to these limits:
  Setting<Scale> scale{*this, "GRA * LOGLIN", Scale::Linear};
  Setting<DoubleAndReal> low{*this, "GRA * MIN", 0.0};
  Setting<DoubleAndReal> high{*this, "GRA * MAX", 1.0};
  Setting<Title> titleKind{*this, "GRA * TITLE", Title::Default};
  Setting<std::string> title{*this, "GRA * TITLE"};
};
inline constinit const AxisSettings xAxisSettings{{"X"}};
inline constinit const AxisSettings yAxisSettings{{"Y"}};
inline constinit const AxisSettings zAxisSettings{{"Z"}};

inline constinit const struct PlotterSettings : SettingGroup {
  enum class Page { Landscape = 1, Portrait };

  Setting<bool> colour{*this, "PLOT COLOUR", false};
  Setting<int> device{*this, "PLOT DEVICE"};        // code of a plot format
  Setting<int> pageSize{*this, "PLOT PAGE-SI", 4};  // 1 to 5: A1 to A5; 0 stands for A4 as well
  Setting<Page> page{*this, "PLOT ORIENT", Page::Portrait};
} plotterSettings;

inline constinit const struct PrintSettings : SettingGroup {
  enum class To { Screen = 1, File, SeparatedFile };
  enum class Page { Landscape = 1, Portrait, WideAndLong };

  Setting<int> numbers{*this, "PRINT DEC-FO", 1};
  Setting<To> destination{*this, "PRINT DESTIN", To::Screen, AtOpening::Reset};
  Setting<Page> page{*this, "PRINT ORIENT", Page::Portrait};
  Setting<int> screenLines{*this, "PRINT SCR-HE", 24, AtOpening::Reset};
  Setting<int> pageLines{*this, "PRINT PAG-HE", 60, AtOpening::Reset};
} printSettings;

inline constinit const struct ProgramSettings : SettingGroup {
  Setting<std::string> name{*this, "PROGRAM NAME"};
  Setting<std::string> system{*this, "SYSTEM NAME", "TALVO"};
  Setting<std::string> date{*this, "VERSION DATE"};
  Setting<std::string> version{*this, "VERSION ID"};
} programSettings;

inline constinit const struct TitleSettings : SettingGroup {
  Setting<std::string> ofProgram[4] = {{*this, "TITLE PROG 1", "", AtOpening::Reset},
                                       {*this, "TITLE PROG 2", "", AtOpening::Reset},
                                       {*this, "TITLE PROG 3", "", AtOpening::Reset},
                                       {*this, "TITLE PROG 4", "", AtOpening::Reset}};
  Setting<std::string> ofUser[4] = {{*this, "TITLE USER 1"},
                                    {*this, "TITLE USER 2"},
                                    {*this, "TITLE USER 3"},
                                    {*this, "TITLE USER 4"}};
} titleSettings;

// Whether an entry of the Set menu applies: -1 it does, 0 not yet.
inline constinit const struct SetMenuMarks : SettingGroup {
  Setting<int> company{*this, "VLD SET CMPNAM"};
  Setting<int> display{*this, "VLD SET DISPLAY"};
  Setting<int> drawing{*this, "VLD SET DRAWING"};
  Setting<int> bars{*this, "VLD SET GRA BAR"};
  Setting<int> histograms{*this, "VLD SET GRA HIS"};
  Setting<int> lines{*this, "VLD SET GRA LIN"};
  Setting<int> pies{*this, "VLD SET GRA PIE"};
  Setting<int> xAxis{*this, "VLD SET GRA X"};
  Setting<int> yAxis{*this, "VLD SET GRA Y"};
  Setting<int> zAxis{*this, "VLD SET GRA Z"};
  Setting<int> graph{*this, "VLD SET GRAPH"};
  Setting<int> plot{*this, "VLD SET PLOT"};
  Setting<int> print{*this, "VLD SET PRINT"};
  Setting<int> title{*this, "VLD SET TITLE"};
} setMenuMarks;

}  // namespace korvelt
