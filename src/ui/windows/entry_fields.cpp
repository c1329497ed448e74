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
    Control& label = in.add(ControlKind::Label, owner);
    Control& control = in.add(ControlKind::Field, owner,
                              [this, place](ControlEvent event) { handle(place, event); });
    fields_.push_back({item, &control, &label});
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
  const bool isBegun = !areBlank();
  Strings texts;
  for (const Entry& field : fields_) {
    field.item->takeTyped(field.control->text());
    std::string fault = field.item->whatIsMissing();
    const bool isBlank = CsIsBlank(field.item->value().value_or(""));
    if (fault.empty() && isBlank && isBegun)
      fault = std::string(CsTrim(field.item->name())) + ": The row needs a value here.\n";
    if (!fault.empty()) QuMsgEmit(MessageKind::Error, fault);
    if (!fault.empty() || isBlank) {
      field.control->focus();
      return std::nullopt;
    }
    texts.push_back(*field.item->value());
  }
  return texts;
}

Strings EntryFields::texts() const {
  Strings texts;
  for (const Entry& field : fields_) texts.emplace_back(CsTrim(field.control->text()));
  return texts;
}

Strings EntryFields::textsBehind(Strings rows) const {
  std::ranges::move(texts(), std::back_inserter(rows));
  return rows;
}

bool EntryFields::areBlank() const {
  return std::ranges::all_of(texts(), [](const std::string& text) { return text.empty(); });
}

void EntryFields::setValues(const Strings& texts) {
  for (std::size_t i = 0; i < fields_.size(); ++i) fields_[i].control->setText(texts[i]);
}

Position EntryFields::show(Position first, double column, Standing standing) {
  const LayoutUnits& units = window_.units();
  Position row = first;
  for (const Entry& field : fields_) {
    const bool isLabelled = standing.isVisible && !CsIsBlank(field.item->name());
    field.label->setText(trimEnd(field.item->name()));
    window_.showOnRow(*field.label, row, {isLabelled, standing.isEnabled});
    window_.show(*field.control,
                 boxOnRow({static_cast<float>(column), row.y},
                          2 * controlMargin + field.item->width * units.charWidth,
                          field.control->needs().height, units),
                 standing);
    row = moved(row, 0, 1);
  }
  return row;
}

}  // namespace korvelt
