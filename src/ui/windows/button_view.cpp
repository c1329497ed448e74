#include <algorithm>

#include "ui/windows/actions.h"
#include "ui/windows/button_text.h"
#include "ui/windows/dialog_window.h"
#include "ui/windows/icons.h"

namespace korvelt {
namespace {

class ButtonView : public ItemView {
 public:
  ButtonView(Item& shown, DialogWindow& in)
      : ItemView(shown, in),
        button_(in.add(
            ControlKind::Button, shown,
            [this](ControlEvent event) {
              if (event == ControlEvent::Click) press(item);
            },
            standsInFoot(shown) ? WindowPart::Foot : WindowPart::Inside)) {
    button_.setText(buttonText(shown));
    button_.setTip(shown.tip);
    const Picture* icon = shown.bitmap.empty() ? nullptr : iconNamed(shown.bitmap.front());
    if (icon) button_.setIcon(*icon);
    hasIcon_ = icon != nullptr;
  }

  void refresh(Standing standing) override {
    const LayoutUnits& units = window.units();
    isPressable_ = standing.isVisible && standing.isEnabled;
    if (standsInFoot(item)) return window.showInFoot(button_, standing);
    const ScreenBox needs = button_.needs();
    constexpr int padding = 10;
    const int textWidth = static_cast<int>(item.name().size()) * units.charWidth + padding;
    const int width = hasIcon_ ? needs.width : std::max(needs.width, textWidth);
    window.show(button_, boxOnRow(labelPositionOf(item), width, needs.height, units), standing);
  }
  void focus() override { button_.focus(); }
  Control* returnButton() override { return item.returnKey && isPressable_ ? &button_ : nullptr; }

 private:
  Control& button_;
  bool hasIcon_ = false;
  bool isPressable_ = false;
};

}  // namespace

ViewPointer makeButtonView(Item& item, DialogWindow& window) {
  return std::make_unique<ButtonView>(item, window);
}

}  // namespace korvelt
