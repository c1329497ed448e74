#include "engine/basis/number_texts.h"

#include "base/numbers.h"
#include "base/text.h"

namespace korvelt {

bool CVTXRL(std::string_view text, double& number) {
  if (CsIsBlank(text)) return false;
  const bool startsLikeOne = std::string_view("1234567890.+-").find(text.front()) != text.npos;
  return startsLikeOne && CSTDBL(text, number);
}

std::string RPFMRL(double number) { return CSDBLT(number, 9, 16); }

std::string exactLabel(double number) {
  const std::string text = RPFMRL(number);
  double again = 0;
  return CVTXRL(text, again) && again == number ? text : exactText(number);
}

}  // namespace korvelt
