#include "base/value_buffers.h"

namespace korvelt {

int BfBufWrite(std::string_view) { return 0; }
int BfBufDump(std::string_view, bool) { return 0; }

}  // namespace korvelt
