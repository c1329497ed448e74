#include "ui/windows/dialog_window.h"

#include <algorithm>
#include <utility>

#include "base/text.h"
#include "ui/items/conditions.h"
#include "ui/items/item_queries.h"
#include "ui/windows/actions.h"
#include "ui/windows/main_window.h"
#include "ui/windows/windows.h"

namespace korvelt {

DialogWindow::DialogWindow(Item& shown)
    : dialog(shown),
      window_(desktop().newWindow(&mainWindow().window())),
      units_(desktop().units()) {
  const std::string& title = shown.topLabel.empty() ? shown.name() : shown.topLabel;
  window_.setTitle(CsTrim(title));
  window_.onClose = [this] { close(false); };
  addViews(shown);
}

void DialogWindow::addViews(Item& parent) {
  for (const auto& child : parent.children()) {
    if (isDialog(*child)) continue;
    if (ViewPointer view = makeView(*child, *this)) views_.push_back(std::move(view));
    addViews(*child);
  }
}

void DialogWindow::open() {
  refresh();
  window_.show(true);
  window_.raise();
}

// What was typed and not accepted is dropped.
void DialogWindow::close(bool accepted) {
  wasAccepted_ = accepted;
  for (const ViewPointer& view : views_) view->forgetTyped();
  window_.show(false);
}

void DialogWindow::fetch() {
  for (const ViewPointer& view : views_) view->fetch();
}

bool DialogWindow::isComplete() {
  return std::ranges::all_of(views_, [](const ViewPointer& view) { return view->isComplete(); });
}

void DialogWindow::refresh() {
  shown_.clear();
  for (const ViewPointer& view : views_) view->refresh(standingOf(view->item));
  fit();
  useReturnKey(isReturnFree_);
}

void DialogWindow::fit() {
  int right = 0, bottom = 0;
  for (const Shown& each : shown_) {
    right = std::max(right, each.box.x + each.box.width);
    bottom = std::max(bottom, each.box.y + each.box.height);
  }
  const int width = right + units_.charWidth, height = bottom + units_.lineHeight / 2;
  if (width == size_.width && height == size_.height) return;

  ScreenBox box = window_.box();
  if (size_ == ScreenBox{}) {  // it opens
    const Position corner = dialog.screenPosition.value_or(Position{100, 100});
    box.x = static_cast<int>(corner.x);
    box.y = static_cast<int>(corner.y);
  }
  size_.width = box.width = width;
  size_.height = box.height = height;
  window_.place(box);
}

void DialogWindow::focusOnFault() {
  for (const ViewPointer& view : views_)
    if (QuItemEffective(view->item) && !view->item.whatIsMissing().empty()) return view->focus();
}

Control& DialogWindow::add(ControlKind kind, Item& helped,
                           std::function<void(ControlEvent)> handler) {
  Control& control = window_.add(kind);
  control.on = [&helped, handler = std::move(handler)](ControlEvent event) {
    if (event == ControlEvent::HelpKey)
      explain(helped);
    else if (handler)
      handler(event);
  };
  return control;
}

void DialogWindow::show(Control& control, ScreenBox box, Standing standing) {
  if (standing.isVisible) {
    if (control.box() != box) control.place(box);
    shown_.push_back({&control, box, standing.isEnabled});
  }
  control.show(standing.isVisible, standing.isEnabled);
}

void DialogWindow::showOnRow(Control& control, Position position, Standing standing) {
  const ScreenBox needs = control.needs();
  show(control, boxOnRow(position, needs.width, needs.height, units_), standing);
}

ItemView* DialogWindow::returnButton() const {
  const auto found =
      std::ranges::find_if(views_, [](const auto& view) { return view->returnButton(); });
  return found == views_.end() ? nullptr : found->get();
}

void DialogWindow::useReturnKey(bool forButton) {
  isReturnFree_ = forButton;
  ItemView* const button = forButton ? returnButton() : nullptr;
  window_.setDefault(button ? button->returnButton() : nullptr);
}

void DialogWindow::pressReturnButton() {
  if (ItemView* const button = returnButton()) press(button->item);
}

}  // namespace korvelt
