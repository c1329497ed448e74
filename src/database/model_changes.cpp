#include "database/model_changes.h"

#include <set>

#include "database/open_file.h"

namespace korvelt {
namespace {

enum class Command { None, MayBeUndone, Stands };
Command command = Command::None;
std::set<std::string> toldByCommand;

}  // namespace

void keepChanges() {
  if (command != Command::None) command = Command::Stands;
}

bool changesStand() { return command == Command::Stands; }

bool wasToldByCommand(const std::string& text) { return !toldByCommand.insert(text).second; }

ModelChanges::ModelChanges() : isOuter_(command == Command::None) {
  if (!isOuter_) return;
  command = Command::MayBeUndone;
  toldByCommand.clear();
  for (const auto& directory : openDirectories()) directory->keepOldContents();
}

ModelChanges::~ModelChanges() {
  if (!isOuter_) return;
  command = Command::None;
  for (const auto& directory : openDirectories()) directory->forgetOldContents();
}

bool ModelChanges::undo() {
  if (!isOuter_) return false;
  bool wasChanged = changesStand();
  for (const auto& directory : openDirectories())
    if (command == Command::MayBeUndone && directory->putBackOldContents()) wasChanged = true;
  return wasChanged;
}

}  // namespace korvelt
