#include "ui/expressions/random_numbers.h"

#include <chrono>
#include <cmath>
#include <cstdint>
#include <random>

namespace korvelt {
namespace {

// Two sequences, mixed bit by bit: a linear congruential one, and one whose next word is the sum of
// the last two modulo 2^32 - 99. The sum works on the low 30 bits and the high 2 bits by
// themselves; when the low parts give a carry, the later word is added once more.
class RandomNumbers {
 public:
  explicit RandomNumbers(unsigned seed) {
    // The standard fixes the numbers of this generator, so a seed means the same on every machine.
    std::minstd_rand start(seed);
    beforeLast_ = static_cast<std::uint32_t>(start());
    last_ = static_cast<std::uint32_t>(start());
    congruential_ = static_cast<std::uint32_t>(start());
  }

  double next() {
    congruential_ = 129 * congruential_ + 907633385;
    const std::uint32_t sum = nextSum();
    beforeLast_ = last_;
    last_ = sum;
    return std::ldexp(congruential_ ^ sum, -32);
  }

 private:
  static constexpr std::uint32_t carry = 1U << 30;
  static std::uint32_t low(std::uint32_t word) { return word % carry; }
  static std::uint32_t high(std::uint32_t word) { return word / carry; }

  std::uint32_t nextSum() const {
    std::uint32_t lows = low(beforeLast_) + low(last_);
    std::uint32_t highs = high(beforeLast_) + high(last_);
    const auto reduce = [&] {
      if (highs < 4) return;
      highs -= 4;
      lows += 99;
    };
    if (lows >= carry) {
      lows += low(last_);
      highs += high(last_);
    }
    reduce();
    if (lows >= carry) {
      lows -= carry;
      ++highs;
    }
    reduce();
    return highs * carry + lows;
  }

  std::uint32_t beforeLast_, last_, congruential_;
};

RandomNumbers seededBy(unsigned seed) {
  const auto clock = std::chrono::system_clock::now().time_since_epoch().count();
  return RandomNumbers(seed != 0 ? seed : static_cast<unsigned>(clock));
}

RandomNumbers& numbers() {
  static RandomNumbers sequence = seededBy(0);
  return sequence;
}

}  // namespace

void seedRandomNumbers(unsigned seed) { numbers() = seededBy(seed); }

double nextRandomNumber() { return numbers().next(); }

}  // namespace korvelt
