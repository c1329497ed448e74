#include "ui/windows/layout.h"

#include <algorithm>

#include "ui/items/conditions.h"
#include "ui/items/item_queries.h"

namespace korvelt {
namespace {

constexpr Position firstPlace{1, 1};

// The buttons of a row stand side by side; the gap leaves room for a wide font.
Position placeInRow(const Item& button, Position row) {
  constexpr int gap = 3;
  float columns = 0;
  for (const Item* each = button.parent()->firstChild(); each != &button;
       each = each->nextSibling())
    if (each->type == ItemType::PushButton && !each->labelPosition)
      columns += static_cast<float>(static_cast<int>(each->name().size()) + gap);
  return moved(row, columns, 0);
}

int placeAmongRadioButtons(const Item& button) {
  int place = 0;
  for (const Item* each = button.parent()->firstChild(); each != &button;
       each = each->nextSibling())
    ++place;
  return place;
}

}  // namespace

Standing standingOf(const Item& item) {
  Standing standing{true, true};
  for (const Item* each = &item; each && !isDialog(*each); each = each->parent()) {
    standing.isVisible &= QuItemEnabled(*each);
    standing.isEnabled &= QuItemShown(*each);
  }
  return standing;
}

bool standsInFoot(const Item& item) {
  if (item.type != ItemType::PushButton || item.labelPosition || !item.parent()) return false;
  const ItemType parent = item.parent()->type;
  return parent == ItemType::FinalButtons || parent == ItemType::OptionButton ||
         isDialog(*item.parent());
}

Position labelPositionOf(const Item& item) {
  if (item.labelPosition) return *item.labelPosition;
  const Item* parent = item.parent();
  if (!parent) return firstPlace;
  switch (parent->type) {
    case ItemType::RadioBox:
      return moved(inputPositionOf(*parent), 0, 0.95 * placeAmongRadioButtons(item) - 0.1);
    case ItemType::RadioButton:  // beside the button
      return moved(labelPositionOf(*parent), 2, 1);
    case ItemType::Selection:
      if (item.type == ItemType::PushButton) return placeInRow(item, inputPositionOf(*parent));
      return firstPlace;
    default:
      return firstPlace;
  }
}

Position inputPositionOf(const Item& item) {
  if (item.inputPosition) return *item.inputPosition;
  const Position label = labelPositionOf(item);
  const auto labelColumns = static_cast<double>(item.name().size());
  switch (item.type) {
    case ItemType::RadioBox:
      return moved(label, 2, 1);
    case ItemType::OptionMenu:
      return moved(label, labelColumns, 0);
    case ItemType::InputField:
      return moved(label, labelColumns + 3, 0);
    case ItemType::Selection:
      return moved(label, 0, 1);
    default:  // texts and lists stand below their label
      return moved(label, 0, item.noLabel || item.name().empty() ? 0 : 0.85);
  }
}

ScreenBox boxAt(Position position, int width, int height, const LayoutUnits& units) {
  return {std::max(1, static_cast<int>(position.x * static_cast<float>(units.charWidth))),
          std::max(1, static_cast<int>(position.y * static_cast<float>(units.lineHeight))), width,
          height};
}

ScreenBox boxOnRow(Position position, int width, int height, const LayoutUnits& units) {
  ScreenBox box = boxAt(position, width, height, units);
  box.y += (units.lineHeight - height) / 2;
  return box;
}

}  // namespace korvelt
