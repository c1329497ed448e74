// Levels are halved, so that a byte above 128 can tell how often a level is repeated.
#include "graphics/drivers/postscript/pattern.h"

#include <array>

namespace korvelt {
namespace {

constexpr int repeats = 128;
constexpr std::size_t longestRun = 127;

using Channels = std::vector<std::array<int, 3>>;  // red, green and blue of each cell

void writeByte(PostScriptWriter& out, int byte) {
  constexpr std::string_view digits = "0123456789abcdef";
  out.text({&digits[static_cast<std::size_t>(byte) / 16], 1});
  out.text({&digits[static_cast<std::size_t>(byte) % 16], 1});
}

// Each channel goes its own way: after a level, or a run of it, it is silent until the run ends.
void writeColours(PostScriptWriter& out, const Channels& cells) {
  std::array<int, 3> last{-1, -1, -1};
  std::array<std::size_t, 3> silent{};
  for (std::size_t i = 0; i < cells.size(); ++i) {
    for (std::size_t c = 0; c < 3; ++c) {
      const int level = cells[i][c];
      if (silent[c] > 0) {
        --silent[c];
      } else if (level != last[c]) {
        writeByte(out, last[c] = level);
      } else {
        std::size_t run = 1;
        while (run < longestRun && i + run < cells.size() && cells[i + run][c] == level) ++run;
        writeByte(out, repeats + static_cast<int>(run));
        silent[c] = run - 1;
      }
    }
    out.newLineAfter(70);
  }
}

void writeGreys(PostScriptWriter& out, std::span<const int> levels) {
  for (std::size_t i = 0; i < levels.size();) {
    const int level = levels[i++];
    writeByte(out, level);
    while (i < levels.size() && levels[i] == level) {
      std::size_t run = 1;
      while (run < longestRun && i + run < levels.size() && levels[i + run] == level) ++run;
      writeByte(out, repeats + static_cast<int>(run));
      i += run;
    }
    out.newLineAfter(70);
  }
}

}  // namespace

void writePattern(PostScriptWriter& out, const FillPattern& pattern, std::span<const Rgb> table,
                  bool colour) {
  Channels channels;
  std::vector<int> greys;
  for (const int index : pattern.cells) {
    const Rgb& c = table[index < 0 || index >= static_cast<int>(table.size()) ? 1 : index];
    channels.push_back({c.red / 2, c.green / 2, c.blue / 2});
    greys.push_back((30 * c.red + 59 * c.green + 11 * c.blue) / 200);
  }
  out.text("0 <");
  if (colour)
    writeColours(out, channels);
  else
    writeGreys(out, greys);
  out.text("> ").number(static_cast<long long>(pattern.cells.size())).text("UdP").newLine();
}

}  // namespace korvelt
