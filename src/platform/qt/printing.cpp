#include "platform/qt/printing.h"

#include <QDialogButtonBox>
#include <QFileInfo>
#include <QPainter>
#include <QPrintDialog>
#include <QPushButton>
#include <algorithm>

#include "platform/qt/controls.h"
#include "platform/qt/painting.h"
#include "platform/qt/questions.h"

namespace korvelt {
namespace {

// Each document has a file of its own: print.pdf, print-2.pdf ...
QString unusedFile(const QString& name) {
  const QFileInfo file(name);
  QString unused = name;
  for (int number = 2; QFileInfo::exists(unused); ++number)
    unused = file.path() + '/' + file.completeBaseName() + '-' + QString::number(number) + ".pdf";
  return unused;
}

}  // namespace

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
  QPrintDialog dialog(&printer(), windowInUse());
  dialog.setWindowTitle("Select Printer");
  dialog.setOptions(QAbstractPrintDialog::PrintToFile | QAbstractPrintDialog::PrintShowPageSize);
  if (auto* const buttons = dialog.findChild<QDialogButtonBox*>())
    if (QPushButton* const ok = buttons->button(QDialogButtonBox::Ok)) ok->setText("OK");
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
  const QString file = printer().outputFileName();
  if (!file.isEmpty()) printer().setOutputFileName(unusedFile(file));
  QPainter painter;
  const bool isPrinted = painter.begin(&printer()) && (pages(painter), painter.end());
  printer().setOutputFileName(file);
  return isPrinted && printer().printerState() != QPrinter::Error;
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
