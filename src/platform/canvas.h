// The place on a screen where pictures are shown.
#pragma once

#include <optional>

#include "platform/picture.h"

namespace korvelt {

class Canvas {
 public:
  virtual ~Canvas() = default;
  virtual void show(const Picture& picture) = 0;  // in place of the one before
  virtual double metres() = 0;                    // its shorter side

  // Waits for a click; nothing when it is cancelled. The last click that nobody waited for.
  virtual std::optional<PagePoint> locate() = 0;
  virtual std::optional<PagePoint> lastClick() = 0;
};

}  // namespace korvelt
