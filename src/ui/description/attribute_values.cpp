#include "ui/description/attribute_values.h"

#include "ui/activation/named_lists.h"
#include "ui/description/source.h"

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

// The value types that the words of a Type attribute name; a Matrix has one for each column.
std::vector<ValueType> valueTypes(const Item& item, const Strings& words) {
  if (words.size() > mostMatrixColumns)
    refuse(item, Attribute::Type,
           "Too many arguments to Type attribute. Max allowed: " +
               std::to_string(mostMatrixColumns) + "\n");
  std::vector<ValueType> types;
  std::string unknown;
  for (const std::string& word : words)
    if (const auto type = valueTypeNamed(word))
      types.push_back(*type);
    else
      unknown += "Illegal type specification: " + word + "\n";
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
