#include "ui/settings/set_dialogs.h"

#include <array>
#include <string>
#include <vector>

#include "base/call_registry.h"
#include "base/hooks.h"
#include "base/messages.h"
#include "base/text_list.h"
#include "database/standard_settings.h"
#include "ui/dialogs/dialog_callback.h"
#include "ui/settings/setting_items.h"
#include "ui/settings/special_dialogs.h"

namespace korvelt {
namespace {

// ---- Graphics devices: the setting holds a code, the item shows a name

using Devices = GraphicsDevices Hooks::*;

template <Devices devices>
void showDevice(std::string_view ident, std::string_view key) {
  if (XSTEST(Inquiry::Ident, ident)) XSPTXT(ident, (hooks().*devices).nameOf(DAGEIC(key)));
}

// The device becomes the standard one too. A device that this program doesn't know may stay.
template <Devices devices>
Status storeDevice(std::string_view ident, std::string_view key) {
  if (!XSTEST(Inquiry::Ident, ident)) return Status::Ok;
  std::string name;
  if (!XSGTXT(ident, name)) return Status::Failed;
  GraphicsDevices& known = hooks().*devices;
  const GraphicsDevice* device = known.find(name);
  if (!device) return name == known.nameOf(DAGEIC(key)) ? Status::Ok : Status::Failed;
  known.standard = device->code;
  DACHIC(key, device->code);
  return Status::Ok;
}

template <Devices devices>
constexpr SettingBridge deviceItem{showDevice<devices>, storeDevice<devices>};

struct DeviceList {
  std::string_view action;
  std::string_view ident;
  const Setting<int>& setting;
  Devices devices;
};
constexpr DeviceList deviceLists[] = {
    {"Set+Dis+Dev+Fil", "Devic", displaySettings.device, &Hooks::displays},
    {"Set+Plo+For+Fil", "Form", plotterSettings.device, &Hooks::hardcopies},
};

void fill(const DeviceList& list) {
  const GraphicsDevices& devices = hooks().*list.devices;
  std::vector<std::string> names;
  for (const GraphicsDevice& device : devices.list) names.push_back(device.name);
  CsLstAddU(names, devices.nameOf(get(list.setting)), Case::Ignore);  // one that isn't known
  XSPTVC(list.ident, names);
}

// ---- Which item shows which setting

using Filling = GraphSettings::Filling;
constexpr SettingChoice fillings[] = {
    {"Hollow", Filling::Hollow}, {"Solid", Filling::Solid}, {"Hatched", Filling::Hatched}};

const SettingItem companyName[] = {{"Name", displaySettings.company}};

const SettingItem titles[] = {{"Line1", titleSettings.ofUser[0]},
                              {"Line2", titleSettings.ofUser[1]},
                              {"Line3", titleSettings.ofUser[2]},
                              {"Line4", titleSettings.ofUser[3]}};

constexpr SettingChoice displayDestinations[] = {{"Screen", DisplaySettings::To::Screen},
                                                 {"File", DisplaySettings::To::File}};
const SettingItem display[] = {{"Colour", displaySettings.colour},
                               {"Dest", displaySettings.destination, displayDestinations},
                               {"Devic", displaySettings.device, deviceItem<&Hooks::displays>},
                               {"Left", displaySettings.left},
                               {"Right", displaySettings.right},
                               {"Bottom", displaySettings.bottom},
                               {"Top", displaySettings.top}};

std::array<int, 4> borders() {
  return {get(displaySettings.left), get(displaySettings.right), get(displaySettings.bottom),
          get(displaySettings.top)};
}

// Borders that leave no window would only be told by the next display.
Status storeDisplayOptions() {
  int left = 0, right = 0, bottom = 0, top = 0;
  const bool isGiven = XSGINT("Left", left) && XSGINT("Right", right) && XSGINT("Bottom", bottom) &&
                       XSGINT("Top", top);
  if (isGiven && !(left < right && bottom < top)) {
    say(Level::Error,
        {"The left border must be less than the right one,", "and the bottom less than the top."});
    return Status::Failed;
  }
  const auto before = borders();
  const Status status = storeSettings(display);
  if (status == Status::Ok && borders() != before)
    say(Level::Note, "The borders change nothing: pictures stand in the main window.");
  return status;
}

using Characters = DrawingSettings::Characters;
using Font = DrawingSettings::Font;
using FontSize = DrawingSettings::FontSize;
constexpr SettingChoice characters[] = {{"Hardware", Characters::Hardware},
                                        {"Software", Characters::Software}};
constexpr SettingChoice fonts[] = {{"Simple", Font::Simple},
                                   {"Grotesque", Font::Grotesque},
                                   {"Roman Normal", Font::Roman},
                                   {"Roman Italic", Font::RomanItalic},
                                   {"Roman Bold", Font::RomanBold}};
constexpr SettingChoice fontSizes[] = {{"Absolute", FontSize::Millimetres},
                                       {"Relative", FontSize::Relative}};
const SettingItem drawing[] = {
    {"Grid", drawingSettings.grid, toggleItem},
    {"Frame", drawingSettings.frame},
    {"Char", drawingSettings.characters, characters},
    {"Font", drawingSettings.font, fonts},
    {"Size", drawingSettings.fontSize, fontSizes},
    {"Smm", drawingSettings.fontMillimetres, {drawingSettings.fontSize, FontSize::Millimetres}},
    {"Sfa", drawingSettings.fontFactor, {drawingSettings.fontSize, FontSize::Relative}}};

Status storeDrawingOptions() {
  const auto frame = get(drawingSettings.frame);
  const auto characterType = get(drawingSettings.characters);
  const Status status = storeSettings(drawing);
  const bool isChanged =
      get(drawingSettings.frame) != frame || get(drawingSettings.characters) != characterType;
  if (status == Status::Ok && isChanged)
    say(Level::Note, "Frame and character type change nothing in pictures.");
  return status;
}

constexpr SettingChoice pageSizes[] = {{"A1", 1}, {"A2", 2}, {"A3", 3},
                                       {"A4", 4}, {"A5", 5}, {"A4", 0}};
const SettingItem plot[] = {{"Colour", plotterSettings.colour},
                            {"Form", plotterSettings.device, deviceItem<&Hooks::hardcopies>},
                            {"Page", plotterSettings.pageSize, pageSizes},
                            {"Prfx", fileSettings.plotPrefix},
                            {"Name", fileSettings.plotName}};

const SettingItem histogram[] = {{"Col", graphSettings.histogramColumns},
                                 {"Fill", graphSettings.histogramFilling, fillings}};

using Switch = GraphSettings::Switch;
using Direction = GraphSettings::Direction;
using LabelPlace = GraphSettings::LabelPlace;
constexpr SettingChoice explosions[] = {{"Off", Switch::Off}, {"Segment Name", Switch::On}};
constexpr SettingChoice visibilities[] = {{"Hide", Switch::Off}, {"Show", Switch::On}};
constexpr SettingChoice directions[] = {{"Horizontal", Direction::Horizontal},
                                        {"Rotated", Direction::Rotated}};
constexpr SettingChoice labelValues[] = {{"Off", Switch::Off}, {"On", Switch::On}};
constexpr SettingChoice labelPositions[] = {{"Outside", LabelPlace::Outside},
                                            {"Automatic", LabelPlace::Automatic},
                                            {"Inside", LabelPlace::Inside}};
const SettingItem pieChart[] = {
    {"Fill", graphSettings.pieFilling, fillings},
    {"Expl", graphSettings.pieExplodes, explosions},
    {"SegNam", graphSettings.pieSegment, {graphSettings.pieExplodes, Switch::On}},
    {"LabVis", graphSettings.pieLabels, visibilities},
    {"LabOri", graphSettings.pieLabelDirection, directions},
    {"LabVal", graphSettings.pieLabelValues, labelValues},
    {"LabPos", graphSettings.pieLabelPlace, labelPositions}};

using Numbers = AxisSettings::Numbers;
constexpr SettingChoice limits[] = {{"Free", false}, {"Fixed", true}};
constexpr SettingChoice spacings[] = {{"Linear", AxisSettings::Scale::Linear},
                                      {"Logarithmic", AxisSettings::Scale::Logarithmic}};
constexpr SettingChoice axisTitles[] = {{"Default", AxisSettings::Title::Default},
                                        {"Specified", AxisSettings::Title::Specified}};
constexpr SettingChoice numberFormats[] = {{"General", Numbers::General},
                                           {"Integer", Numbers::Integer},
                                           {"Fixed", Numbers::Fixed},
                                           {"Exponential", Numbers::Exponential}};
std::vector<SettingItem> axis(const std::string& letter, const AxisSettings& settings) {
  return {{"Limit", settings.isFixed, limits},
          {letter + "min", settings.low, {settings.isFixed, true}},
          {letter + "max", settings.high, {settings.isFixed, true}},
          {"Spac", settings.scale, spacings},
          {"TitTyp", settings.titleKind, axisTitles},
          {"Title", settings.title, {settings.titleKind, AxisSettings::Title::Specified}},
          {"Format", settings.numbers, numberFormats}};
}
const std::vector<SettingItem> xAxis = axis("X", xAxisSettings), yAxis = axis("Y", yAxisSettings),
                               zAxis = axis("Z", zAxisSettings);

// ---- The dialogs, by the beginning of their action texts

struct Dialog {
  std::string_view action;
  std::string_view routine;  // names the dialog in messages
  std::span<const SettingItem> items;
  Status (*show)() = nullptr;  // for dialogs that do more than their items say
  Status (*store)() = nullptr;
};
const Dialog dialogs[] = {
    {"Set+Cmp", "DACSTX", companyName},
    {"Set+Dis", "DACSDI", display, nullptr, storeDisplayOptions},
    {"Set+Dra", "DACSDR", drawing, nullptr, storeDrawingOptions},
    {"Set+Gra+His", "DACSGH", histogram},
    {"Set+Gra+LOp", "DACSGL", {}, showLineOptions, storeLineOptions},
    {"Set+Gra+Pie", "DACSGP", pieChart},
    {"Set+Gra+Xax", "DACSGX", xAxis},
    {"Set+Gra+Yax", "DACSGY", yAxis},
    {"Set+Gra+Zax", "DACSGZ", zAxis},
    {"Set+Plo", "DACSPL", plot},
    {"Set+Pri", "DACSPR", {}, showPrintOptions, storePrintOptions},
    {"Set+Tit", "DACSTX", titles},
};

// ---- The entries of the menus: whether they apply is a setting as well

struct MenuEntry {
  std::string_view menuAction;
  std::string_view ident;
  const Setting<int>& mark;
};
constexpr MenuEntry menuEntries[] = {
    {"Set+Upd", "CmpNam", setMenuMarks.company},  {"Set+Upd", "Disp", setMenuMarks.display},
    {"Set+Upd", "Draw", setMenuMarks.drawing},    {"Set+Upd", "Graph", setMenuMarks.graph},
    {"Set+Upd", "Plot", setMenuMarks.plot},       {"Set+Upd", "Print", setMenuMarks.print},
    {"Set+Upd", "Title", setMenuMarks.title},     {"Set+Gra+Upd", "Hist", setMenuMarks.histograms},
    {"Set+Gra+Upd", "Line", setMenuMarks.lines},  {"Set+Gra+Upd", "Pie", setMenuMarks.pies},
    {"Set+Gra+Upd", "XAxis", setMenuMarks.xAxis}, {"Set+Gra+Upd", "YAxis", setMenuMarks.yAxis},
    {"Set+Gra+Upd", "ZAxis", setMenuMarks.zAxis},
};

bool isMenu(std::string_view action) { return action == "Set+Upd" || action == "Set+Gra+Upd"; }

void markEntries(std::string_view menuAction) {
  for (const MenuEntry& entry : menuEntries)
    if (entry.menuAction == menuAction && XSTEST(Inquiry::Ident, entry.ident))
      XSPVAL(entry.ident, get(entry.mark));
}

void reportIllegal(std::string_view routine, std::string_view action) {
  say(Level::SevereError,
      {"Callback to S/R " + std::string(routine) + " is illegal. Action code:", action});
}

}  // namespace

Answer DACSET(std::string_view action) {
  if (isMenu(action)) {
    markEntries(action);
    return Answer::Done;
  }
  for (const DeviceList& list : deviceLists) {
    if (action != list.action) continue;
    fill(list);
    return Answer::Done;
  }
  for (const Dialog& dialog : dialogs) {
    if (!action.starts_with(dialog.action)) continue;
    const std::string_view event = action.substr(dialog.action.size());
    Status status = Status::Ok;
    if (event == "+Upd")
      status = dialog.show ? dialog.show() : showSettings(dialog.items);
    else if (event == "+Acc")
      status = dialog.store ? dialog.store() : storeSettings(dialog.items);
    else
      reportIllegal(dialog.routine, action);
    return status == Status::Ok ? Answer::Done : Answer::Refused;
  }
  reportIllegal("DACSET", action);
  return Answer::Refused;
}

void DAREGC() { CbRegister("DACSET", DACSET); }

}  // namespace korvelt
