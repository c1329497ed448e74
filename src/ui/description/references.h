// The references of a description that wait for their block. A block "Name: { ... }" is written
// once and placed wherever RefCopy names it; RefJump makes a button open the one that is placed
// first. Both must stand before the block. Code: references.cpp
#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "ui/items/root.h"

namespace korvelt {

class References {
 public:
  // A block is wanted below `parent`, behind its present children. A DialogBox gets a button of its
  // own when `parent` is none that can open it.
  void addCopy(ItemType type, const std::string& label, Item& parent, int line);

  // The block's dialog is what `button` opens.
  void addJump(ItemType type, const std::string& label, Item& button, int line);

  // An attribute for the copy that the last addCopy asks for.
  void addAttribute(Attribute attribute, AttributeValue value);

  // Where the block with this name is built: the item below which its first reference wants it.
  Item& beginBlock(const std::string& label);

  // Puts the finished block, whose first item is `built`, into the place of every reference to it.
  void endBlock(const std::string& label, Item& built);

  // Takes out what waits for blocks that never came, with the buttons that would open them: a menu
  // entry appears only when its dialog exists. Returns a line for each.
  std::string removeUnresolved();

 private:
  struct Reference {
    bool isCopy;
    ItemType type;
    std::string label;
    Item* owner;        // a copy: the item below which it goes; a jump: the button
    Item* placeholder;  // stands in the copy's place
    int line;
    std::vector<std::pair<Attribute, AttributeValue>> attributes;
  };

  std::vector<Reference> take(const std::string& label, bool copies);
  void place(const Reference& reference, Item& item);
  Item& copyWithChildren(const Item& item, Item& parent);

  std::vector<Reference> waiting_;
};

// The item below which a dialog may stand: `parent` itself when it is a button, else a new button.
Item& dialogButton(Item& parent);

}  // namespace korvelt
