#include "ui/windows/icons.h"

#include <map>
#include <string>

#include "base/text.h"

namespace korvelt {
namespace {

// A drawing on 16 by 16 units, y upwards: a letter for the colour, in capitals for an area, in
// small letters for a line, then its points.
struct Drawing {
  std::string_view name;
  std::string_view shapes;
};

// K black, W white, G grey, B blue, R red, Y yellow.
constexpr Drawing drawings[] = {
    // Tools of the main window.
    {"TTYInp", "K 1 2 15 2 15 14 1 14;w 3 11 6 8.5 3 6;w 8 5 12 5"},
    {"JnlO",
     "Y 1 3 13 3 13 11 7 11 6 13 1 13;k 1 3 13 3 13 11 7 11 6 13 1 13 1 3;"
     "b 8 7 14 7;b 12 9 14 7 12 5"},
    {"JnlC",
     "Y 1 3 13 3 13 11 7 11 6 13 1 13;k 1 3 13 3 13 11 7 11 6 13 1 13 1 3;"
     "r 7 4 14 10;r 7 10 14 4"},
    {"Cut", "k 4 15 10 5;k 12 15 6 5;b 3 5 6 5 6 2 3 2 3 5;b 10 5 13 5 13 2 10 2 10 5"},
    {"Copy",
     "W 2 5 9 5 9 14 2 14;k 2 5 9 5 9 14 2 14 2 5;W 6 2 14 2 14 11 6 11;"
     "k 6 2 14 2 14 11 6 11 6 2;b 8 8 12 8;b 8 5 12 5"},
    {"Paste",
     "Y 2 2 12 2 12 14 2 14;k 2 2 12 2 12 14 2 14 2 2;G 5 13 9 13 9 15.5 5 15.5;"
     "W 6 1 14 1 14 10 6 10;k 6 1 14 1 14 10 6 10 6 1;b 8 7 12 7;b 8 4 12 4"},
    {"Status",
     "W 3 1 13 1 13 15 3 15;k 3 1 13 1 13 15 3 15 3 1;b 5 12 11 12;b 5 9 11 9;"
     "b 5 6 9 6;r 9 3 10.5 1.5 14 6"},
    // Options: of prints, displays and their parts.
    {"StPri",
     "W 4 9 12 9 12 15 4 15;k 4 9 4 15 12 15 12 9;G 1 4 15 4 15 9 1 9;"
     "k 1 4 15 4 15 9 1 9 1 4;W 4 1 12 1 12 5 4 5;k 4 1 12 1 12 5 4 5 4 1"},
    {"StDis",
     "G 1 4 15 4 15 15 1 15;B 2.5 5.5 13.5 5.5 13.5 13.5 2.5 13.5;"
     "k 1 4 15 4 15 15 1 15 1 4;k 8 4 8 2;k 4 1.5 12 1.5"},
    {"StPlo", "W 2 1 14 1 14 15 2 15;k 2 1 14 1 14 15 2 15 2 1;r 4 4 7 9 9 7 12 12"},
    {"StDrw", "Y 3 1 7 3 14 12 11 15 3 5;k 3 1 7 3 14 12 11 15 3 5 3 1;K 3 1 5 2 3 3"},
    {"StTit", "k 2 14 14 14;k 8 14 8 2;k 5 2 11 2;k 2 14 2 11;k 14 14 14 11"},
    {"StCmp",
     "G 3 1 13 1 13 15 3 15;k 3 1 13 1 13 15 3 15 3 1;W 5 10 7 10 7 13 5 13;"
     "W 9 10 11 10 11 13 9 13;W 5 5 7 5 7 8 5 8;W 9 5 11 5 11 8 9 8"},
    {"StGLi", "b 1 12 15 12;r 1 8 15 8;k 1 4 15 4;B 7 11 9 11 9 13 7 13;R 7 7 9 7 9 9 7 9"},
    {"StGHi",
     "B 2 2 5 2 5 7 2 7;B 5 2 8 2 8 14 5 14;B 8 2 11 2 11 10 8 10;B 11 2 14 2 14 5 11 5;"
     "k 2 2 2 7 5 7 5 14 8 14 8 10 11 10 11 5 14 5 14 2;k 1 2 15 2"},
    {"StGX", "k 2 15 2 3;r 2 3 15 3;r 13 5 15 3 13 1;k 6 12 12 6;k 12 12 6 6"},
    {"StGY", "r 2 1 2 15;r 1 13 2 15 3.5 13;k 2 3 15 3;k 6 12 9 9 12 12;k 9 9 9 5"},
};

Rgb colourOf(char letter) {
  switch (letter) {
    case 'W':
      return {255, 255, 255};
    case 'G':
      return {176, 184, 192};
    case 'B':
      return {40, 90, 200};
    case 'R':
      return {200, 40, 40};
    case 'Y':
      return {250, 215, 110};
    default:
      return {40, 40, 40};
  }
}

Picture drawn(std::string_view shapes) {
  constexpr double side = 16;
  Picture picture;
  while (!shapes.empty()) {
    const std::string shape(shapes.substr(0, shapes.find(';')));
    shapes.remove_prefix(std::min(shape.size() + 1, shapes.size()));
    const bool isArea = shape[0] >= 'A' && shape[0] <= 'Z';
    const auto first = static_cast<std::uint32_t>(picture.points.size());
    const char* rest = shape.c_str() + 1;
    for (char* end;; rest = end) {
      const double x = std::strtod(rest, &end);
      if (end == rest) break;
      const double y = std::strtod(end, &end);
      picture.points.push_back({x / side, y / side});
    }
    constexpr int solid = 1, lineWidth = 60;
    picture.shapes.push_back({isArea ? Picture::Kind::Area : Picture::Kind::Line,
                              colourOf(CsUpper(shape.substr(0, 1))[0]), solid, lineWidth, first,
                              static_cast<std::uint32_t>(picture.points.size()) - first});
  }
  return picture;
}

}  // namespace

const Picture* iconNamed(std::string_view name) {
  static std::map<std::string_view, Picture> pictures;
  for (const Drawing& drawing : drawings)
    if (CsEqualNc(drawing.name, name)) {
      if (!pictures.contains(drawing.name)) pictures[drawing.name] = drawn(drawing.shapes);
      return &pictures[drawing.name];
    }
  return nullptr;
}

}  // namespace korvelt
