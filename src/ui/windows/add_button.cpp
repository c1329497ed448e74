#include "ui/windows/add_button.h"

#include <utility>

namespace korvelt {

Control& addButton(Window& window, std::string_view label, std::string_view tip,
                   std::function<void()> press) {
  Control& button = window.add(ControlKind::Button);
  button.setText(label);
  button.setTip(tip);
  button.on = [press = std::move(press)](ControlEvent event) {
    if (event == ControlEvent::Click) press();
  };
  return button;
}

}  // namespace korvelt
