// Which items apply at this moment. The application sets named states and flags; an item names
// those it needs in IfState, IfAppState and IfFlag. Callbacks do not come here: they leave their
// requests among the dialog values (XSSETF and its like), and activation/callback_exchange.h
// applies them. Code: conditions.cpp
#pragma once

#include <string_view>

#include "ui/items/item.h"

namespace korvelt {

// One state holds at a time. While it is "None" every IfState holds.
void QuSetState(std::string_view name);

// Any number of application states and flags can be set; case is ignored.
void QuAppStateSet(const Strings& names);
void QuAppStateClear(const Strings& names);
void QuAppFlagSet(const Strings& names);
void QuAppFlagClear(const Strings& names);
const Strings& applicationStates();
const Strings& applicationFlags();

bool QuStateHolds(const Item& item);
bool QuAppStateHolds(const Item& item);
bool QuAppFlagHolds(const Item& item);

// The flags and states that items of the description ask for in IfFlag and IfAppState: the named
// lists behind them must be known before the first menu is shown.
void ListCollectFlag(const Strings& flags);
const Strings& collectedFlags();
void forgetCollectedFlags();

// Command files may use items that are obsolete.
void offerObsoleteItems(bool offer);

// Whether the item applies: it is offered in menus, dialogs and line mode.
bool QuItemShown(const Item& item);

// Whether every alternative that the item belongs to is chosen, in its dialog.
bool isOnChosenPath(const Item& item);

// Whether a window has a place for the item. One that doesn't apply (QuItemShown) is greyed there.
bool QuItemEnabled(const Item& item);

// Whether the item applies and stands below the alternatives that are chosen.
bool QuItemEffective(const Item& item);

// Back to the state at the start of the program: state "None", flag "AlwaysActive".
void resetConditions();

}  // namespace korvelt
