#include "ui/description/attribute_values.h"

#include "base/text.h"
#include "ui/description/source.h"
#include "ui/items/named_lists.h"

namespace korvelt {
namespace {

std::string kindOf(const Item& item) {
  return std::string(describedName(item.type, item.valueType));
}

// Refuses a value; `why` are whole lines.
[[noreturn]] void refuse(const Item& item, Attribute attribute, const std::string& why) {
  throw DescriptionError{why + "Error in the argument for the " +
                         std::string(QuAttrName(attribute)) + " attribute in " + kindOf(item) +
                         " declaration"};
}

void checkLists(const Item& item, Attribute attribute, const Strings& idents) {
  std::string missing;
  for (const std::string& ident : idents)
    if (!ListFind(ident)) missing += "There is no List with Ident: " + ident + "\n";
  if (!missing.empty()) refuse(item, attribute, missing);
}

// The value types that the words of a Type attribute name; a Matrix has one for each column, and
// columns without one hold texts.
std::vector<ValueType> valueTypes(const Item& item, const Strings& words) {
  constexpr std::size_t mostColumns = 10;
  if (words.size() > mostColumns)
    refuse(
        item, Attribute::Type,
        "Too many arguments to Type attribute. Max allowed: " + std::to_string(mostColumns) + "\n");
  std::vector<ValueType> types(mostColumns, ValueType::Text);
  std::string unknown;
  for (std::size_t i = 0; i < words.size(); ++i) {
    int type = static_cast<int>(ValueType::Text);
    while (type > 0 && !CsEqualNc(words[i], QuValueTypeName(static_cast<ValueType>(type)))) --type;
    if (type == 0)
      unknown += "Illegal type specification: " + words[i] + "\n";
    else
      types[i] = static_cast<ValueType>(type);
  }
  if (!unknown.empty()) refuse(item, Attribute::Type, unknown);
  return types;
}

}  // namespace

void QuAttrSet(Item& item, Attribute attribute, const AttributeValue& value) {
  AttributeValue given = value;
  switch (attribute) {
    case Attribute::List:
    case Attribute::NotFromList:
    case Attribute::UpdateList:
      checkLists(item, attribute, std::get<Strings>(value));
      break;
    case Attribute::Type:
      // A file name field keeps the words: they are patterns of file names.
      if (item.type != ItemType::InputField)
        given = valueTypes(item, std::get<Strings>(value));
      else if (item.valueType != ValueType::Filename)
        valueTypes(item, std::get<Strings>(value));
      break;
    default:
      break;
  }
  if (!QuMenuItemSetAttrib(item, attribute, given))
    throw DescriptionError{"The " + std::string(QuAttrName(attribute)) +
                           " attribute cannot be used with " + kindOf(item)};
}

}  // namespace korvelt
