#include "engine/functions/response_surfaces.h"
namespace korvelt {
SurfaceTerms PIGERT(int) { return {}; }
}  // namespace korvelt
