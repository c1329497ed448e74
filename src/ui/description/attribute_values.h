// Gives an item an attribute as a description states it: checks names of lists and types, and says
// what is wrong with a value that the item refuses.
// Code: attribute_values.cpp
#pragma once

#include "ui/items/item.h"

namespace korvelt {

// Throws a DescriptionError when the item does not accept the attribute.
void QuAttrSet(Item& item, Attribute attribute, const AttributeValue& value);

}  // namespace korvelt
