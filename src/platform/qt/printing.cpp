#include "platform/qt/printing.h"

#include <QApplication>
#include <QPainter>
#include <QPrintDialog>
#include <QPrinterInfo>
#include <algorithm>

#include "platform/qt/controls.h"
#include "platform/qt/painting.h"

namespace korvelt {

QPrinter& PagePrinter::printer() {
  if (!printer_) {
    printer_ = std::make_unique<QPrinter>(QPrinter::HighResolution);
    printer_->setCreator("KORVELT");
    constexpr double margin = 10;
    printer_->setPageMargins({margin, margin, margin, margin}, QPageLayout::Millimeter);
  }
  return *printer_;
}

void PagePrinter::choose() {
  QPrintDialog dialog(&printer(), QApplication::activeWindow());
  dialog.setOptions(QAbstractPrintDialog::PrintToFile | QAbstractPrintDialog::PrintShowPageSize);
  dialog.exec();
}

// Without a printer Qt would write files without a name.
bool PagePrinter::isThere() {
  return printer().outputFormat() == QPrinter::NativeFormat ? printer().isValid()
                                                            : !printer().outputFileName().isEmpty();
}

void PagePrinter::printInto(const std::string& pdf) {
  printer().setOutputFormat(QPrinter::PdfFormat);
  printer().setOutputFileName(toQt(pdf));
}

bool PagePrinter::paint(const std::string& title, const std::function<void(QPainter&)>& pages) {
  if (!isThere()) return false;
  printer().setDocName(toQt(title));
  QPainter painter;
  if (!painter.begin(&printer())) return false;
  pages(painter);
  return painter.end() && printer().printerState() != QPrinter::Error;
}

bool PagePrinter::print(const std::string& title, const Picture& picture) {
  return paint(title, [&](QPainter& painter) {
    const QRectF page(0, 0, painter.device()->width(), painter.device()->height());
    const double side = std::min(page.width(), page.height());
    const double thinnest = painter.device()->logicalDpiX() / 600.0;
    korvelt::paint(painter, picture, {0, page.height(), side}, thinnest);
  });
}

bool PagePrinter::print(const std::string& title, std::string_view lines) {
  return paint(title, [&](QPainter& painter) {
    constexpr int points = 9;
    QFont font = fixedFont();
    font.setPointSize(points);
    painter.setFont(font);
    const QFontMetrics metrics(font, painter.device());
    const int perPage = std::max(1, painter.device()->height() / metrics.lineSpacing());
    int row = 0;
    for (const QString& line : toQt(lines).split('\n')) {
      if (row == perPage) {
        printer().newPage();
        row = 0;
      }
      painter.drawText(0, row++ * metrics.lineSpacing() + metrics.ascent(), line);
    }
  });
}

}  // namespace korvelt
