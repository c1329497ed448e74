#include "ui/windows/list_control.h"

#include <algorithm>
#include <utility>

#include "base/text_list.h"

namespace korvelt {

ListControl::ListControl(DialogWindow& in, Item& shown, ControlKind kind,
                         std::function<void(ControlEvent)> handler)
    : window_(in), item_(shown), control_(in.add(kind, shown, std::move(handler))) {}

void ListControl::setEntries(const Strings& entries) {
  if (entries == entries_) return;
  entries_ = entries;
  longest_ = CsArrMaxLen(entries);
  control_.setEntries(entries_);
}

Strings ListControl::chosen() const {
  Strings texts;
  for (const int place : control_.selected())
    texts.push_back(entries_[static_cast<std::size_t>(place)]);
  return texts;
}

void ListControl::select(const std::vector<int>& places) {
  if (control_.selected() != places) control_.select(places);
}

void ListControl::show(Position position, Standing standing) {
  constexpr int fewestColumns = 12;  // so that an empty list looks like one
  const LayoutUnits& units = window_.units();
  const int columns = item_.width > 0 ? item_.width : std::max(longest_, fewestColumns);
  window_.show(
      control_,
      boxAt(position, units.scrollBar + 2 * controlMargin + columns * units.charWidth + 2,
            static_cast<int>(item_.height * units.lineHeight * listRow) + 2 * controlMargin, units),
      standing);
}

}  // namespace korvelt
