#include "numerics/machine_constants.h"

#include <array>
#include <cstdio>
#include <limits>

#include "base/end_process.h"

namespace korvelt {

namespace {

constexpr std::array integers{5,          6, 7,  6,    32,  4,  2,    31,
                              2147483647, 2, 24, -127, 127, 56, -127, 127};
constexpr std::array singles{1.17549449E-38F, 1.7014118E+38F, 5.9604645E-08F, 1.1920929E-07F,
                             0.30102995F};
constexpr std::array doubles{2.225073859E-308, 1.797693134E+308, 1.110223024625157E-16,
                             2.220446049250314E-16, 0.3010299956639812};

template <typename T, std::size_t n>
T entry(const std::array<T, n>& table, int i) {
  if (i < 1 || i > static_cast<int>(n)) return std::numeric_limits<T>::quiet_NaN();
  return table[static_cast<std::size_t>(i) - 1];
}

}  // namespace

int I1MACH(int i) {
  if (i < 1 || i > static_cast<int>(integers.size())) {
    std::puts("1ERROR    1 IN I1MACH - I OUT OF BOUNDS");
    endProcess(1);
  }
  return entry(integers, i);
}

float R1MACH(int i) { return entry(singles, i); }

double D1MACH(int i) { return entry(doubles, i); }

}  // namespace korvelt
