// The model that the program works on: one file, prefix + name + ".MOD", open from the start-up
// dialog to the end of the run.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/modules.h"
#include "base/call_registry.h"
#include "base/status.h"
#include "database/directories.h"

namespace korvelt {

class DialogCall;
struct Session;

inline constexpr int modelUnit = 12;
inline constexpr int modelDirectory = 1;

// For which program the models are made: for this one, or for the engine alone (engine_program.h).
struct ModelKind {
  const Banner& program;
  std::string_view extension;
  Opening (*openDirectory)(const std::string& fileName, ModelStatus& status);
  bool ofEngineOnly = false;  // they hold the data of its modules
};
const ModelKind& modelKind();
void setModelKind(const ModelKind& kind);  // before a model is opened
std::vector<Module> modulesOfModel();

// The callback of the start-up dialog: opens the model that the person names.
Answer KRVINX(std::string_view action);

// Opens the model that the person names in a start-up dialog: by KRVOPN, or by what stands for it.
Status openChosenModel(DialogCall& call, Status (*open)(std::string_view prefix,
                                                        std::string_view name, ModelStatus status));

// Opens or creates a model and brings it up to date for all modules. After a failure a message has
// said why, no file is open, and the disc holds what it held before.
Status KRVOPN(std::string_view prefix, std::string_view name, ModelStatus status);

bool modelIsOpen();

// The share of KRVOPN inside the file: opens the directory of the model, or creates it in an empty
// file; converts the model of a frame, which another program has made; refuses those of all others;
// and defines the tables of all modules. One that was created or converted counts as new.
[[nodiscard]] Opening KRVDBI(const std::string& fileName, ModelStatus& status);

// Opens the directory of an old model, without its tables, and tells who has made it.
[[nodiscard]] Opening openOldDirectory(Session& writer);

// Defines the tables of all modules in the directory that has just been opened or created.
Status defineTables();

// Two more shares of KRVOPN: the settings that the whole program uses, and the print devices.
Status installSettings(std::string_view prefix, std::string_view name, ModelStatus status);
Status KRVPTI();

}  // namespace korvelt
