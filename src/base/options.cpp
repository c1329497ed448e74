#include "base/options.h"

namespace korvelt {

int UTOPTT(std::string_view, std::string&) { return 1; }
int UTOPTI(std::string_view, int&) { return 1; }
int UTOPTR(std::string_view, double&) { return 1; }
bool UtOptGiven(std::string_view) { return false; }
void UtOptSetInt(std::string_view, int) {}
int UtCmdLine(std::string_view, std::string_view) { return 0; }
int UtReadArgFile(std::string_view) { return -1; }
std::string commandLineText(std::span<const char* const>) { return ""; }

}  // namespace korvelt
