// The canvas: shows a picture as large as its place allows, and tells where the person clicks.
#pragma once

#include <QPixmap>
#include <QWidget>

#include "platform/desktop.h"
#include "platform/qt/painting.h"

namespace korvelt {

class QtCanvas final : public WindowCanvas {
 public:
  explicit QtCanvas(QWidget* inside);
  ~QtCanvas() override;

  void show(const Picture& picture) override;
  double metres() override;
  std::optional<PagePoint> locate(const std::optional<RubberBand>& band) override;
  std::optional<PagePoint> lastClick() override { return lastClick_; }
  void place(ScreenBox box) override;
  void setTip(std::string_view tip) override;

 private:
  class Surface;
  struct Press {
    QPoint at;
    int keyboard;
  };

  PageArea area() const;
  PagePoint pageAt(QPoint at) const;
  void paint(QWidget& surface);
  void paintBand(QPainter& painter) const;
  void press(QPoint at, int keyboard);
  void release(QPoint at, int keyboard);

  Surface* const surface_;
  Picture picture_;
  QPixmap painted_;  // of the present picture and size; null when it must be painted anew
  std::optional<Press> press_;
  std::optional<PagePoint> lastClick_, located_;
  std::optional<RubberBand> band_;
  QPoint pointer_;  // where the band ends
  bool isLocating_ = false;
};

}  // namespace korvelt
