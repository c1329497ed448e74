#pragma once

#include <span>
#include <vector>

#include "database/dynamic_arrays.h"

namespace korvelt {

// Lists of integers that are records of their own, for results that a model shall keep:
//
//   int list = noRecord;
//   if (DEILSA(list, DENILS("P*", "FAP*")) != Status::Ok) return Status::Failed;
//   for (const int name : DEILSG(list)) ...
//   DEILSD(list);

// Defines their table where the current directory lacks it.
void DEILDF();

// Adds values at the end. A list that doesn't exist yet is created; nothing is done for no values.
Status DEILSA(int& list, std::span<const int> values);

// How many values a list has, and the values themselves, as many as there are from `first` on. What
// is no list counts as an empty one.
int DEILSN(int list);
std::vector<int> DEILSG(int list, int first = 1, int most = toTheEnd);

// Deletes a list, and does nothing when there is none.
void DEILSD(int list);

}  // namespace korvelt
