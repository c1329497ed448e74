#include "ui/description/keywords.h"

#include <algorithm>

#include "base/text.h"

namespace korvelt {
namespace {

constexpr DescriptionWord attribute(std::string_view text, WordClass kind, Attribute which) {
  return {text, kind, ItemType::Root, ValueType::Text, which};
}

// Sorted by text.
constexpr DescriptionWord words[] = {
    attribute("Accel", WordClass::TextAttribute, Attribute::Accel),
    attribute("ActTxt", WordClass::TextAttribute, Attribute::ActTxt),
    attribute("Action", WordClass::ListAttribute, Attribute::Action),
    attribute("AppDef", WordClass::FlagAttribute, Attribute::AppDef),
    {"AttDialogBox", WordClass::Item, ItemType::AttDialogBox},
    attribute("Bitmap", WordClass::ListAttribute, Attribute::Bitmap),
    attribute("Bounds", WordClass::IntervalAttribute, Attribute::Bounds),
    attribute("CbkAcc", WordClass::CallbackAttribute, Attribute::CbkAcc),
    attribute("CbkEch", WordClass::CallbackAttribute, Attribute::CbkEch),
    attribute("CbkFil", WordClass::CallbackAttribute, Attribute::CbkFil),
    attribute("CbkHlp", WordClass::CallbackAttribute, Attribute::CbkHlp),
    attribute("CbkPck", WordClass::CallbackAttribute, Attribute::CbkPck),
    attribute("CbkUpd", WordClass::CallbackAttribute, Attribute::CbkUpd),
    attribute("Default", WordClass::ListAttribute, Attribute::Default),
    {"DefineList", WordClass::DefineList},
    attribute("Delete", WordClass::FlagAttribute, Attribute::Delete),
    {"DialogBox", WordClass::Item, ItemType::DialogBox},
    {"Dirname", WordClass::Item, ItemType::InputField, ValueType::Dirname},
    {"Double", WordClass::Item, ItemType::InputField, ValueType::Double},
    attribute("Exit", WordClass::FlagAttribute, Attribute::Exit),
    {"Filename", WordClass::Item, ItemType::InputField, ValueType::Filename},
    attribute("Filter", WordClass::FlagAttribute, Attribute::Filter),
    {"FinalButtons", WordClass::Item, ItemType::FinalButtons},
    {"FixedMenu", WordClass::Item, ItemType::FixedMenu},
    attribute("Graphics", WordClass::FlagAttribute, Attribute::Graphics),
    attribute("Height", WordClass::IntegerAttribute, Attribute::Height),
    attribute("HelpKey", WordClass::ListAttribute, Attribute::HelpKey),
    attribute("Ident", WordClass::ListAttribute, Attribute::Ident),
    attribute("IfAppState", WordClass::ListAttribute, Attribute::IfAppState),
    attribute("IfFlag", WordClass::ListAttribute, Attribute::IfFlag),
    attribute("IfState", WordClass::ListAttribute, Attribute::IfState),
    attribute("Init", WordClass::FlagAttribute, Attribute::Init),
    {"Integer", WordClass::Item, ItemType::InputField, ValueType::Integer},
    attribute("Interrupt", WordClass::TextAttribute, Attribute::Interrupt),
    attribute("JnlNewline", WordClass::FlagAttribute, Attribute::JnlNewline),
    attribute("JnlReplace", WordClass::ListAttribute, Attribute::JnlReplace),
    {"Label", WordClass::Item, ItemType::Label},
    attribute("LastAsDef", WordClass::FlagAttribute, Attribute::LastAsDef),
    attribute("Length", WordClass::IntegerAttribute, Attribute::Length),
    attribute("Line", WordClass::FlagAttribute, Attribute::Line),
    attribute("List", WordClass::ListAttribute, Attribute::List),
    {"ListBox", WordClass::Item, ItemType::ListBox},
    attribute("Loop", WordClass::TextAttribute, Attribute::Loop),
    {"MListBox", WordClass::Item, ItemType::MListBox},
    {"Matrix", WordClass::Item, ItemType::Matrix},
    {"MenuBar", WordClass::MenuBar},
    {"MenuButton", WordClass::Item, ItemType::MenuButton},
    {"Name", WordClass::Item, ItemType::InputField, ValueType::Name},
    attribute("NoLabel", WordClass::FlagAttribute, Attribute::NoLabel),
    attribute("Nolog", WordClass::FlagAttribute, Attribute::NoLog),
    attribute("NotFromList", WordClass::ListAttribute, Attribute::NotFromList),
    attribute("Obsolete", WordClass::FlagAttribute, Attribute::Obsolete),
    {"OptionButton", WordClass::Item, ItemType::OptionButton},
    {"OptionMenu", WordClass::Item, ItemType::OptionMenu},
    {"PFListBox", WordClass::Item, ItemType::PFListBox},
    {"PopUp", WordClass::PopUp},
    attribute("PosGlob", WordClass::PositionAttribute, Attribute::PosGlob),
    attribute("PosInp", WordClass::PositionAttribute, Attribute::PosInp),
    attribute("PosLab", WordClass::PositionAttribute, Attribute::PosLab),
    attribute("Prompt", WordClass::ListAttribute, Attribute::Prompt),
    {"PullDownMenu", WordClass::Item, ItemType::PullDown},
    {"PushButton", WordClass::Item, ItemType::PushButton},
    {"RadioBox", WordClass::Item, ItemType::RadioBox},
    {"RadioButton", WordClass::Item, ItemType::RadioButton},
    {"Real", WordClass::Item, ItemType::InputField, ValueType::Real},
    {"RefCopy", WordClass::RefCopy},
    {"RefJump", WordClass::RefJump},
    attribute("Return", WordClass::FlagAttribute, Attribute::Return),
    attribute("Select", WordClass::FlagAttribute, Attribute::Select),
    {"Selection", WordClass::Item, ItemType::Selection},
    {"Separator", WordClass::Item, ItemType::Separator},
    attribute("SetState", WordClass::TextAttribute, Attribute::SetState),
    {"Slider", WordClass::Item, ItemType::Slider},
    {"TalvoDbs", WordClass::Startup, ItemType::TalvoDbs},
    {"TalvoJnl", WordClass::Startup, ItemType::TalvoJnl},
    {"Text", WordClass::Item, ItemType::InputField, ValueType::Text},
    {"TextEdit", WordClass::Item, ItemType::TextEdit},
    attribute("Tip", WordClass::TextAttribute, Attribute::Tip),
    {"ToggleButton", WordClass::Item, ItemType::ToggleButton},
    {"ToolBar", WordClass::ToolBar},
    attribute("TopLabel", WordClass::TextAttribute, Attribute::TopLabel),
    attribute("Transient", WordClass::FlagAttribute, Attribute::Transient),
    attribute("Transparent", WordClass::FlagAttribute, Attribute::Transparent),
    attribute("Type", WordClass::ListAttribute, Attribute::Type),
    attribute("UpdateList", WordClass::ListAttribute, Attribute::UpdateList),
    attribute("UpperCase", WordClass::FlagAttribute, Attribute::UpperCase),
    attribute("Validate", WordClass::FlagAttribute, Attribute::Validate),
    attribute("Width", WordClass::IntegerAttribute, Attribute::Width),
};
static_assert(std::is_sorted(std::begin(words), std::end(words),
                             [](const auto& a, const auto& b) { return a.text < b.text; }));

}  // namespace

const DescriptionWord* QuDescKeyword(std::string_view text) {
  const auto* word = std::lower_bound(std::begin(words), std::end(words), text,
                                      [](const auto& a, std::string_view b) { return a.text < b; });
  return word != std::end(words) && word->text == text ? word : nullptr;
}

const DescriptionWord* keywordInOtherCase(std::string_view text) {
  const auto* word = std::find_if(std::begin(words), std::end(words),
                                  [&](const auto& each) { return CsEqualNc(each.text, text); });
  return word != std::end(words) ? word : nullptr;
}

}  // namespace korvelt
