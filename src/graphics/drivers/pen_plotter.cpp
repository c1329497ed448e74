// HP-GL for the pen plotters of HP: written into a file that is sent to one later, or to one that
// is connected by a line and answers.
#include <algorithm>
#include <cmath>
#include <utility>

#include "graphics/drivers/device_tables.h"
#include "graphics/drivers/hpgl_writer.h"
#include "graphics/drivers/plotter_line.h"
#include "graphics/drivers/plotters.h"

namespace korvelt {
namespace {

constexpr double unitsPerCm = 400;
constexpr int dots = 2;
constexpr double fixedLetterWidth = 0.67;  // of a cell, where the space between letters is fixed

// What the plotting area takes, in steps of the pen.
struct PlottingArea {
  double width, height;
  double left = 0, low = 0;
};

// In the older character set some letters stand elsewhere, and others are written with an accent
// over them.
constexpr std::string_view olderSet = "CS3", usualSet = "CS32";
std::string inOlderLetters(std::string_view text) {
  constexpr std::string_view moved = "[\\]^_{|}~";
  constexpr std::string_view to[] = {"\\", "[", "A|", " ", " _", "^", "]", "a~", " "};
  std::string written;
  for (const char c : text) {
    const std::size_t position = moved.find(c);
    written += position == moved.npos ? std::string_view(&c, 1) : to[position];
  }
  return written;
}

struct PlotterModel {
  int pens;
  // The smaller ones have one sheet at a time and no markers or letter spacing of their own.
  bool isSmall;
  bool canSwitchOff;
  std::string_view start, nextPage, end;
  std::string_view characterSet;
  long long changeAt = 0;  // where the pen goes for another one: the height at the left edge
  double metresPerUnit = 0.000025;
};
constexpr PlotterModel hp7470{2, true, true, "DFDT", "", "SP", olderSet, 3820},
    hp7475{6, true, true, "DFDT", "", "SP", usualSet, 0, 0.000024875622},
    hp7440{8, true, false, "DFDT", "", "SP", olderSet},
    hp7550{8, false, true, "DFAP7CA5DT", "PG1;", "SPPG;", usualSet},
    hp7580{8, false, true, "DFAP7CA5DT", "NR;", "SPNR;", usualSet};

PlottingArea areaOf(const PlotterModel& model, int pageSize) {
  const bool isLarge = pageSize <= 3;
  if (&model == &hp7550) return isLarge ? PlottingArea{15970, 10870} : PlottingArea{10870, 7600};
  if (&model == &hp7475) return isLarge ? PlottingArea{16158, 11040} : PlottingArea{11040, 7721};
  if (model.isSmall) return {1.424 * 7649, 7649};
  // The origin of the drum plotter is in the middle of the sheet.
  constexpr PlottingArea halves[] = {
      {22790, 16340}, {15720, 11360}, {10880, 7860}, {7380, 5430}, {3300, 5430}};
  const PlottingArea& half = halves[std::clamp(pageSize, 0, 4)];
  return {2 * half.width, 2 * half.height, -half.width, -half.height};
}

class PenPlotterDriver final : public Driver {
 public:
  PenPlotterDriver(const PlotterModel& model, const DeviceSetup& setup)
      : model_(model),
        nextPage_(model.nextPage),
        end_(model.end),
        characterSet_(model.characterSet),
        out_(*setup.file),
        line_(out_, setup.answers) {
    measure(areaOf(model, setup.pageSize));
    line_.pause();
    if (model.canSwitchOff) out_.text(escape).text(".(");
    out_.text(escape).text(".I30;;17:");
    line_.pause();
    for (const std::string_view command : {".N;19;:", ".M;0;10:"}) out_.text(escape).text(command);
    line_.pause();
    if (line_ && &model == &hp7550) out_.text(escape).text(".T;;;;1000:");  // its memory
    out_.text(model.start).text(labelEnd).text("VS;");
    if (&model == &hp7550) out_.text("CV0;");
    if (line_) askForSheet();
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
    if (model_.isSmall) return drawMarker(at, type, size);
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
    if (!std::exchange(hasNationalLetters_, true)) command(characterSet_);
    if (std::exchange(hasMarkerSet_, false)) command("SS");
    const double scale = 127 / std::max(std::abs(layout.dx), std::abs(layout.dy));
    const double width = model_.isSmall ? fixedLetterWidth : letterWidth;
    setLetters({width * layout.cell / unitsPerCm, layout.height / unitsPerCm,
                static_cast<int>(std::lround(layout.dx * scale)),
                static_cast<int>(std::lround(layout.dy * scale)), layout.slant});
    if (!model_.isSmall && !std::exchange(hasSpacing_, true))
      command("ES").real(2 / (3 * letterWidth) - 1).text(",.0");
    writeLabel(characterSet_ == olderSet ? inOlderLetters(text.characters) : text.characters);
  }

  void newPage() override {
    if (line_)
      changeSheet();
    else
      pageIsFull_ = !nextPage_.empty();
  }
  bool flush() override { return out_.flush() && !line_.isLost(); }
  bool close() override {
    if (penNow_ > model_.pens) return flush();  // the user takes that pen back
    command(end_);
    if (model_.isSmall) {
      goToEdge(0);
      out_.text(";");
    }
    if (model_.canSwitchOff) out_.text(escape).text(".)");
    mode_ = Mode::Absolute;
    return flush();
  }

  // The user moves the pen to a place and presses Enter on the plotter.
  std::optional<PagePoint> locate(const std::optional<RubberBand>& = {}) override {
    constexpr int hasPoint = 4;
    if (!line_) return {};
    command("DP;");
    mode_ = Mode::Absolute;
    if (!line_.waitFor("OS;", hasPoint)) return {};
    const std::vector<double> at = line_.ask("OD;");
    if (at.size() < 2) return {};
    return PagePoint{(at[0] - area_.left) / side_, (at[1] - area_.low) / side_};
  }

 private:
  static constexpr int unknown = -1;
  enum class Mode { Absolute, Relative, List };  // how the next point is written

  struct Letters {
    double width, height;  // centimetres
    int run, rise;
    double slant;
  };

  void measure(const PlottingArea& area) {
    area_ = area;
    side_ = std::max(1.0, std::min(area.width, area.height));
    patternLength_ = side_ > 10000 ? 1.099 : 1.623;
    if (&model_ == &hp7580) {  // half a centimetre, in per cent of the diagonal
      const double cm = 100 * model_.metresPerUnit;
      patternLength_ = 50 / std::hypot(area.width * cm - 3, area.height * cm - 3);
    }
    sheet_ = {area.width / side_, area.height / side_, side_ * model_.metresPerUnit};
  }

  // ---- What only a plotter on a line can tell: how it is equipped, and how large its sheet is

  void askForSheet() {
    constexpr int hasRoll = 1;
    if (&model_ == &hp7440 && line_.number("OO;") == 1) characterSet_ = usualSet;
    if (&model_ == &hp7580 && (line_.number("\x1B.O") & hasRoll)) {
      nextPage_ = "PG;";
      end_ = "SPPG;";
      measureSheet();
    } else if (&model_ == &hp7550) {
      measureSheet();
    } else {
      changeSheet();
    }
  }

  void changeSheet() {
    if (model_.isSmall) {  // the user does it
      goToEdge(0);
      (void)locate();
    } else {
      command(nextPage_);
      mode_ = Mode::Absolute;
    }
    if (&model_ != &hp7470 && &model_ != &hp7440) measureSheet();
  }

  void measureSheet() {
    constexpr int isReady = 8, isBusy = 48;
    if (!model_.isSmall) {
      (void)line_.ask("\x1B.L");  // answered when everything is drawn
      line_.waitFor("\x1B.O", isReady, isBusy);
    }
    const std::vector<double> corners = line_.ask("OH;");
    if (corners.size() < 4) return;
    measure({corners[2] - corners[0], corners[3] - corners[1], &model_ == &hp7580 ? corners[0] : 0,
             &model_ == &hp7580 ? corners[1] : 0});
  }

  // Any instruction between two points ends their list.
  HpglWriter& command(std::string_view text) {
    if (mode_ == Mode::List) mode_ = Mode::Relative;
    return out_.text(text);
  }

  void drawMarker(PagePoint at, MarkerType type, double size) {
    constexpr double smallest = 5, instead = 80;  // steps of the pen
    if (size * side_ < smallest) size = instead / side_;
    setType(1);
    for (const MarkerStroke& to : markerStrokes(type))
      goTo({at.x + (to.x - 2) * size / 4, at.y + (to.y - 2) * size / 4}, to.draw);
  }

  // The pen ends behind the label, at a place that only the plotter knows.
  void writeLabel(std::string_view text) {
    out_.label(text);
    mode_ = Mode::Absolute;
  }

  void setPen(int colour) {
    if (std::exchange(pageIsFull_, false)) {
      command(nextPage_);
      mode_ = Mode::Absolute;
    }
    // The user brings the third and further pens to the one that holds two.
    const bool isBrought = line_ && &model_ == &hp7470 && colour > model_.pens;
    const int pen = colour < 0 || (colour > model_.pens && !isBrought) ? 1 : colour;
    if (pen == penNow_) return;
    if (model_.isSmall) goToEdge(model_.changeAt);
    if (isBrought) (void)locate();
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
    goTo(static_cast<long long>(area_.left + to.x * side_),
         static_cast<long long>(area_.low + to.y * side_), draw);
  }
  void goToEdge(long long height) { goTo(0, height, false); }

  void goTo(long long x, long long y, bool draw) {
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

  const PlotterModel& model_;
  std::string_view nextPage_, end_, characterSet_;
  HpglWriter out_;
  PlotterLine line_;
  PlottingArea area_{};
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

template <const PlotterModel& model>
std::unique_ptr<Driver> open(const DeviceSetup& setup) {
  return std::make_unique<PenPlotterDriver>(model, setup);
}

}  // namespace

std::unique_ptr<Driver> openPenPlotter(const DeviceSetup& setup) { return open<hp7550>(setup); }
std::unique_ptr<Driver> openHp7470(const DeviceSetup& setup) { return open<hp7470>(setup); }
std::unique_ptr<Driver> openHp7475(const DeviceSetup& setup) { return open<hp7475>(setup); }
std::unique_ptr<Driver> openHp7440(const DeviceSetup& setup) { return open<hp7440>(setup); }
std::unique_ptr<Driver> openHp7580(const DeviceSetup& setup) { return open<hp7580>(setup); }

}  // namespace korvelt
