#include "platform/qt/canvas.h"

#include <QCoreApplication>
#include <QMouseEvent>
#include <QPainter>
#include <algorithm>
#include <cstdlib>
#include <utility>

#include "platform/qt/controls.h"
#include "platform/qt/input.h"

namespace korvelt {
namespace {

// As `onClick` tells them.
int keyboardOf(const QMouseEvent& event) {
  if (event.modifiers() & Qt::ShiftModifier) return 2;
  return event.modifiers() & Qt::ControlModifier ? 3 : 1;
}

}  // namespace

class QtCanvas::Surface : public QWidget {
 public:
  Surface(QtCanvas& canvas, QWidget* inside) : QWidget(inside), canvas_(canvas) {
    setFocusPolicy(Qt::NoFocus);
    setAttribute(Qt::WA_OpaquePaintEvent);
    hide();
  }

 private:
  void paintEvent(QPaintEvent*) override { canvas_.paint(*this); }
  void mousePressEvent(QMouseEvent* event) override {
    if (event->button() == Qt::LeftButton)
      canvas_.press(event->position().toPoint(), keyboardOf(*event));
    else if (event->button() == Qt::RightButton)
      canvas_.isLocating_ = false;
  }
  void mouseMoveEvent(QMouseEvent* event) override {
    canvas_.pointer_ = event->position().toPoint();
    if (canvas_.band_) update();
  }
  void mouseReleaseEvent(QMouseEvent* event) override {
    if (event->button() == Qt::LeftButton)
      canvas_.release(event->position().toPoint(), keyboardOf(*event));
  }

  QtCanvas& canvas_;
};

QtCanvas::QtCanvas(QWidget* inside) : surface_(new Surface(*this, inside)) {}

QtCanvas::~QtCanvas() = default;

void QtCanvas::place(ScreenBox box) {
  surface_->setGeometry(box.x, box.y, box.width, box.height);
  surface_->setVisible(box.width > 0 && box.height > 0);
}

void QtCanvas::setTip(std::string_view tip) { surface_->setToolTip(toQt(tip).toHtmlEscaped()); }

void QtCanvas::show(const Picture& picture) {
  picture_ = picture;
  painted_ = {};
  surface_->update();
}

double QtCanvas::metres() {
  const int side = std::min(surface_->width(), surface_->height());
  const double dotsPerMetre = surface_->logicalDpiX() / 0.0254;
  return side / dotsPerMetre;
}

// The page is square, and stands in the middle. A line on its edge is still to be seen.
PageArea QtCanvas::area() const {
  const double side = std::min(surface_->width(), surface_->height()) - 1;
  return {(surface_->width() - side) / 2, (surface_->height() + side) / 2, side};
}

void QtCanvas::paint(QWidget& surface) {
  const double scale = surface.devicePixelRatioF();
  const QSize size = (QSizeF(surface.size()) * scale).toSize();
  if (painted_.size() != size || painted_.devicePixelRatio() != scale) {
    painted_ = QPixmap(size);
    painted_.setDevicePixelRatio(scale);
    painted_.fill(
        QColor(picture_.background.red, picture_.background.green, picture_.background.blue));
    QPainter painter(&painted_);
    korvelt::paint(painter, picture_, area(), 1);
  }
  QPainter painter(&surface);
  painter.drawPixmap(0, 0, painted_);
  if (band_) paintBand(painter);
}

// Dark dashes on a light line can be seen on everything.
void QtCanvas::paintBand(QPainter& painter) const {
  const QPointF from = area().toSurface(band_->from);
  for (const QPen& pen : {QPen(Qt::white, 3), QPen(Qt::black, 1, Qt::DashLine)}) {
    painter.setPen(pen);
    if (band_->shape == RubberBand::Shape::Box)
      painter.drawRect(QRectF(from, QPointF(pointer_)).normalized());
    else
      painter.drawLine(from, QPointF(pointer_));
  }
}

PagePoint QtCanvas::pageAt(QPoint at) const {
  return area().toPage(QPointF(at) + QPointF(0.5, 0.5));
}

void QtCanvas::press(QPoint at, int keyboard) {
  if (!isLocating_) {
    press_ = {at, keyboard};
    return;
  }
  located_ = pageAt(at);
  isLocating_ = false;
}

// A drag isn't a click, and neither is a press that changed its mind about Shift. But a band can be
// drawn by dragging as well as by two clicks.
void QtCanvas::release(QPoint at, int keyboard) {
  constexpr int nearby = 2;
  const auto areNear = [](QPoint one, QPoint other) {
    return std::abs(one.x() - other.x()) <= nearby && std::abs(one.y() - other.y()) <= nearby;
  };
  if (isLocating_) {
    if (band_ && !areNear(at, area().toSurface(band_->from).toPoint())) press(at, keyboard);
    return;
  }
  const auto press = std::exchange(press_, std::nullopt);
  if (!press || press->keyboard != keyboard || !areNear(at, press->at)) return;
  lastClick_ = pageAt(at);
  tellFocus();
  if (const auto clicked = onClick) clicked(at.x(), surface_->height() - 1 - at.y(), keyboard);
}

std::optional<PagePoint> QtCanvas::locate(const std::optional<RubberBand>& band) {
  if (!surface_->isVisible() || isLocating_) return {};
  const InputReaches onlyThis({{surface_}}, [this] { isLocating_ = false; });
  surface_->setCursor(Qt::CrossCursor);
  surface_->setMouseTracking(true);
  band_ = band;
  pointer_ = surface_->mapFromGlobal(QCursor::pos());
  located_.reset();
  isLocating_ = true;
  while (isLocating_ && surface_->isVisible())
    QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
  isLocating_ = false;
  band_.reset();
  surface_->update();
  surface_->setMouseTracking(false);
  surface_->unsetCursor();
  return std::exchange(located_, std::nullopt);
}

}  // namespace korvelt
