// HP-GL for the HP 7550 pen plotter, written into a file that is sent to it later.
#include <algorithm>
#include <cmath>
#include <utility>

#include "graphics/drivers/device_tables.h"
#include "graphics/drivers/hpgl_writer.h"
#include "graphics/drivers/plotters.h"

namespace korvelt {
namespace {

constexpr double metresPerUnit = 0.000025, unitsPerCm = 400;
constexpr int pens = 8, dots = 2;

class PenPlotterDriver final : public Driver {
 public:
  explicit PenPlotterDriver(const DeviceSetup& setup) : out_(*setup.file) {
    const bool isLarge = setup.pageSize <= 3;
    const double width = isLarge ? 15970 : 10870;
    side_ = isLarge ? 10870 : 7600;
    patternLength_ = isLarge ? 1.099 : 1.623;
    sheet_ = {width / side_, 1, side_ * metresPerUnit};
    for (const std::string_view command : {".(", ".I30;;17:", ".N;19;:", ".M;0;10:"})
      out_.text(escape).text(command);
    out_.text("DFAP7CA5DT").text(labelEnd).text("VS;CV0;");
  }

  Sheet sheet() const override { return sheet_; }

  void beginSegment() override { mode_ = Mode::Absolute; }
  void endSegment() override {
    out_.text("PU;");
    penIsDown_ = false;
    mode_ = Mode::Absolute;
    (void)out_.flush();
  }
  void colours(int, std::span<const Rgb>) override {}

  void polyline(std::span<const PagePoint> points, const Pen& pen) override {
    setPen(pen.colour);
    setType(pen.type == dots ? 1 : pen.type);
    goTo(points.front(), false);
    for (const PagePoint& point : points.subspan(1)) {
      if (pen.type == dots) goTo(point, false);
      goTo(point, true);
    }
  }

  // Pens draw no areas: their outline stands for them.
  void polygon(std::span<const PagePoint> corners, int colour) override {
    setPen(colour);
    setType(1);
    goTo(corners.front(), false);
    for (const PagePoint& corner : corners.subspan(1)) goTo(corner, true);
    goTo(corners.front(), true);
  }

  // The plotter has markers among its characters.
  void marker(PagePoint at, MarkerType type, double size, int colour) override {
    constexpr std::string_view characters = "OCHDEAFBL";
    constexpr double smallest = 0.1, instead = 0.3;  // centimetres
    setPen(colour);
    goTo(at, false);
    if (!std::exchange(hasMarkerSet_, true)) command("SA");
    const double wanted = 100 * size * sheet_.metres, width = wanted < smallest ? instead : wanted;
    setLetters({width, 5 * width / 3.75, 127, 0, 0});
    writeLabel(characters.substr(static_cast<std::size_t>(type), 1));
  }

  void text(const PageText& text, int colour) override {
    const TextLayout layout = layOut(text, side_);
    if (!layout.isVisible) return;
    setPen(colour);
    goTo(text.start, false);
    if (!std::exchange(hasNationalLetters_, true)) command("CS32");
    if (std::exchange(hasMarkerSet_, false)) command("SS");
    const double scale = 127 / std::max(std::abs(layout.dx), std::abs(layout.dy));
    setLetters({letterWidth * layout.cell / unitsPerCm, layout.height / unitsPerCm,
                static_cast<int>(std::lround(layout.dx * scale)),
                static_cast<int>(std::lround(layout.dy * scale)), layout.slant});
    if (!std::exchange(hasSpacing_, true))
      command("ES").real(2 / (3 * letterWidth) - 1).text(",.0");
    writeLabel(text.characters);
  }

  void newPage() override { pageIsFull_ = true; }
  int flush() override { return out_.flush(); }
  int close() override {
    command("SPPG;").text(escape).text(".)");
    return out_.flush();
  }

 private:
  static constexpr int unknown = -1;
  enum class Mode { Absolute, Relative, List };  // how the next point is written

  struct Letters {
    double width, height;  // centimetres
    int run, rise;
    double slant;
  };

  // Any instruction between two points ends their list.
  HpglWriter& command(std::string_view text) {
    if (mode_ == Mode::List) mode_ = Mode::Relative;
    return out_.text(text);
  }

  // The pen ends behind the label, at a place that only the plotter knows.
  void writeLabel(std::string_view text) {
    out_.label(text);
    mode_ = Mode::Absolute;
  }

  void setPen(int colour) {
    if (std::exchange(pageIsFull_, false)) {
      command("PG1;");
      mode_ = Mode::Absolute;
    }
    const int pen = colour < 0 || colour > pens ? 1 : colour;
    if (pen == penNow_) return;
    if (std::exchange(penIsDown_, false)) command("PU");
    command("SP").number(pen);
    penNow_ = pen;
  }

  void setType(int type) {
    if (type == typeNow_) return;
    typeNow_ = type;
    command("LT");
    constexpr int patterns[] = {0, 0, 0, 1, 2, 5, 3, 4, 6, 0};
    const int pattern = patterns[type % 10];
    if (pattern == 0) return;
    const double share = pattern == 1 ? 0.5 : pattern >= 3 ? 2 : 1;
    out_.number(pattern).text(",").real(share * patternLength_);
  }

  void setLetters(const Letters& letters) {
    const Letters before = std::exchange(lettersNow_, letters);
    if (std::abs(letters.width - before.width) > 0.01 ||
        std::abs(letters.height - before.height) > 0.01)
      command("SI").real(letters.width).text(",").real(letters.height);
    if (std::abs(letters.run - before.run) > 1 || std::abs(letters.rise - before.rise) > 1)
      command("DI").number(letters.run).text(",").number(letters.rise);
    if (std::abs(letters.slant - before.slant) > 0.005) {
      command("SL");
      if (std::abs(letters.slant) >= 0.01) out_.real(letters.slant);
    }
  }

  void goTo(PagePoint to, bool draw) {
    const auto x = static_cast<long long>(to.x * side_), y = static_cast<long long>(to.y * side_);
    if (draw != penIsDown_) command(draw ? "PD" : "PU");
    penIsDown_ = draw;
    if (mode_ == Mode::Absolute) {
      out_.text("PA").number(x).text(",").number(y);
      mode_ = Mode::Relative;
    } else {
      out_.text(mode_ == Mode::Relative ? "PR" : ",")
          .number(x - lastX_)
          .text(",")
          .number(y - lastY_);
      mode_ = Mode::List;
    }
    lastX_ = x;
    lastY_ = y;
  }

  HpglWriter out_;
  double side_ = 0, patternLength_ = 0;
  Sheet sheet_;
  long long lastX_ = 0, lastY_ = 0;
  Mode mode_ = Mode::Absolute;
  bool penIsDown_ = false, pageIsFull_ = false;

  // What the plotter has been told
  int penNow_ = unknown, typeNow_ = unknown;
  Letters lettersNow_{0, 0, 0, 0, 0};
  bool hasMarkerSet_ = false, hasNationalLetters_ = false, hasSpacing_ = false;
};

}  // namespace

std::unique_ptr<Driver> openPenPlotter(const DeviceSetup& setup) {
  return std::make_unique<PenPlotterDriver>(setup);
}

}  // namespace korvelt
