#include "graphics/drivers/postscript/path.h"

#include <cmath>

namespace korvelt {
namespace {

constexpr std::size_t pointsInOnePiece = 100;  // the stack of an interpreter is limited

}  // namespace

void PostScriptPath::setLook(double width, bool dots) {
  width_ = width;
  dots_ = dots;
}

void PostScriptPath::line(std::span<const Point> points) {
  if (points_.size() < 2) {
    begin_ = Begin::Absolute;
  } else {
    const bool stroke = strokeIsDue();
    write(stroke ? Then::Draw : Then::GoOn);
    begin_ = stroke ? Begin::Absolute : Begin::Relative;
  }
  points_.clear();
  for (const Point& point : points) add(point);
}

void PostScriptPath::area(std::span<const Point> corners) { writeArea(corners, Then::Draw); }
void PostScriptPath::openArea(std::span<const Point> corners) { writeArea(corners, Then::GoOn); }

void PostScriptPath::writeArea(std::span<const Point> corners, Then then) {
  close();
  begin_ = Begin::Area;
  for (const Point& corner : corners) add(corner);
  if (points_.size() > 2 || begin_ == Begin::AreaContinued) write(then);
  points_.clear();
  written_ = 0;
}

void PostScriptPath::close() {
  if (points_.size() > 1) write(Then::Draw);
  points_.clear();
}

void PostScriptPath::add(Point point) {
  if (points_.size() == pointsInOnePiece) {
    const Point joint = points_.back();
    const bool isArea = begin_ == Begin::Area || begin_ == Begin::AreaContinued;
    const bool stroke = !isArea && strokeIsDue();
    write(stroke ? Then::Draw : Then::GoOn);
    begin_ = isArea ? Begin::AreaContinued : stroke ? Begin::Absolute : Begin::Continued;
    points_.push_back(joint);
  }
  points_.push_back(point);
}

// A dot or a dash that is shorter than the line is wide would not be seen: its ends are square.
void PostScriptPath::widenShortLine() {
  Point &a = points_[0], &b = points_[1];
  const auto dx = static_cast<double>(b.x - a.x), dy = static_cast<double>(b.y - a.y);
  const double length = std::hypot(dx, dy) / 10;
  if (length == 0) {
    a.x -= static_cast<long long>(5 * width_);
    b = {a.x + static_cast<long long>(10 * width_), a.y};
  } else if (length < width_) {
    const double share = (width_ / length - 1) / 2;
    const Point move{static_cast<long long>(share * dx), static_cast<long long>(share * dy)};
    a = {a.x - move.x, a.y - move.y};
    b = {b.x + move.x, b.y + move.y};
  }
}

void PostScriptPath::write(Then then) {
  constexpr int fullLine = 63, roomForMove = 60;
  const bool isArea = begin_ == Begin::Area || begin_ == Begin::AreaContinued;
  if (points_.size() == 2 && !dots_ && (begin_ == Begin::Absolute || begin_ == Begin::Relative))
    widenShortLine();
  if (begin_ == Begin::Absolute || begin_ == Begin::Area)
    out_.tenths(points_[0].x).tenths(points_[0].y).text("GpS").newLine();
  if (isArea || !dots_) out_.text(then == Then::Draw ? "1 " : "0 ");
  for (std::size_t i = points_.size() - 1; i > 0; --i) {
    out_.tenths(points_[i].x - points_[i - 1].x).tenths(points_[i].y - points_[i - 1].y);
    out_.newLineAfter(fullLine);
  }
  out_.number(static_cast<long long>(points_.size()) - 1);
  if (begin_ == Begin::Relative)
    out_.newLineAfter(roomForMove)
        .tenths(points_[0].x - last_.x)
        .tenths(points_[0].y - last_.y)
        .text("GpR");
  else
    out_.text(isArea ? "GpP" : dots_ ? "Gp2" : "GpV");
  out_.newLine();

  last_ = points_.back();
  written_ = then == Then::Draw ? 0 : written_ + static_cast<int>(points_.size());
  points_.clear();
}

}  // namespace korvelt
