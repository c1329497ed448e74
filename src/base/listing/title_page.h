// The title page in front of a listing: which program this is and the run it was made in.
#pragma once

#include "base/banners.h"

namespace korvelt {

enum class TitlePage {
  None,
  Short,       // 79 columns, with the suite's name in large letters
  ShortSmall,  // without large letters
  Narrow,      // as Short, spaced out on a printer's page of its own
  NarrowSmall,
  Wide,   // 131 columns on a printer's page, with the program's name in large letters
  Usual,  // Wide in a batch run, otherwise Short
};

// Writes the title page to a unit; on the standard output unit it is shown as one message. The
// status is an I/O status. The banner's title has up to three lines, of 80, 80 and 95 characters.
[[nodiscard]] int UTTITL(int unit, const Banner& program, TitlePage form);

}  // namespace korvelt
