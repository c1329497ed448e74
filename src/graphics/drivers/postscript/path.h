// Lines and areas on their way into the file. Lines that look alike are collected into one path,
// and its points are written as steps from one to the next, the last one first.
#pragma once

#include <span>
#include <vector>

#include "graphics/drivers/postscript/writer.h"
#include "platform/picture.h"

namespace korvelt {

class PostScriptPath {
 public:
  explicit PostScriptPath(PostScriptWriter& out) : out_(out) {}

  // How the following lines look: their width, and whether they are dots at their points.
  void setLook(double width, bool dots);

  // Points are in tenths of a device unit.
  struct Point {
    long long x, y;
  };
  void line(std::span<const Point> points);
  void area(std::span<const Point> corners);
  void openArea(std::span<const Point> corners);  // for who fills it

  // Draws what is collected. Before anything else is written, and before the look changes.
  void close();

 private:
  enum class Begin { Absolute, Relative, Continued, Area, AreaContinued };
  enum class Then { GoOn, Draw };

  void writeArea(std::span<const Point> corners, Then then);
  void write(Then then);
  void add(Point point);
  void widenShortLine();
  bool strokeIsDue() const { return written_ > pointsInOnePath || dots_; }

  static constexpr int pointsInOnePath = 500;

  PostScriptWriter& out_;
  std::vector<Point> points_;
  Begin begin_ = Begin::Absolute;
  Point last_{};
  int written_ = 0;  // points since the last stroke
  double width_ = 1.5;
  bool dots_ = false;
};

}  // namespace korvelt
