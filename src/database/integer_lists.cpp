#include "database/integer_lists.h"

#include "database/tables.h"

namespace korvelt {

namespace {

const Table lists("ILS");
const DynamicArray<int> listValues("ILS.IVC");

bool isList(int record) { return lists.exists() && DSRECX(record, lists); }

}  // namespace

void DEILDF() {
  if (lists.exists()) return;
  DSTAB("ILS", "List of integer values");
  DEDYFL("ILS.IVC", DynamicKind::Integers, "Integer vector");
}

int DEILSA(int& list, std::span<const int> values) {
  if (values.empty()) return 0;
  int target = list;
  if (!isList(target))
    if (const int status = DERECN(lists, target)) return status;
  const int status = append(target, listValues, values);
  if (status == 0)
    list = target;
  else if (target != list)
    DERECD(target);
  return status;
}

int DEILSN(int list) { return isList(list) ? DEDYNE(list, listValues) : 0; }

std::vector<int> DEILSG(int list, int first, int most) {
  const int there = DEILSN(list) - std::max(first, 1) + 1;
  if (there <= 0) return {};
  return get(list, listValues, first, most == toTheEnd ? toTheEnd : std::min(most, there));
}

void DEILSD(int list) {
  if (isList(list)) DERECD(list);
}

}  // namespace korvelt
