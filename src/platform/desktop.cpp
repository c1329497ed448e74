#include "platform/desktop.h"

#include <dlfcn.h>

#include <cstdlib>
#include <filesystem>

#ifdef __SANITIZE_ADDRESS__
// The checked program looks for memory that was never given back. The threads of an open desktop
// can bring this search down, so it is left out then.
static bool isOpen = false;
extern "C" int __lsan_is_turned_off() { return isOpen; }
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
  isOpen = true;
#endif
  return open(whyNot);
}

}  // namespace korvelt
