#include "ui/items/attributes.h"

#include <array>
#include <map>
#include <set>

#include "ui/items/conditions.h"
#include "ui/items/item.h"

namespace korvelt {
namespace {

constexpr std::size_t attributeCount = static_cast<std::size_t>(Attribute::Width) + 1;

// Where an attribute is kept. The type of the member is also the type of the value it takes.
using Member = std::variant<std::monostate, bool ItemAttributes::*, int ItemAttributes::*,
                            std::string ItemAttributes::*, Strings ItemAttributes::*,
                            std::optional<Position> ItemAttributes::*,
                            std::vector<Interval> ItemAttributes::*>;

struct AttributeRow {
  std::string_view name;
  Member member;
};

// In the order of the attributes.
const std::array<AttributeRow, attributeCount> rows{{
    {"Accel", &ItemAttributes::accel},
    {"Action", &ItemAttributes::action},
    {"ActTxt", &ItemAttributes::actionText},
    {"AppDef", &ItemAttributes::appDef},
    {"Bitmap", &ItemAttributes::bitmap},
    {"Bounds", &ItemAttributes::bounds},
    {"CbkAcc", &ItemAttributes::acceptCallback},
    {"CbkEch", &ItemAttributes::echoCallback},
    {"CbkFil", &ItemAttributes::fillCallback},
    {"CbkHlp", &ItemAttributes::helpCallback},
    {"CbkPck", &ItemAttributes::pickCallback},
    {"CbkUpd", &ItemAttributes::updateCallback},
    {"Default", &ItemAttributes::defaultTexts},
    {"Delete", &ItemAttributes::closes},
    {"Exit", &ItemAttributes::exits},
    {"Filter", &ItemAttributes::filter},
    {"Graphics", &ItemAttributes::graphics},
    {"Height", &ItemAttributes::height},
    {"HelpKey", &ItemAttributes::helpKey},
    {"Ident", &ItemAttributes::ident},
    {"IfAppState", &ItemAttributes::ifAppState},
    {"IfFlag", &ItemAttributes::ifFlag},
    {"IfState", &ItemAttributes::ifState},
    {"Init", &ItemAttributes::init},
    {"Interrupt", &ItemAttributes::interrupt},
    {"JnlNewline", &ItemAttributes::journalNewline},
    {"JnlReplace", &ItemAttributes::journalReplace},
    {"LastAsDef", &ItemAttributes::lastAsDef},
    {"Length", &ItemAttributes::length},
    {"Line", &ItemAttributes::line},
    {"List", &ItemAttributes::list},
    {"Loop", &ItemAttributes::loop},
    {"NoLabel", &ItemAttributes::noLabel},
    {"NoLog", &ItemAttributes::noLog},
    {"NotFromList", &ItemAttributes::notFromList},
    {"Obsolete", &ItemAttributes::obsolete},
    {"PosGlob", &ItemAttributes::screenPosition},
    {"PosInp", &ItemAttributes::inputPosition},
    {"PosLab", &ItemAttributes::labelPosition},
    {"Prompt", &ItemAttributes::prompt},
    {"Return", &ItemAttributes::returnKey},
    {"Select", &ItemAttributes::select},
    {"SetState", &ItemAttributes::setState},
    {"Tip", &ItemAttributes::tip},
    {"TopLabel", &ItemAttributes::topLabel},
    {"Transient", &ItemAttributes::transient},
    {"Transparent", &ItemAttributes::transparent},
    {"Type", {}},
    {"UpdateList", &ItemAttributes::updateLists},
    {"UpperCase", &ItemAttributes::upperCase},
    {"Validate", &ItemAttributes::validate},
    {"Width", &ItemAttributes::width},
}};

bool accepts(ItemType type, Attribute attribute) {
  using enum Attribute;
  static const std::map<ItemType, std::set<Attribute>> accepted{
      {ItemType::AttDialogBox,
       {ActTxt, CbkHlp, CbkUpd, Default, IfAppState, IfFlag, IfState, Init, JnlNewline, Loop,
        Prompt, Select}},
      {ItemType::DefineList, {ActTxt, CbkFil, Ident, IfFlag, Type}},
      {ItemType::DialogBox,
       {Accel,     ActTxt,     CbkHlp,    CbkUpd,     Default,  Graphics,   HelpKey,
        Ident,     IfAppState, IfFlag,    IfState,    Init,     JnlNewline, JnlReplace,
        LastAsDef, Line,       Loop,      NoLog,      Obsolete, PosGlob,    Prompt,
        Select,    TopLabel,   Transient, UpdateList, Validate}},
      {ItemType::FinalButtons,
       {Action, ActTxt, CbkAcc, CbkHlp, CbkUpd, HelpKey, Ident, IfAppState, IfFlag, IfState, Init,
        Interrupt, PosInp, PosLab, UpdateList, Validate}},
      {ItemType::InputField,
       {ActTxt,    AppDef,     Bounds,      CbkAcc,     CbkEch, CbkHlp,  CbkPck, CbkUpd,
        Default,   HelpKey,    Ident,       IfAppState, IfFlag, IfState, Init,   JnlNewline,
        LastAsDef, Length,     NotFromList, PosInp,     PosLab, Prompt,  Select, TopLabel,
        Type,      UpdateList, UpperCase,   Validate,   Width}},
      {ItemType::Label,
       {ActTxt, AppDef, Bitmap, CbkHlp, Default, HelpKey, Ident, IfAppState, IfFlag, IfState,
        JnlNewline, LastAsDef, Line, PosLab, Select, Validate}},
      {ItemType::ListBox,
       {ActTxt,  AppDef,     CbkAcc,     CbkEch,   CbkFil,  CbkHlp,     CbkPck, CbkUpd,
        Default, Filter,     Height,     HelpKey,  Ident,   IfAppState, IfFlag, IfState,
        Init,    JnlNewline, LastAsDef,  List,     NoLabel, PosInp,     PosLab, Prompt,
        Return,  Type,       UpdateList, Validate, Width}},
      {ItemType::Matrix, {Action,  ActTxt, AppDef,     Bounds, CbkAcc,  CbkHlp,     Default, Height,
                          HelpKey, Ident,  IfAppState, IfFlag, IfState, JnlNewline, Length,  List,
                          NoLabel, PosInp, PosLab,     Prompt, Type,    Validate,   Width}},
      {ItemType::MenuBar, {ActTxt, CbkUpd, HelpKey, Prompt, SetState}},
      {ItemType::MenuButton,
       {Accel,      ActTxt, Bitmap,     CbkAcc,   CbkHlp,   Exit,       Graphics,
        HelpKey,    Ident,  IfAppState, IfFlag,   IfState,  Interrupt,  JnlNewline,
        JnlReplace, Line,   NoLog,      Obsolete, SetState, UpdateList, Validate}},
      {ItemType::MListBox,
       {Action,  ActTxt,  AppDef, CbkAcc,     CbkFil, CbkHlp,   CbkUpd, Default,    Filter,
        Height,  HelpKey, Ident,  IfAppState, IfFlag, IfState,  Init,   JnlNewline, List,
        NoLabel, PosInp,  PosLab, Prompt,     Type,   Validate, Width}},
      {ItemType::OptionButton,
       {ActTxt, CbkAcc, CbkHlp, CbkUpd, Default, Delete, HelpKey, Ident, IfAppState, IfFlag,
        IfState, Init, Interrupt, JnlNewline, Loop, Select, Transparent, UpdateList, Validate}},
      {ItemType::OptionMenu,
       {ActTxt, AppDef, CbkHlp, Default, HelpKey, Ident, IfAppState, IfFlag, IfState, JnlNewline,
        LastAsDef, Loop, PosInp, PosLab, Prompt, Validate}},
      {ItemType::PFListBox,
       {ActTxt, AppDef,     Bounds, CbkFil,  CbkHlp,     Default, Height,  HelpKey,
        Ident,  IfAppState, IfFlag, IfState, JnlNewline, Length,  NoLabel, PosInp,
        PosLab, Prompt,     Select, Type,    Validate,   Width}},
      {ItemType::PullDown,
       {ActTxt, CbkUpd, Default, Graphics, HelpKey, Ident, IfAppState, IfFlag, IfState, JnlNewline,
        JnlReplace, LastAsDef, Line, Loop, Obsolete, Prompt, Validate}},
      {ItemType::PushButton,
       {Accel,      ActTxt,     Bitmap, CbkAcc,     CbkHlp,   CbkUpd,  Delete, Exit,
        Graphics,   HelpKey,    Ident,  IfAppState, IfFlag,   IfState, Init,   Interrupt,
        JnlNewline, JnlReplace, Line,   NoLog,      Obsolete, PosLab,  Prompt, Return,
        Select,     SetState,   Tip,    UpdateList, Validate}},
      {ItemType::RadioBox,
       {ActTxt, AppDef, CbkHlp, Default, HelpKey, Ident, IfAppState, IfFlag, IfState, JnlNewline,
        LastAsDef, Loop, PosInp, PosLab, Prompt, Validate}},
      {ItemType::RadioButton,
       {ActTxt, CbkAcc, CbkHlp, CbkUpd, Default, HelpKey, Ident, IfAppState, IfFlag, IfState, Init,
        JnlNewline, Loop, Prompt, Select, Transparent, UpdateList, Validate}},
      {ItemType::Selection,
       {Action, ActTxt, CbkAcc, CbkHlp, CbkUpd, HelpKey, Ident, IfAppState, IfFlag, IfState, Init,
        JnlNewline, Line, NoLog, PosInp, PosLab, Prompt, Validate}},
      {ItemType::Separator, {IfAppState, IfFlag, IfState, PosLab, Validate}},
      {ItemType::TalvoDbs, {ActTxt, CbkAcc, CbkUpd, UpperCase}},
      {ItemType::TalvoJnl, {ActTxt, CbkAcc, CbkUpd, UpperCase}},
      {ItemType::TextEdit, {ActTxt,     AppDef, CbkHlp,  Default,   Height,     HelpKey,   Ident,
                            IfAppState, IfFlag, IfState, Init,      JnlNewline, LastAsDef, Length,
                            PosInp,     PosLab, Prompt,  UpperCase, Validate,   Width}},
      {ItemType::ToggleButton,
       {ActTxt, AppDef, CbkAcc, CbkHlp, CbkUpd, Default, HelpKey, Ident, IfAppState, IfFlag,
        IfState, Init, JnlNewline, PosLab, Prompt, UpdateList, Validate}},
      {ItemType::ToolBar, {Ident, IfAppState, IfFlag, IfState}},
  };
  const auto entry = accepted.find(type);
  return entry != accepted.end() && entry->second.contains(attribute);
}

template <class T>
bool store(const AttributeValue& value, T& place) {
  const T* given = std::get_if<T>(&value);
  if (given) place = *given;
  return given != nullptr;
}

bool store(const AttributeValue& value, std::optional<Position>& place) {
  const Position* given = std::get_if<Position>(&value);
  if (given) place = *given;
  return given != nullptr;
}

}  // namespace

std::string_view QuAttrName(Attribute attribute) {
  return rows[static_cast<std::size_t>(attribute)].name;
}

bool QuMenuItemSetAttrib(Item& item, Attribute attribute, const AttributeValue& value) {
  return accepts(item.type, attribute) && item.setAttribute(attribute, value);
}

bool Item::setAttribute(Attribute attribute, const AttributeValue& given) {
  if (attribute == Attribute::Type) {
    if (const auto* types = std::get_if<std::vector<ValueType>>(&given)) {
      columnTypes = *types;
      valueType = types->front();
      return true;
    }
    return store(given, filePatterns);
  }
  if (attribute == Attribute::IfFlag || attribute == Attribute::IfAppState)
    ListCollectFlag(std::get<Strings>(given));
  return std::visit(
      [&](auto member) {
        if constexpr (std::is_same_v<decltype(member), std::monostate>)
          return false;
        else
          return store(given, this->*member);
      },
      rows[static_cast<std::size_t>(attribute)].member);
}

}  // namespace korvelt
