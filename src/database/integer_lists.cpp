#include "database/integer_lists.h"

namespace korvelt {

namespace {

constinit const struct : TableDefinition {
  DynamicArray<int> values{*this, "IVC", "Integer vector"};
} lists{{"ILS", "List of integer values"}};

bool isList(int record) { return lists.exists() && DSRECX(record, lists); }

}  // namespace

void DEILDF() {
  if (lists.exists()) return;
  lists.define();
}

Status DEILSA(int& list, std::span<const int> values) {
  if (values.empty()) return Status::Ok;
  int target = list;
  if (!isList(target))
    if (DERECN(lists, target) != Status::Ok) return Status::Failed;
  const Status status = append(target, lists.values, values);
  if (status == Status::Ok)
    list = target;
  else if (target != list)
    DERECD(target);
  return status;
}

int DEILSN(int list) { return isList(list) ? DEDYNE(list, lists.values) : 0; }

std::vector<int> DEILSG(int list, int first, int most) {
  const int there = DEILSN(list) - std::max(first, 1) + 1;
  if (there <= 0) return {};
  return get(list, lists.values, first, most == toTheEnd ? toTheEnd : std::min(most, there));
}

void DEILSD(int list) {
  if (isList(list)) DERECD(list);
}

}  // namespace korvelt
