// Arrays that a caller needs for a while, such as the buffer of a copy.
#pragma once

#include <vector>

#include "database/file_layout.h"

namespace korvelt {

// Gives the area room for at least `count` numbers, in whole pages, and keeps those it has.
template <class Number>
void DSWKAL(std::vector<Number>& area, int count) {
  constexpr int inPage = pageBytes / sizeof(Number);
  area.resize(size_t{inPage} * ((count + inPage - 1) / inPage));
}

// Gives the memory back.
template <class Number>
void DSWKDA(std::vector<Number>& area) {
  std::vector<Number>().swap(area);
}

}  // namespace korvelt
