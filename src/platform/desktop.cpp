#include "platform/desktop.h"

#include <dlfcn.h>

#include <cstdlib>
#include <filesystem>

#ifdef __SANITIZE_ADDRESS__
// The checked program looks for memory that was never given back. These libraries keep some; and
// the threads that talk to a screen bring the search itself down.
static bool hasScreen = false;
extern "C" const char* __lsan_default_suppressions() {
  return "leak:libfontconfig\nleak:libdbus-1\n";
}
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
extern "C" int __lsan_is_turned_off() { return hasScreen; }
#endif

namespace korvelt {
namespace {

constexpr const char* moduleName = "korvelt-desktop.so";

bool isGiven(const char* variable) {
  const char* const value = std::getenv(variable);
  return value && *value;
}

// Beside the program; programs that stand in a folder below, such as tests, use the same module.
std::filesystem::path modulePath() {
  std::error_code error;
  const auto folder = std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
  const auto beside = folder / moduleName;
  return std::filesystem::exists(beside, error) ? beside : folder.parent_path() / moduleName;
}

}  // namespace

Desktop* openDesktop(std::string& whyNot) {
  if (!isGiven("DISPLAY") && !isGiven("QT_QPA_PLATFORM")) {
    whyNot = "there is no screen: DISPLAY is not set";
    return nullptr;
  }
  static void* const module = dlopen(modulePath().c_str(), RTLD_NOW | RTLD_LOCAL);
  using Open = Desktop*(std::string&);
  const auto open = module ? reinterpret_cast<Open*>(dlsym(module, "openKorveltDesktop")) : nullptr;
  if (!open) {
    std::error_code error;
    whyNot = std::filesystem::exists(modulePath(), error)
                 ? modulePath().string() + " can't be used: its libraries are missing"
                 : "the program was built without them";
    return nullptr;
  }
#ifdef __SANITIZE_ADDRESS__
  hasScreen = !isGiven("QT_QPA_PLATFORM");
#endif
  return open(whyNot);
}

}  // namespace korvelt
