// Where the items of a dialog stand. A description gives places in columns and rows of text; only
// their size depends on the fonts of the desktop, so a dialog looks the same everywhere.
// Code: layout.cpp
#pragma once

#include "platform/desktop.h"
#include "ui/items/item.h"

namespace korvelt {

// How an item stands in its dialog. One that belongs to an alternative that isn't chosen is hidden;
// one that doesn't apply now, because a list is empty, is greyed.
struct Standing {
  bool isVisible = false;
  bool isEnabled = false;
};
Standing standingOf(const Item& item);

// Around the text of a field or list, and inside the edge of a dialog.
inline constexpr int controlMargin = 3;
// In a list, as a share of the row of a dialog.
inline constexpr double listRow = 0.6;

// A button that has no place of its own stands at the foot of its dialog, beside "OK" and "Cancel".
bool standsInFoot(const Item& item);

// The place of the item's label, and that of the field, list ... which the label belongs to.
Position labelPositionOf(const Item& item);
Position inputPositionOf(const Item& item);

inline Position moved(Position from, double columns, double rows) {
  return {static_cast<float>(from.x + columns), static_cast<float>(from.y + rows)};
}

// A box whose corner is at the position; one in the middle of the position's row.
ScreenBox boxAt(Position position, int width, int height, const LayoutUnits& units);
ScreenBox boxOnRow(Position position, int width, int height, const LayoutUnits& units);

}  // namespace korvelt
