// The dialogs of inspections, repairs and inspection plans.
#pragma once

namespace korvelt {

// File their callbacks, and the shortcuts of their lists.
void ISPAPI();
void IPLAPI();

}  // namespace korvelt
