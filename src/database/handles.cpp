#include "database/handles.h"

#include "database/errors.h"
#include "database/schema.h"

namespace korvelt {

const TableLayout* Table::find() const {
  const Schema& schema = currentSchema();
  if (stamp_ != schema.stamp) {
    layout_ = schema.findTable(name_);
    stamp_ = schema.stamp;
  }
  return layout_;
}

bool Table::exists() const { return find() != nullptr; }

Table::operator int() const {
  const TableLayout* table = find();
  if (!table) DSERRO(-37, name_.text(), {0});
  return table->number;
}

const FieldLayout* FieldHandle::findAnew() const {
  const Schema& schema = currentSchema();
  layout_ = schema.findField(name_);
  stamp_ = schema.stamp;
  return layout_;
}

bool FieldHandle::exists() const { return find() != nullptr; }

void FieldHandle::reportMissing() const { DSERRO(-42, name_.text(), {0}); }

}  // namespace korvelt
