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

}  // namespace korvelt
