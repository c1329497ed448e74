#include "platform/qt/painting.h"

#include <QFontDatabase>
#include <QPaintDevice>
#include <QPaintEngine>
#include <algorithm>
#include <cmath>
#include <span>

#include "platform/qt/controls.h"

namespace korvelt {
namespace {

QColor toQt(Rgb colour) { return {colour.red, colour.green, colour.blue}; }

// Lengths of ink and gap, in pens; `dash` is the usual dash. The patterns are those of the plots.
QList<double> dashes(int type, double dash) {
  const double beside = (dash - 1) / 2, between = (dash - 2) / 3;
  switch (type) {
    case 3:
      return {1, dash - 1};
    case 4:
      return {dash, dash};
    case 5:
      return {dash, beside, 1, beside};
    case 6:
      return {dash / 2, dash / 2};
    case 7:
      return {dash, between, 1, between, 1, between};
    case 8:
      return {dash / 2, dash / 4, dash / 2, dash * 3 / 4};
    case 9:
      return {dash * 3 / 2, dash / 2};
    default:
      return {};
  }
}

class PicturePainter {
 public:
  PicturePainter(QPainter& painter, const Picture& picture, const PageArea& area, double thinnest)
      : painter_(painter), picture_(picture), area_(area), thinnest_(thinnest) {}

  void paint() {
    for (const Picture::Shape& shape : picture_.shapes) switch (shape.kind) {
        case Picture::Kind::Line:
          paintLine(shape);
          break;
        case Picture::Kind::Area:
          paintArea(shape);
          break;
        case Picture::Kind::Text:
          for (const PageText& text : std::span(picture_.texts).subspan(shape.first, shape.count))
            paintText(text, shape.colour);
      }
  }

 private:
  const QPolygonF& pointsOf(const Picture::Shape& shape) {
    points_.clear();
    for (const PagePoint& p : std::span(picture_.points).subspan(shape.first, shape.count))
      points_.append(area_.toSurface(p));
    return points_;
  }

  void paintLine(const Picture::Shape& shape) {
    constexpr double usualWidth = 0.0008, usualDash = 0.013;  // of the page
    constexpr int noLine = 0, dots = 2;
    if (shape.lineType == noLine || shape.count == 0) return;
    const double width = std::max(usualWidth * area_.side * shape.width / 10, thinnest_);
    const double dash = std::max(usualDash * area_.side / width, 4.0);

    QPen pen(toQt(shape.colour), width, Qt::SolidLine, Qt::FlatCap, Qt::MiterJoin);
    if (const QList<double> pattern = dashes(shape.lineType, dash); !pattern.isEmpty())
      pen.setDashPattern(pattern);
    if (shape.lineType == dots) pen.setCapStyle(Qt::RoundCap);
    painter_.setPen(pen);
    painter_.setRenderHint(QPainter::Antialiasing);
    pointsOf(shape);
    sharpen(width);
    if (shape.lineType == dots)
      painter_.drawPoints(points_);
    else
      painter_.drawPolyline(points_);
  }

  // Frames and axes would be blurred over two rows of a coarse screen.
  void sharpen(double width) {
    for (qsizetype i = 1; i < points_.size(); ++i)
      if (points_[i].x() != points_[i - 1].x() && points_[i].y() != points_[i - 1].y()) return;
    const double middle = std::lround(width) % 2 == 1 ? 0.5 : 0;
    for (QPointF& p : points_) p = {std::floor(p.x()) + middle, std::floor(p.y()) + middle};
  }

  void paintArea(const Picture::Shape& shape) {
    // Smoothed edges would let the background shine through between neighbours. Paper has no pixels
    // to fill: there a hair line covers the seam.
    const bool isPaper = painter_.paintEngine()->type() != QPaintEngine::Raster;
    painter_.setRenderHint(QPainter::Antialiasing, false);
    painter_.setPen(isPaper ? QPen(toQt(shape.colour), 0) : QPen(Qt::NoPen));
    painter_.setBrush(toQt(shape.colour));
    painter_.drawPolygon(pointsOf(shape));
  }

  void paintText(const PageText& text, Rgb colour) {
    constexpr double capitalShare = 0.5;  // of a cell's height
    constexpr double letterShare = 0.7;   // of a cell's width: the rest is a gap
    const QPointF start = area_.toSurface(text.start);
    const QPointF base = area_.toSurface(text.end) - start, up = area_.toSurface(text.up) - start;
    const double length = std::hypot(base.x(), base.y());
    const double high = (base.y() * up.x() - base.x() * up.y()) / length;  // across the base
    const QString characters = QString::fromLatin1(text.characters);
    if (characters.isEmpty() || !(length >= 1) || !(high >= 1)) return;

    QFont font = typeface(text.font);
    constexpr int sample = 100;
    font.setPixelSize(sample);
    const double capital = QFontMetricsF(font).capHeight() / sample;
    const double pixels = capitalShare * high / capital;
    font.setPixelSize(std::max(1, static_cast<int>(std::lround(pixels))));

    const double room = length * (1 - (1 - letterShare) / static_cast<double>(characters.size()));
    const double scale = pixels / font.pixelSize();
    const double natural = QFontMetricsF(font).horizontalAdvance(characters) * scale;
    const double narrowed = std::min(1.0, room / natural);

    // One unit right, and one unit up, in the text's own directions.
    const QPointF right = base / length, above = up / high;
    painter_.save();
    painter_.setTransform(QTransform(right.x() * scale * narrowed, right.y() * scale * narrowed,
                                     -above.x() * scale, -above.y() * scale, start.x(), start.y()),
                          true);
    painter_.setRenderHint(QPainter::TextAntialiasing);
    painter_.setPen(toQt(colour));
    painter_.setFont(font);
    painter_.drawText(QPointF(text.align * (room / narrowed - natural) / scale, 0), characters);
    painter_.restore();
  }

  // The fixed, the sans and twice the serif font, each also bold; from 8 on the same in italics.
  static QFont typeface(int number) {
    constexpr int faces = 4, italic = 8, all = 16;
    if (number < 0 || number >= all) number = 0;
    QFont font;
    if (number % faces == 0) {  // in many others "l" looks like "1"
      font = fixedFont();
      font.setFamilies({"DejaVu Sans Mono", font.family()});
    }
    if (number % faces == 1) font.setStyleHint(QFont::SansSerif), font.setFamily("sans-serif");
    if (number % faces > 1) font.setStyleHint(QFont::Serif), font.setFamily("serif");
    font.setBold(number % italic >= faces);
    font.setItalic(number >= italic);
    font.setHintingPreference(QFont::PreferNoHinting);
    return font;
  }

  QPainter& painter_;
  const Picture& picture_;
  const PageArea& area_;
  const double thinnest_;
  QPolygonF points_;
};

}  // namespace

void paint(QPainter& painter, const Picture& picture, const PageArea& area, double thinnest) {
  PicturePainter(painter, picture, area, thinnest).paint();
}

}  // namespace korvelt
