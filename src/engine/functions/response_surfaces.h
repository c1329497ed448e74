#pragma once
#include "engine/functions/definition.h"
namespace korvelt {
SurfaceTerms PIGERT(int surface);
}
