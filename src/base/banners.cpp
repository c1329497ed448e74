#include "base/banners.h"

#include <vector>

namespace korvelt {
namespace {

std::vector<Banner>& banners() {
  static std::vector<Banner> filed;
  return filed;
}

}  // namespace

void REGVRS(const Banner& banner) { banners().push_back(banner); }

Banner GETBAN(int number) {
  if (number < 0 || number >= static_cast<int>(banners().size())) return {};
  return banners()[number];
}

}  // namespace korvelt
