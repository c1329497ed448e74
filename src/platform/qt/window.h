// A window: a menu bar, and below it the inside with the controls.
#pragma once

#include <QScrollArea>
#include <QWidget>
#include <memory>
#include <vector>

#include "platform/desktop.h"
#include "platform/qt/controls.h"

class QMenuBar;

namespace korvelt {

class QtCanvas;

class QtWindow final : public Window {
 public:
  explicit QtWindow(QtWindow* owner);
  ~QtWindow() override;

  QWidget& widget() const;
  WidgetControl* defaultButton() const { return default_; }
  // To the next control in reading order, or the one before, with a group only among its buttons.
  // The control that has it then; nullptr when there is none.
  WidgetControl* moveFocus(bool next, const void* group = nullptr);

  Control& add(ControlKind kind, WindowPart part) override;
  WindowCanvas& addCanvas() override;
  void setMenuBar(std::vector<MenuEntry> menus) override;
  void setTitle(std::string_view title) override;
  void place(ScreenBox box, int footHeight) override;
  ScreenBox box() override;
  ScreenBox frame() override;
  void show(bool visible) override;
  void appear() override;
  bool isShown() override;
  void raise() override;
  void setDefault(Control* button) override;

 private:
  class Frame;
  class Inside;

  int menuHeight() const;
  int titleWidth() const;
  QMargins edge() const;
  std::vector<QWidget*> focusStops(const void* group = nullptr) const;  // in reading order

  std::unique_ptr<Frame> frame_;
  QScrollArea* scroll_;
  Inside* inside_;
  QWidget* foot_;
  QMenuBar* menuBar_ = nullptr;
  std::vector<std::unique_ptr<WidgetControl>> controls_;
  std::vector<std::unique_ptr<QtCanvas>> canvases_;
  WidgetControl* default_ = nullptr;
};

}  // namespace korvelt
