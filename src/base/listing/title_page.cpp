#include "base/listing/title_page.h"

#include <algorithm>
#include <string>
#include <vector>

#include "base/clock.h"
#include "base/environment.h"
#include "base/files.h"
#include "base/hooks.h"
#include "base/listing/block_letters.h"
#include "base/number_fields.h"
#include "base/text.h"

namespace korvelt {
namespace {

// The page as it grows: lines and columns count from 1.
class Sheet {
 public:
  void put(int line, int column, std::string_view text) {
    if (std::ssize(lines_) < line) lines_.resize(line);
    placeText(lines_[line - 1], column, text);
  }

  void put(int firstLine, int column, const std::vector<std::string>& lines) {
    for (const std::string& line : lines) put(firstLine++, column, line);
  }

  // A frame of stars; one that has no room on the left is left out.
  void frame(int top, int bottom, int left, int right, int thickness) {
    if (left < 1) return;
    const std::string edge(thickness, '*');
    const std::string rule(right - left + 1, '*');
    for (int line = top; line <= bottom; ++line) {
      const bool border = line < top + thickness || line > bottom - thickness;
      put(line, left, border ? rule : edge);
      if (!border) put(line, right - thickness + 1, edge);
    }
  }

  const std::vector<std::string>& lines() const { return lines_; }

 private:
  std::vector<std::string> lines_;
};

int length(std::string_view text) { return static_cast<int>(text.size()); }

struct Title {
  std::string_view first, second, third;
};

Title split(std::string_view title) {
  const auto piece = [&](std::size_t from, std::size_t count) {
    return from < title.size() ? trimEnd(title.substr(from, count)) : std::string_view();
  };
  return {piece(0, 80), piece(80, 80), piece(160, 95)};
}

struct Layout {
  bool wide = false;
  bool small = false;
  bool ownPage = false;  // spaced out, on a printer's page of its own
  int centre() const { return wide ? 65 : 40; }
  int width() const { return wide ? 131 : 79; }
};

Layout layoutOf(TitlePage form) {
  switch (form) {
    case TitlePage::ShortSmall:
      return {.small = true};
    case TitlePage::Narrow:
      return {.ownPage = true};
    case TitlePage::NarrowSmall:
      return {.small = true, .ownPage = true};
    case TitlePage::Wide:
      return {.wide = true, .ownPage = true};
    case TitlePage::Usual:
      return {.wide = UTBTCH(), .ownPage = UTBTCH()};
    default:
      return {};
  }
}

void putCentred(Sheet& sheet, int line, int centre, std::string_view text) {
  sheet.put(line, std::max(centre - length(text) / 2, 1), text);
}

std::string spacedOut(std::string_view name) {
  std::string result;
  for (const char letter : name) result += {letter, ' '};
  return result;
}

// The lines of a narrow page, down to the first that is free below the frame.
struct NarrowLines {
  int suite, frameTop, program, title, frameBottom, next;
};

NarrowLines linesOf(const Layout& layout) {
  if (layout.small)
    return layout.ownPage ? NarrowLines{6, 3, 9, 12, 15, 19} : NarrowLines{5, 3, 7, 9, 11, 13};
  return layout.ownPage ? NarrowLines{4, 20, 22, 24, 26, 30} : NarrowLines{4, 16, 18, 20, 22, 24};
}

// Each draws the names and the first title line in their frame and returns the next free line.
int drawNarrow(Sheet& sheet, const Layout& layout, std::string_view program,
               std::string_view title) {
  const NarrowLines lines = linesOf(layout);
  const int name = length(program), half = length(title) / 2;
  int left = 35 - name, right = name + 44;
  if (layout.small) {
    sheet.put(lines.suite, 33, "T  A  L  V  O");
    left = std::min(left, 28);
    right = std::max(right, 51);
  } else {
    sheet.put(lines.suite, 7, suiteLetters());
  }
  if (35 - half < left) {
    left = 35 - half;
    right = length(title) - half + 45;
  }
  sheet.frame(lines.frameTop, lines.frameBottom, left, right, 1);
  sheet.put(lines.program, 40 - name, spacedOut(program));
  putCentred(sheet, lines.title, layout.centre(), title);
  return lines.next;
}

int drawWide(Sheet& sheet, const Layout& layout, std::string_view program, std::string_view title) {
  const std::vector<std::string> name = blockLetters(program, layout.width());
  const int nameWidth = length(name[0]);
  const int widest = std::max(nameWidth, length(title));
  sheet.frame(20, 37, 58 - widest / 2, widest - widest / 2 + 72, 2);
  sheet.put(7, 32, suiteLetters());
  sheet.put(24, std::max(layout.centre() - nameWidth / 2, 1), name);
  putCentred(sheet, 33, layout.centre(), title);
  return 40;
}

void identify(Sheet& sheet, int line, int left, int right, const Banner& program) {
  const auto field = [](std::string_view text, std::size_t width) {
    return std::string(text.substr(0, width));
  };
  const Installation& machine = UTINST();
  sheet.put(line, left, "Program id   : " + field(program.version, 8));
  sheet.put(line + 1, left, "Release date : " + field(program.date, 11));
  sheet.put(line + 2, left, "Access time  : " + UTDATE() + ' ' + UTTIME());
  if (!CsIsBlank(UTUSER())) sheet.put(line + 3, left, "User id      : " + field(UTUSER(), 20));
  sheet.put(line, right, "Computer         : " + field(machine.processor, 25));
  sheet.put(line + 1, right, "Impl. update     : " + field(program.update, 8));
  sheet.put(line + 2, right, "Operating system : " + field(machine.system, 25));
  sheet.put(line + 3, right, "CPU id           : " + zeroFilledField(machine.cpuId, 10));
  sheet.put(line + 4, right, "Installation     : " + field(machine.name, 25));
}

Sheet compose(const Layout& layout, const Banner& program) {
  Sheet sheet;
  const std::string_view name = trimEnd(program.program.substr(0, 9));
  const Title title = split(program.title);
  const int spacing = layout.ownPage ? 1 : 0;

  int line = layout.wide ? drawWide(sheet, layout, name, title.first)
                         : drawNarrow(sheet, layout, name, title.first);
  if (!CsIsBlank(title.second)) {
    putCentred(sheet, line, layout.centre(), title.second);
    line += !layout.wide && layout.ownPage ? 3 : 2;
  }

  line += layout.ownPage ? 4 : 2;
  const int quarter = layout.centre() / 2;
  const int left = layout.centre() - quarter - 17;
  identify(sheet, line, left, layout.centre() + quarter - 17, program);
  int last = line + 4;

  if (std::string_view notes = trimEnd(program.remark.substr(0, 131)); !CsIsBlank(notes)) {
    last = line + 6 + spacing;
    sheet.put(last, left, "Special notes for this program version :");
    for (; !notes.empty(); notes.remove_prefix(std::min<std::size_t>(50, notes.size())))
      sheet.put(++last, left + 3, notes.substr(0, 50));
  }
  if (!CsIsBlank(title.third)) sheet.put(last + 2 + spacing, left, title.third);
  sheet.put(last + 4 + spacing, 1, " ");
  if (layout.ownPage) sheet.put(1, 1, "1");
  return sheet;
}

}  // namespace

int UTTITL(int unit, const Banner& program, TitlePage form) {
  if (form == TitlePage::None) return 0;
  const Layout layout = layoutOf(form);
  const bool asMessage = unit == UTUNIT().output;
  std::string message;
  const Sheet sheet = compose(layout, program);
  for (const std::string& text : sheet.lines()) {
    const std::string_view line = trimEnd(std::string_view(text).substr(0, layout.width()));
    if (asMessage)
      message.append(line) += '\n';
    else if (int ios = writeRecord(unit, line.empty() ? " " : line))
      return ios;
  }
  if (asMessage) hooks().showMessage(MessageKind::Information, false, message);
  return 0;
}

}  // namespace korvelt
