// What the environment adds to the File menu of every program in windows.
// Code: file_menu.cpp
#pragma once

#include "ui/items/item.h"

namespace korvelt {

void addFileMenu(Item& menuBar);

}  // namespace korvelt
