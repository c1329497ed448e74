// The elements of a metafile, and the three ways to write them.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "platform/picture.h"

namespace korvelt {

// A choice: its number, and its name in clear text.
struct Keyword {
  int number;
  std::string_view name;
};

// A real number that the binary encoding writes in floating point.
struct FloatingPoint {
  double value;
};

// A point is in the units of the metafile.
using ElementValue = std::variant<int, double, FloatingPoint, Keyword, Rgb, PagePoint, std::string,
                                  std::vector<int>>;

struct ElementCode {
  int group, number;
  bool operator==(const ElementCode&) const = default;
};

namespace element {
inline constexpr ElementCode beginMetafile{0, 1}, endMetafile{0, 2}, beginPicture{0, 3},
    beginPictureBody{0, 4}, endPicture{0, 5}, version{1, 1}, description{1, 2}, vdcType{1, 3},
    integerPrecision{1, 4}, realPrecision{1, 5}, indexPrecision{1, 6}, colourPrecision{1, 7},
    colourIndexPrecision{1, 8}, maximumColourIndex{1, 9}, colourValueExtent{1, 10},
    elementList{1, 11}, defaultsReplacement{1, 12}, characterSetList{1, 14}, scalingMode{2, 1},
    markerSizeMode{2, 4}, vdcExtent{2, 6}, backgroundColour{2, 7}, vdcRealPrecision{3, 2},
    polyline{4, 1}, polymarker{4, 3}, text{4, 4}, polygon{4, 7}, lineType{5, 2}, lineWidth{5, 3},
    lineColour{5, 4}, markerType{5, 6}, markerSize{5, 7}, markerColour{5, 8}, textFont{5, 10},
    textPrecision{5, 11}, characterExpansion{5, 12}, textColour{5, 14}, characterHeight{5, 15},
    characterOrientation{5, 16}, characterSet{5, 19}, interiorStyle{5, 22}, fillColour{5, 23},
    patternTable{5, 32}, patternSize{5, 33}, colourTable{5, 34};
}  // namespace element

struct MetafileEncoding {
  using Values = std::vector<ElementValue>;

  // The bytes of an element, and those of the defaults that these elements make.
  std::string (*write)(ElementCode code, const Values& values);
  std::string (*writeDefaults)(const std::string& elements);

  // What a metafile says of its own numbers.
  Values integerPrecision, realPrecision, indexPrecision, colourPrecision, colourIndexPrecision;
  Values elementList;
  Values usualCells;  // says that a pattern's cells are written like other colours
};

const MetafileEncoding& binaryEncoding();
const MetafileEncoding& characterEncoding();
const MetafileEncoding& clearTextEncoding();

}  // namespace korvelt
