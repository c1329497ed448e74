#include "base/clock.h"

#include <chrono>
#include <cstdlib>
#include <ctime>

namespace korvelt {
namespace {

std::string localTime(const char* format) {
  std::time_t now = std::time(nullptr);
  std::tm parts = *std::localtime(&now);
  char text[32];
  return {text, std::strftime(text, sizeof text, format, &parts)};
}

}  // namespace

int UTCPUT(int since) {
  auto ticks = static_cast<std::int64_t>(std::clock());
  return static_cast<int>(ticks * 100 / CLOCKS_PER_SEC) - since;
}

int UTELAP(int since) {
  using Clock = std::chrono::steady_clock;
  static const Clock::time_point start = Clock::now();
  auto seconds = std::chrono::duration_cast<std::chrono::seconds>(Clock::now() - start).count();
  return static_cast<int>(seconds * 100) - since;
}

std::string UTTIME() { return localTime("%H:%M:%S"); }
std::string UTDATE() { return UTDCNV(UTDTRW()); }
std::string UTDTRW() { return localTime("%Y%m%d"); }

std::string UTDCNV(std::string_view date) {
  static constexpr std::string_view months = "JANFEBMARAPRMAYJUNJULAUGSEPOCTNOVDEC";
  std::string digits(date.substr(0, 8));
  digits.resize(8, ' ');
  auto month = std::strtoul(digits.substr(4, 2).c_str(), nullptr, 10);
  std::string_view name = month >= 1 && month <= 12 ? months.substr(3 * (month - 1), 3) : "   ";
  return digits.substr(6, 2) + "-" + std::string(name) + "-" + digits.substr(0, 4);
}

}  // namespace korvelt
