#include "ui/windows/button_text.h"

#include "base/text.h"
#include "ui/items/item_queries.h"

namespace korvelt {

std::string buttonText(const Item& button) {
  const Item* inside = button.firstChild();
  const Item* dialog = inside && isDialog(*inside) ? inside : button.jumpTarget;
  const std::string& label = CsIsBlank(button.name()) && dialog ? dialog->name() : button.name();
  return std::string(CsTrim(label)) + (dialog ? "..." : "");
}

}  // namespace korvelt
