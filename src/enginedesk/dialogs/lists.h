// The named lists of the engine's dialogs, such as "VarAll" and "EveSin". They follow the model by
// themselves: whoever makes, changes or deletes a variable or an event has them refreshed.
#pragma once

#include <string>
#include <vector>

namespace korvelt {

// Files CBLIST, which fills these lists, and lets them follow the model.
void fileEngineLists();

// To be called when other objects may be changed than before.
void forgetEngineLists();

// The families to which new variables can be fitted.
std::vector<std::string> fittedFamilies();

}  // namespace korvelt
