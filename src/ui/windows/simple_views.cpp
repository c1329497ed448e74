// The items that are a single control: a text, a check box, lines of text.
#include <algorithm>

#include "base/text.h"
#include "ui/windows/actions.h"
#include "ui/windows/dialog_window.h"

namespace korvelt {
namespace {

class LabelView : public ItemView {
 public:
  using ItemView::ItemView;
  void refresh(Standing standing) override { showLabel(standing); }
};

class ToggleView : public ItemView {
 public:
  ToggleView(Item& shown, DialogWindow& in)
      : ItemView(shown, in),
        box_(in.add(ControlKind::Check, shown, [this](ControlEvent event) { handle(event); })) {
    if (const auto initial = shown.defaultInput()) shown.setValue(*initial);
    box_.setText(trimEnd(shown.name()));
  }

  void refresh(Standing standing) override {
    const int mark[] = {0};
    box_.select(std::span(mark, isOn() ? 1 : 0));
    window.showOnRow(box_, labelPositionOf(item), standing);
  }
  Strings contents() const override { return {box_.selected().empty() ? "" : "On"}; }
  void putBack(const Strings& mark) override { item.setValue(mark.front().empty() ? "Off" : "On"); }
  void focus() override { box_.focus(); }

 private:
  bool isOn() const { return item.value() == "On"; }

  void handle(ControlEvent event) {
    if (event != ControlEvent::Click) return;
    chooseAlternativeOf(item);
    item.setValue(isOn() ? "Off" : "On");
    act(item);
  }

  Control& box_;
};

class TextView : public ItemView {
 public:
  TextView(Item& shown, DialogWindow& in)
      : ItemView(shown, in),
        text_(in.add(ControlKind::Lines, shown, [this](ControlEvent event) { handle(event); })) {
    if (shown.values().empty()) shown.setValues(shown.defaultTexts);
  }

  void fetch() override {
    if (!isEdited_) return;
    item.setValues(known_ = linesOf(text_.text()));
    isEdited_ = false;
  }

  void forgetTyped() override { isEdited_ = wasShown_ = false; }

  void refresh(Standing standing) override {
    showLabel(standing);
    if (!wasShown_ || item.values() != known_) {
      known_ = item.values();
      std::string text;
      for (const std::string& line : known_) text += line + '\n';
      text_.setText(text);
      wasShown_ = true;
      isEdited_ = false;
    }
    const LayoutUnits& units = window.units();
    window.show(
        text_,
        boxAt(inputPositionOf(item),
              2 * controlMargin + units.scrollBar + item.width * units.charWidth,
              static_cast<int>(item.height * units.lineHeight * listRow) + 2 * controlMargin,
              units),
        standing);
  }
  Strings contents() const override { return {text_.text()}; }
  void putBack(const Strings& text) override {
    text_.setText(text.front());
    isEdited_ = true;
  }
  void focus() override { text_.focus(); }

 private:
  static Strings linesOf(std::string_view text) {
    Strings lines;
    while (!text.empty()) {
      const std::size_t end = std::min(text.find('\n'), text.size());
      lines.emplace_back(text.substr(0, end));
      text.remove_prefix(std::min(end + 1, text.size()));
    }
    return lines;
  }

  void handle(ControlEvent event) {
    if (event != ControlEvent::Change) return;
    isEdited_ = true;
    chooseAlternativeOf(item);
  }

  Control& text_;
  Strings known_;  // the lines that the item had last
  bool wasShown_ = false;
  bool isEdited_ = false;
};

}  // namespace

ViewPointer makeLabelView(Item& item, DialogWindow& window) {
  return std::make_unique<LabelView>(item, window);
}
ViewPointer makeToggleView(Item& item, DialogWindow& window) {
  return std::make_unique<ToggleView>(item, window);
}
ViewPointer makeTextView(Item& item, DialogWindow& window) {
  return std::make_unique<TextView>(item, window);
}

}  // namespace korvelt
