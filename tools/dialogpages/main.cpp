// Opens every dialog of a model on the screen, and leaves a page of small pictures for each menu.
// tools/show-dialogs makes the model and the screens.
// Usage: dialogpages PREFIX OPTIONS-OF-KORVELT...
#include <QApplication>
#include <QPainter>
#include <QScreen>
#include <QTimer>
#include <QWidget>
#include <QWindow>
#include <algorithm>
#include <iostream>
#include <set>

#include "app/program.h"
#include "base/hooks.h"
#include "ui/activation/activation.h"
#include "ui/activation/run.h"
#include "ui/items/item_queries.h"
#include "ui/line/loop.h"
#include "ui/windows/actions.h"
#include "ui/windows/dialog_window.h"
#include "ui/windows/main_window.h"
#include "ui/windows/startup_window.h"
#include "ui/windows/windows.h"

namespace korvelt {
namespace {

struct Entry {
  std::string name;
  QImage picture;
};

// In the order of the menu. A dialog that several menus offer counts for the first.
void collectDialogs(Item& menu, std::set<Item*>& seen, std::vector<Item*>& dialogs) {
  for (const auto& child : menu.children()) {
    Item* const target = child->jumpTarget ? child->jumpTarget : child.get();
    if (!isDialog(*target))
      collectDialogs(*child, seen, dialogs);
    else if (seen.insert(target).second)
      dialogs.push_back(target);
  }
}

// The only one that is open now.
QWidget& openedDialog() {
  const QWidgetList windows = QApplication::topLevelWidgets();
  return **std::ranges::find_if(windows, [](const QWidget* window) {
    return window->isVisible() && window->windowType() == Qt::Dialog;
  });
}

// What stands on the screen once the window manager has drawn its frame.
QImage photograph() {
  QWidget& dialog = openedDialog();
  QTimer clock;  // the loop asks again even if nothing happens
  clock.start(20);
  constexpr int calm = 5;  // the frame is drawn by another program
  int quiet = 0;
  desktop().runUntil([&] {
    const QWindow& handle = *dialog.windowHandle();
    const bool isReady =
        handle.isExposed() && handle.frameMargins().top() > 0 && dialog.isActiveWindow();
    quiet = isReady ? quiet + 1 : 0;
    return quiet > calm;
  });
  const QRect frame = dialog.frameGeometry();
  return dialog.screen()
      ->grabWindow(0, frame.x(), frame.y(), frame.width(), frame.height())
      .toImage();
}

// The pictures at half their size, in rows, each with the name of its dialog.
void writePage(const std::vector<Entry>& entries, const QString& file) {
  constexpr int pageWidth = 1500, gap = 10, caption = 16;
  std::vector<QRect> places;
  const QFontMetrics letters(QApplication::font());
  int x = gap, y = gap, rowHeight = 0;
  for (const Entry& entry : entries) {
    const QSize size = entry.picture.size() / entry.picture.devicePixelRatio() / 2;
    if (x > gap && x + size.width() + gap > pageWidth) {
      x = gap;
      y += rowHeight + gap;
      rowHeight = 0;
    }
    places.emplace_back(QPoint(x, y + caption), size);
    const int nameWidth = letters.horizontalAdvance(QString::fromStdString(entry.name));
    x += std::max(size.width(), nameWidth) + gap;
    rowHeight = std::max(rowHeight, size.height() + caption);
  }
  QImage page(pageWidth, y + rowHeight + gap, QImage::Format_RGB32);
  page.fill(QColor(70, 90, 110));
  QPainter painter(&page);
  painter.setFont(QApplication::font());
  painter.setPen(Qt::white);
  for (std::size_t i = 0; i < entries.size(); ++i) {
    painter.drawText(places[i].topLeft() - QPoint(0, 4), QString::fromStdString(entries[i].name));
    QImage small = entries[i].picture.scaled(places[i].size(), Qt::IgnoreAspectRatio,
                                             Qt::SmoothTransformation);
    small.setDevicePixelRatio(1);
    painter.drawImage(places[i].topLeft(), small);
  }
  painter.end();
  if (!page.save(file)) std::cerr << "Can't write " << file.toStdString() << '\n';
}

int showDialogs(const QString& prefix, std::span<const char* const> options) {
  prepareProgram(options);
  if (!isInWindows()) return 1;
  hooks().showMessage = [](MessageKind, bool, std::string_view) {};
  mainWindow().window().show(true);
  startSession(askForModel());
  refreshWindows();

  std::set<Item*> seen;
  for (const auto& menu : topItem().children()) {
    std::vector<Item*> dialogs;
    collectDialogs(*menu, seen, dialogs);
    std::vector<Entry> entries;
    for (Item* const dialog : dialogs) {
      openDialog(*dialog);
      if (!isDialogOpen(*dialog)) {
        std::cerr << "Doesn't open: " << dialog->name() << '\n';
        continue;
      }
      entries.push_back({dialog->name(), photograph()});
      windowOf(*dialog)->close(false);
    }
    if (!entries.empty())
      writePage(entries, prefix + QString::fromStdString(menu->name()).trimmed() + ".png");
  }
  return 0;
}

}  // namespace
}  // namespace korvelt

int main(int count, char** arguments) {
  const std::span all(arguments, static_cast<std::size_t>(count));
  std::_Exit(korvelt::showDialogs(arguments[1], all.subspan(2)));
}
