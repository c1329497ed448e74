#include "platform/qt/picture_icon.h"

#include <QIconEngine>
#include <QPainter>
#include <algorithm>

#include "platform/qt/painting.h"

namespace korvelt {
namespace {

class PictureEngine final : public QIconEngine {
 public:
  explicit PictureEngine(Picture picture) : picture_(std::move(picture)) {}

  QIconEngine* clone() const override { return new PictureEngine(picture_); }

  void paint(QPainter* painter, const QRect& box, QIcon::Mode mode, QIcon::State) override {
    painter->save();
    if (mode == QIcon::Disabled) painter->setOpacity(0.35);
    const double side = std::min(box.width(), box.height());
    const PageArea area{static_cast<double>(box.left()), box.top() + side, side};
    korvelt::paint(*painter, picture_, area, 1);
    painter->restore();
  }

  QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State state) override {
    QPixmap pixmap(size);
    pixmap.fill(Qt::transparent);
    QPainter painter(&pixmap);
    paint(&painter, {{}, size}, mode, state);
    return pixmap;
  }

 private:
  const Picture picture_;
};

}  // namespace

QIcon pictureIcon(const Picture& picture) { return QIcon(new PictureEngine(picture)); }

}  // namespace korvelt
