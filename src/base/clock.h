// Time and date, local, as listings and records show them.
#pragma once

#include <string>
#include <string_view>

namespace korvelt {

// CPU time of this process in hundredths of a second, since an earlier reading when that is given.
int UTCPUT(int since = 0);

// The same for the time on the wall, in whole seconds x 100 since the first call.
int UTELAP(int since = 0);

std::string UTTIME();  // 09:07:03
std::string UTDATE();  // 05-MAR-2027
std::string UTDTRW();  // 20270305

// 20270305 becomes 05-MAR-2027.
std::string UTDCNV(std::string_view date);

}  // namespace korvelt
