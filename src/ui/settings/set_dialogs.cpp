#include "ui/settings/set_dialogs.h"

#include <string>
#include <vector>

#include "base/call_registry.h"
#include "base/hooks.h"
#include "base/messages.h"
#include "base/text_list.h"
#include "database/settings.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/settings/setting_items.h"
#include "ui/settings/special_dialogs.h"

namespace korvelt {
namespace {

// ---- Graphics devices: the setting holds a code, the item shows a name

using Devices = GraphicsDevices Hooks::*;

template <Devices devices>
int showDevice(std::string_view ident, std::string_view key) {
  if (XSTEST(Inquiry::Ident, ident)) XSPTXT(ident, (hooks().*devices).nameOf(DAGEIC(key)));
  return 0;
}

// The device becomes the standard one too. A device that this program doesn't know may stay.
template <Devices devices>
int storeDevice(std::string_view ident, std::string_view key) {
  constexpr int notInList = 3;
  if (!XSTEST(Inquiry::Ident, ident)) return 0;
  std::string name;
  if (const int status = XSGTXT(ident, name); status != 0) return notInList;
  GraphicsDevices& known = hooks().*devices;
  const GraphicsDevice* device = known.find(name);
  if (!device) return name == known.nameOf(DAGEIC(key)) ? 0 : notInList;
  known.standard = device->code;
  DACHIC(key, device->code);
  return 0;
}

template <Devices devices>
constexpr SettingBridge deviceItem{showDevice<devices>, storeDevice<devices>};

struct DeviceList {
  std::string_view action;
  std::string_view ident;
  std::string_view key;
  Devices devices;
};
constexpr DeviceList deviceLists[] = {
    {"Set+Dis+Dev+Fil", "Devic", "DISP DEVICE", &Hooks::displays},
    {"Set+Plo+For+Fil", "Form", "PLOT DEVICE", &Hooks::hardcopies},
};

void fill(const DeviceList& list) {
  const GraphicsDevices& devices = hooks().*list.devices;
  std::vector<std::string> names;
  for (const GraphicsDevice& device : devices.list) names.push_back(device.name);
  CsLstAddU(names, devices.nameOf(DAGEIC(list.key)), Case::Ignore);  // one that isn't known
  XSPTVC(list.ident, names);
}

// ---- Which item shows which setting

constexpr SettingChoice fillings[] = {{"Hollow", -1}, {"Solid", 0}, {"Hatched", 1}};

const SettingItem companyName[] = {{"Name", "COMPANY NAME", textItem}};

const SettingItem titles[] = {{"Line1", "TITLE USER 1", textItem},
                              {"Line2", "TITLE USER 2", textItem},
                              {"Line3", "TITLE USER 3", textItem},
                              {"Line4", "TITLE USER 4", textItem}};

constexpr SettingChoice displayDestinations[] = {{"Screen", 1}, {"File", 2}};
const SettingItem display[] = {{"Colour", "DISP COLOUR", toggleItem},
                               {"Dest", "DISP DESTINA", displayDestinations},
                               {"Devic", "DISP DEVICE", deviceItem<&Hooks::displays>},
                               {"Left", "DISP WI LEFT", integerItem},
                               {"Right", "DISP WI RIGH", integerItem},
                               {"Bottom", "DISP WI BOTT", integerItem},
                               {"Top", "DISP WI TOP", integerItem}};

// Borders that leave no window would only be told by the next display.
int storeDisplayOptions() {
  int left = 0, right = 0, bottom = 0, top = 0;
  const bool isGiven = XSGINT("Left", left) == 0 && XSGINT("Right", right) == 0 &&
                       XSGINT("Bottom", bottom) == 0 && XSGINT("Top", top) == 0;
  if (!isGiven || (left < right && bottom < top)) return storeSettings(display);
  say(4, {"The left border must be less than the right one,", "and the bottom less than the top."});
  return 1;
}

constexpr SettingChoice characters[] = {{"Hardware", 0}, {"Software", 1}};
constexpr SettingChoice fonts[] = {
    {"Simple", 0}, {"Grotesque", 1}, {"Roman Normal", 2}, {"Roman Italic", 3}, {"Roman Bold", 4}};
constexpr SettingChoice fontSizes[] = {{"Absolute", 1}, {"Relative", 2}};
const SettingItem drawing[] = {{"Grid", "DRAW GRID", toggleItem},
                               {"Frame", "DRAW FRAME", toggleItem},
                               {"Char", "DRAW CHARACT", characters},
                               {"Font", "DRAW FONT", fonts},
                               {"Size", "DRAW FONT SZ", fontSizes},
                               {"Smm", "DRAW FONT MM", realItem, {"DRAW FONT SZ", 1}},
                               {"Sfa", "DRAW FONT FA", realItem, {"DRAW FONT SZ", 2}}};

constexpr SettingChoice pageSizes[] = {{"A1", 1}, {"A2", 2}, {"A3", 3},
                                       {"A4", 4}, {"A5", 5}, {"A4", 0}};
const SettingItem plot[] = {{"Colour", "PLOT COLOUR", toggleItem},
                            {"Form", "PLOT DEVICE", deviceItem<&Hooks::hardcopies>},
                            {"Page", "PLOT PAGE-SI", pageSizes},
                            {"Prfx", "FIL PLO PRFX", textItem},
                            {"Name", "FIL PLO NAME", textItem}};

const SettingItem histogram[] = {{"Col", "GRA HIS COLU", integerItem},
                                 {"Fill", "GRA HIS FILL", fillings}};

constexpr SettingChoice explosions[] = {{"Off", 1}, {"Segment Name", 2}};
constexpr SettingChoice visibilities[] = {{"Hide", 1}, {"Show", 2}};
constexpr SettingChoice directions[] = {{"Horizontal", 1}, {"Rotated", 2}};
constexpr SettingChoice labelValues[] = {{"Off", 1}, {"On", 2}};
constexpr SettingChoice labelPositions[] = {{"Outside", 1}, {"Automatic", 2}, {"Inside", 3}};
const SettingItem pieChart[] = {{"Fill", "GRA PIE FILL", fillings},
                                {"Expl", "GRA PIE EXPL", explosions},
                                {"SegNam", "GRA PIE SEGM", textItem, {"GRA PIE EXPL", 2}},
                                {"LabVis", "GRA PIE LAB VIS", visibilities},
                                {"LabOri", "GRA PIE LAB ORI", directions},
                                {"LabVal", "GRA PIE LAB VAL", labelValues},
                                {"LabPos", "GRA PIE LAB POS", labelPositions}};

constexpr SettingChoice limits[] = {{"Free", 0}, {"Fixed", 1}};
constexpr SettingChoice spacings[] = {{"Linear", 1}, {"Logarithmic", 2}};
constexpr SettingChoice axisTitles[] = {{"Default", 1}, {"Specified", 2}};
constexpr SettingChoice numberFormats[] = {
    {"General", 0}, {"Integer", 1}, {"Fixed", 2}, {"Exponential", 3}};
std::vector<SettingItem> axis(const std::string& letter) {
  const std::string start = "GRA " + letter;
  return {{"Limit", start + " FIX/FR", limits},
          {letter + "min", start + " MIN", doubleAndRealItem, {start + " FIX/FR", 1}},
          {letter + "max", start + " MAX", doubleAndRealItem, {start + " FIX/FR", 1}},
          {"Spac", start + " LOGLIN", spacings},
          {"TitTyp", start + " TITLE", axisTitles},
          {"Title", start + " TITLE", textItem, {start + " TITLE", 2}},
          {"Format", start + " DEC-FO", numberFormats}};
}
const std::vector<SettingItem> xAxis = axis("X"), yAxis = axis("Y"), zAxis = axis("Z");

// ---- The dialogs, by the beginning of their action texts

struct Dialog {
  std::string_view action;
  std::string_view routine;  // names the dialog in messages
  std::span<const SettingItem> items;
  int (*show)() = nullptr;  // for dialogs that do more than their items say
  int (*store)() = nullptr;
};
const Dialog dialogs[] = {
    {"Set+Cmp", "DACSTX", companyName},
    {"Set+Dis", "DACSDI", display, nullptr, storeDisplayOptions},
    {"Set+Dra", "DACSDR", drawing},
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
  std::string_view key;
};
constexpr MenuEntry menuEntries[] = {
    {"Set+Upd", "CmpNam", "VLD SET CMPNAM"},    {"Set+Upd", "Disp", "VLD SET DISPLAY"},
    {"Set+Upd", "Draw", "VLD SET DRAWING"},     {"Set+Upd", "Graph", "VLD SET GRAPH"},
    {"Set+Upd", "Plot", "VLD SET PLOT"},        {"Set+Upd", "Print", "VLD SET PRINT"},
    {"Set+Upd", "Title", "VLD SET TITLE"},      {"Set+Gra+Upd", "Hist", "VLD SET GRA HIS"},
    {"Set+Gra+Upd", "Line", "VLD SET GRA LIN"}, {"Set+Gra+Upd", "Pie", "VLD SET GRA PIE"},
    {"Set+Gra+Upd", "XAxis", "VLD SET GRA X"},  {"Set+Gra+Upd", "YAxis", "VLD SET GRA Y"},
    {"Set+Gra+Upd", "ZAxis", "VLD SET GRA Z"},
};

bool isMenu(std::string_view action) { return action == "Set+Upd" || action == "Set+Gra+Upd"; }

void markEntries(std::string_view menuAction) {
  for (const MenuEntry& entry : menuEntries)
    if (entry.menuAction == menuAction && XSTEST(Inquiry::Ident, entry.ident))
      XSPVAL(entry.ident, DAGEIC(entry.key));
}

void reportIllegal(std::string_view routine, std::string_view action) {
  MSGPUT("Callback to S/R " + std::string(routine) + " is illegal. Action code:");
  MSGPUT(action);
  MSGUSE(5);
}

}  // namespace

int DACSET(std::string_view action) {
  if (isMenu(action)) {
    markEntries(action);
    return 0;
  }
  for (const DeviceList& list : deviceLists) {
    if (action != list.action) continue;
    fill(list);
    return 0;
  }
  for (const Dialog& dialog : dialogs) {
    if (!action.starts_with(dialog.action)) continue;
    const std::string_view event = action.substr(dialog.action.size());
    if (event == "+Upd") return dialog.show ? dialog.show() : showSettings(dialog.items);
    if (event == "+Acc") return dialog.store ? dialog.store() : storeSettings(dialog.items);
    reportIllegal(dialog.routine, action);
    return 0;
  }
  reportIllegal("DACSET", action);
  return 1;
}

void DAREGC() { CbRegister("DACSET", DACSET); }

}  // namespace korvelt
