// The program as a whole: its start and its end.
#pragma once

#include "base/banners.h"

namespace korvelt {

inline constexpr Banner programBanner{
    "KORVELT", "Probabilistic Fatigue Analysis", "2.2-05", "", "", " 6-OCT-2010"};

}  // namespace korvelt
