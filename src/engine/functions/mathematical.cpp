#include "engine/functions/built_in.h"
namespace korvelt {
const SubLibrary& mathematicalLibrary() {
  static const SubLibrary l;
  return l;
}
const SubLibrary& distributionLibrary() {
  static const SubLibrary l;
  return l;
}
const SubLibrary& logicalLibrary() {
  static const SubLibrary l;
  return l;
}
const SubLibrary& specialFunctionLibrary() {
  static const SubLibrary l;
  return l;
}
}  // namespace korvelt
