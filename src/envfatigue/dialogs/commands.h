// The commands that create, change, assign, print and delete the data of the sea and the SN curves.
#pragma once

#include <string_view>

namespace korvelt {

// Files their callbacks.
void EFAPI();

// ---- What they are made of; each is the callback of one dialog

int EFCSNC(std::string_view action);  // "Create SN curve", "Change SN curve"
int EFASNT(std::string_view action);  // "SN curve thickness correction"
int EFDLSN(std::string_view action);  // "Delete SN curve"

int EFCWST(std::string_view action);  // "Create Wave Statistics", and changing them
int EFDLWS(std::string_view action);  // "Delete Wave Statistics"
int EFCWSF(std::string_view action);  // "Create Spreading Function", "Change Spreading Function"

int EFCEQS(std::string_view action);  // creates the spectrum of an earthquake
int EFCEQD(std::string_view action);  // creates the damping of an earthquake

int EFAWDP(std::string_view action);  // "Assign Probability" to a wave direction
int EFAWST(std::string_view action);  // "Assign Statistics" to a wave direction
int EFAWSS(std::string_view action);  // "Assign Wave Spectrum Shape" to sea states
int EFAWSF(std::string_view action);  // "Assign Spreading Function" to sea states
int EFAINW(std::string_view action);  // "Assign Individual Wave"

// Files the callbacks of transfer functions.
void fileTransferFunctionDialogs();

// Files the callbacks of displays.
void fileSeaDisplays();

}  // namespace korvelt
