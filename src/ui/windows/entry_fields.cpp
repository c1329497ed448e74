#include "ui/windows/entry_fields.h"

#include <algorithm>
#include <utility>

#include "base/text.h"
#include "ui/dialogs/message_output.h"
#include "ui/windows/actions.h"
#include "ui/windows/message_boxes.h"

namespace korvelt {

EntryFields::EntryFields(DialogWindow& in, Item& owner, std::function<void()> enter)
    : window_(in), enter_(std::move(enter)) {
  for (Item* item : owner.editors()) {
    const std::size_t place = fields_.size();
    Control* label = nullptr;
    if (!CsIsBlank(item->name())) {
      label = &in.add(ControlKind::Label, owner);
      label->setText(trimEnd(item->name()));
    }
    Control& control = in.add(ControlKind::Field, owner,
                              [this, place](ControlEvent event) { handle(place, event); });
    fields_.push_back({item, &control, label});
  }
}

void EntryFields::handle(std::size_t place, ControlEvent event) {
  if (event == ControlEvent::FocusIn) window_.useReturnKey(false);
  if (event == ControlEvent::FocusOut) window_.useReturnKey(true);
  if (event == ControlEvent::Change) chooseAlternativeOf(*fields_[place].item);
  if (event != ControlEvent::ReturnKey) return;
  if (place + 1 < fields_.size())
    fields_[place + 1].control->focus();
  else
    enter_();
}

std::optional<Strings> EntryFields::values() {
  const MessageBox problems(MessageBox::Content::Problems);
  Strings texts;
  for (const Entry& field : fields_) {
    field.item->takeTyped(field.control->text());
    const std::string fault = field.item->whatIsMissing();
    if (!fault.empty()) QuMsgEmit(MessageKind::Error, fault);
    if (!fault.empty() || CsIsBlank(field.item->value().value_or(""))) {
      field.control->focus();
      return std::nullopt;
    }
    texts.push_back(*field.item->value());
  }
  return texts;
}

void EntryFields::setValues(const Strings& texts) {
  for (std::size_t i = 0; i < fields_.size(); ++i) fields_[i].control->setText(texts[i]);
}

Position EntryFields::show(Position first, Standing standing) {
  std::size_t longest = 0;
  for (const Entry& field : fields_) longest = std::max(longest, field.item->name().size());
  const LayoutUnits& units = window_.units();
  Position row = first;
  for (const Entry& field : fields_) {
    if (field.label) window_.showOnRow(*field.label, row, standing);
    const Position place = longest == 0 ? row : moved(row, static_cast<double>(longest) + 3, 0);
    window_.show(*field.control,
                 boxOnRow(place, 2 * controlMargin + field.item->width * units.charWidth,
                          field.control->needs().height, units),
                 standing);
    row = moved(row, 0, 1);
  }
  return row;
}

}  // namespace korvelt
