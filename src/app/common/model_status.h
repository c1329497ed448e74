#pragma once

namespace korvelt {

// What an opened model was before: what a new one must hold is installed only there.
enum class ModelStatus { IsNew, IsOld };

}  // namespace korvelt
