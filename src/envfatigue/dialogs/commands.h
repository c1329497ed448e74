// The commands that create, change, assign, print and delete the data of the sea and the SN curves.
#pragma once

#include <string_view>

#include "base/call_registry.h"

namespace korvelt {

// Files their callbacks.
void EFAPI();

// ---- What they are made of; each is the callback of one dialog

Answer EFCSNC(std::string_view action);  // "Create SN curve", "Change SN curve"
Answer EFASNT(std::string_view action);  // "SN curve thickness correction"
Answer EFDLSN(std::string_view action);  // "Delete SN curve"

Answer EFCWST(std::string_view action);  // "Create Wave Statistics", and changing them
Answer EFDLWS(std::string_view action);  // "Delete Wave Statistics"
Answer EFCWSF(std::string_view action);  // "Create Spreading Function", "Change Spreading Function"

Answer EFCEQS(std::string_view action);  // creates the spectrum of an earthquake
Answer EFCEQD(std::string_view action);  // creates the damping of an earthquake

Answer EFAWDP(std::string_view action);  // "Assign Probability" to a wave direction
Answer EFAWST(std::string_view action);  // "Assign Statistics" to a wave direction
Answer EFAWSS(std::string_view action);  // "Assign Wave Spectrum Shape" to sea states
Answer EFAWSF(std::string_view action);  // "Assign Spreading Function" to sea states
Answer EFAINW(std::string_view action);  // "Assign Individual Wave"

// Files the callbacks of transfer functions.
void fileTransferFunctionDialogs();

// Files the callbacks of displays.
void fileSeaDisplays();

}  // namespace korvelt
