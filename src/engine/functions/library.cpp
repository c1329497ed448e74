// Which sub-library has which number.
#include <array>
#include <cstddef>

#include "engine/functions/built_in.h"
#include "engine/functions/function.h"

namespace korvelt {
namespace {

constexpr std::array builtIn = {miscellaneousLibrary, mathematicalLibrary, distributionLibrary,
                                logicalLibrary, specialFunctionLibrary};

}  // namespace

std::vector<SubLibrary>& FUNCLB() {
  static std::vector<SubLibrary> application;
  return application;
}

int functionLibraries() { return builtIn.size() + FUNCLB().size(); }

const SubLibrary* functionLibrary(int subLibrary) {
  if (subLibrary < 1 || subLibrary > functionLibraries()) return nullptr;
  const auto place = static_cast<std::size_t>(subLibrary - 1);
  return place < builtIn.size() ? &builtIn[place]() : &FUNCLB()[place - builtIn.size()];
}

const LibraryFunction* FUNLBR(int subLibrary, int function) {
  const SubLibrary* library = functionLibrary(subLibrary);
  if (library == nullptr || function < 1 || function > static_cast<int>(library->functions.size()))
    return nullptr;
  return &library->functions[function - 1];
}

}  // namespace korvelt
