// The clear-text encoding, ISO 8632-4: a line for the name of an element, one for each value, and
// one for its end.
#include "base/number_fields.h"
#include "base/numbers.h"
#include "graphics/drivers/metafile/encoding.h"

namespace korvelt {
namespace {

std::string_view nameOf(ElementCode code) {
  struct Name {
    ElementCode code;
    std::string_view name;
  };
  using namespace element;
  static constexpr Name names[] = {{beginMetafile, "Beg_MF"},
                                   {endMetafile, "End_MF"},
                                   {beginPicture, "BegPic"},
                                   {beginPictureBody, "BegPicBody"},
                                   {endPicture, "EndPic"},
                                   {version, "MF_Version"},
                                   {description, "MF_Desc"},
                                   {vdcType, "VDC_Type"},
                                   {integerPrecision, "INTEGER_Prec"},
                                   {realPrecision, "REAL_Prec"},
                                   {indexPrecision, "INDEX_Prec"},
                                   {colourPrecision, "ColrPrec"},
                                   {colourIndexPrecision, "ColrIndexPrec"},
                                   {maximumColourIndex, "MaxColrIndex"},
                                   {colourValueExtent, "ColrValueExt"},
                                   {elementList, "MF_ElemList"},
                                   {characterSetList, "CharSetList"},
                                   {scalingMode, "ScaleMode"},
                                   {markerSizeMode, "MarkerSizeMode"},
                                   {vdcExtent, "VDC_Ext"},
                                   {backgroundColour, "BackColr"},
                                   {vdcRealPrecision, "VDC_RealPrec"},
                                   {polyline, "Line"},
                                   {polymarker, "Marker"},
                                   {text, "Text"},
                                   {polygon, "Polygon"},
                                   {lineType, "LineType"},
                                   {lineWidth, "LineWidth"},
                                   {lineColour, "LineColr"},
                                   {markerType, "MarkerType"},
                                   {markerSize, "MarkerSize"},
                                   {markerColour, "MarkerColr"},
                                   {textFont, "TextFontIndex"},
                                   {textPrecision, "TextPrec"},
                                   {characterExpansion, "CharExpan"},
                                   {textColour, "TextColr"},
                                   {characterHeight, "CharHeight"},
                                   {characterOrientation, "CharOri"},
                                   {characterSet, "CharSetIndex"},
                                   {interiorStyle, "IntStyle"},
                                   {fillColour, "FillColr"},
                                   {patternTable, "PatTable"},
                                   {patternSize, "PatSize"},
                                   {colourTable, "ColrTable"}};
  for (const Name& name : names)
    if (name.code == code) return name.name;
  return "";
}

struct Writer {
  std::string operator()(int value) const { return integerField(value, 6); }
  std::string operator()(double value) const {
    constexpr int significantDigits = 5, width = 11;
    const std::string text = CSDBLT(value, significantDigits);
    return std::string(text.size() < width ? width - text.size() : 0, ' ') + text;
  }
  std::string operator()(FloatingPoint number) const { return (*this)(number.value); }
  std::string operator()(const Keyword& keyword) const { return std::string(keyword.name); }
  std::string operator()(const Rgb& c) const {
    return integerField(c.red, 3) + ',' + integerField(c.green, 3) + ',' + integerField(c.blue, 3);
  }
  std::string operator()(PagePoint p) const {
    return '(' + (*this)(p.x) + ',' + (*this)(p.y) + ')';
  }
  // A quote inside is written twice.
  std::string operator()(const std::string& text) const {
    std::string quoted = "\"";
    for (const char c : text) quoted += c == '"' ? "\"\"" : std::string(1, c);
    return quoted + '"';
  }
  std::string operator()(const std::vector<int>& list) const {
    constexpr std::size_t inOneLine = 8;
    std::string text;
    for (std::size_t i = 0; i < list.size(); ++i) {
      if (i > 0) text += i % inOneLine == 0 ? "\n  " : "  ";
      text += (*this)(list[i]);
    }
    return text;
  }
};

std::string write(ElementCode code, const MetafileEncoding::Values& values) {
  std::string lines = ' ' + std::string(nameOf(code)) + '\n';
  for (const ElementValue& value : values) lines += "    " + std::visit(Writer(), value) + '\n';
  return lines + " ;\n";
}

std::string writeDefaults(const std::string& elements) {
  return " BegMF_Defaults ;\n" + elements + " EndMF_Defaults\n ;\n";
}

}  // namespace

const MetafileEncoding& clearTextEncoding() {
  static const MetafileEncoding encoding{write,
                                         writeDefaults,
                                         {-32767, 32767},
                                         {-32767.0, 32767.0, 5},
                                         {-8191, 8191},
                                         {255},
                                         {32767},
                                         {std::string("DRAWINGPLUS")},
                                         {0}};
  return encoding;
}

}  // namespace korvelt
