// The place on a screen where pictures are shown.
#pragma once

#include <optional>

#include "platform/picture.h"

namespace korvelt {

// Leads from a point that was marked to the pointer, while the user looks for the next one.
struct RubberBand {
  enum class Shape { Line, Box } shape;
  PagePoint from;
};

class Canvas {
 public:
  virtual ~Canvas() = default;
  virtual void show(const Picture& picture) = 0;  // in place of the one before
  virtual double metres() = 0;                    // its shorter side

  // Waits for a click; nothing when it is cancelled. The last click that nobody waited for.
  virtual std::optional<PagePoint> locate(const std::optional<RubberBand>& band) = 0;
  virtual std::optional<PagePoint> lastClick() = 0;
};

}  // namespace korvelt
