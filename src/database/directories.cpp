#include "database/directories.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "database/errors.h"
#include "database/model_file.h"

namespace korvelt {
namespace {
std::vector<std::unique_ptr<Directory>> openDirectories;
}

Directory* DSIDRL(int unit, int number) {
  for (const auto& directory : openDirectories)
    if (directory->unit == unit && directory->number == number) return directory.get();
  return nullptr;
}

int DSDIRO(int unit, int number, DirectoryMode mode, DirectoryShape& shape) {
  if (DSIDRL(unit, number)) return DSERRO(-66, "DSDIRO", {unit, number});
  auto directory = std::make_unique<Directory>(shape.tables, shape.fields, shape.words);
  directory->unit = unit;
  directory->number = number;
  directory->mode = mode;
  directory->title = shape.title;
  makeCurrent(directory.get());
  openDirectories.push_back(std::move(directory));
  return 0;
}

int DSDIRU(int unit, int number) {
  const Directory* directory = DSIDRL(unit, number);
  if (!directory) return DSERRO(-67, "DSDIRU", {unit, number});
  if (directory->descriptionErrors == 0) return 0;
  DSERRO(-60, "DSDIRU", {directory->descriptionErrors, unit, number});
  (void)DSDIRS(unit, number, CloseMode::forget);
  return -60;
}

int DSDIRS(int unit, int number, CloseMode) {
  Directory* directory = DSIDRL(unit, number);
  if (!directory) return DSERRO(-67, "DSDIRS", {unit, number});
  if (currentDirectory == directory) makeCurrent(nullptr);
  std::erase_if(openDirectories, [&](const auto& open) { return open.get() == directory; });
  return 0;
}

}  // namespace korvelt
