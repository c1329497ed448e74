// Objects as a whole: copied, renamed, deleted and protected, with all that belongs to them and all
// that refers to them.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/status.h"
#include "engine/basis/finding.h"

namespace korvelt {

// Renames an object and everything that knows it by its name.
Status PIRENA(ModelObject kind, std::string_view oldName, std::string_view newName);

// A new object with the same definition.
Status PICOVA(std::string_view oldName, std::string_view newName);
Status PICOEV(std::string_view oldName, std::string_view newName);

// Deletes variables, events, functions, sub-libraries or results with all that would otherwise
// point at nothing, and tells what else has changed. Returns the names that do not exist.
std::vector<std::string> PIDEOB(ModelObject kind, const std::vector<std::string>& names);
void deleteAll(ModelObject kind);

// One record of these kinds.
void PDDERE(ModelObject kind, int record);

// Protects an object from the engineer; the application does so with what it makes.
void PISTWP(ModelObject kind, std::string_view name);
// True also when it does not exist.
bool PIISWP(ModelObject kind, std::string_view name);
// Whether dialogs keep to the protection. Who looks for a fault can switch it off.
bool PDWRPR();
void setPDWRPR(bool on);

// Lists in dialogs show variables and events. The dialogs leave functions here (CBLSVA and CBLSEV)
// that are called whenever one was created, changed or renamed, and before it is deleted.
//
// Who makes objects of other data leaves a function here that makes them anew, where an object
// depends on them that the engineer is going to analyse. Failed after a message.
struct ObjectHooks {
  std::function<void(int variable)> variableChanged = [](int) {};
  std::function<void(int event)> eventChanged = [](int) {};
  std::function<Status(int object)> beforeAnalysis = [](int) { return Status::Ok; };
};
ObjectHooks& objectHooks();

}  // namespace korvelt
