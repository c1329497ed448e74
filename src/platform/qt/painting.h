// Painting a Picture, for the screen and for paper.
#pragma once

#include <QPainter>

#include "platform/picture.h"

namespace korvelt {

// Where the page lies on the surface: its lower left corner and the length of its shorter side.
struct PageArea {
  double left, bottom, side;

  QPointF toSurface(PagePoint p) const { return {left + side * p.x, bottom - side * p.y}; }
  PagePoint toPage(QPointF p) const { return {(p.x() - left) / side, (bottom - p.y()) / side}; }
};

// `thinnest` is the width of the thinnest line that can be seen. Doesn't paint the background.
void paint(QPainter& painter, const Picture& picture, const PageArea& area, double thinnest);

}  // namespace korvelt
