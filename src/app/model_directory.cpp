#include <algorithm>
#include <string>

#include "app/model.h"
#include "app/program.h"
#include "base/messages.h"
#include "base/text.h"
#include "database/directories.h"
#include "database/id_dictionary.h"
#include "database/session_record.h"
#include "frame/model/tables.h"

namespace korvelt {
namespace {

constexpr int dataVersion = 1;  // of the tables and what they mean

// Who writes models of frames, and the first version of them that can be read.
constexpr std::string_view frameProgram = "LORIMBECK";
constexpr int oldestFrameVersion = 2;

// Thousands of fatigue points, each with the transfer functions of a frame, take all that an
// address can reach. Room that is not used takes no place in the file or in memory.
DirectoryShape modelShape() {
  return {.title = "Input data and results data for KORVELT",
          .tables = 144,
          .fields = 432,
          .words = largestSpace};
}

// A notice in a frame. Of a long file name it shows the end.
void announce(std::string_view notice, std::string_view fileName) {
  constexpr int width = 64;
  const std::string rule = "+" + std::string(width, '=') + "+";
  const auto framed = [](std::string_view text) {
    text.remove_prefix(text.size() - std::min<std::size_t>(text.size(), width));
    return "|" + padded(CSEDIT(text, Edit::Centre, width), width) + "|";
  };
  say(Level::Information, {"", rule, framed(""), framed("........ Please wait .........."),
                           framed(notice), framed(fileName), framed(""), rule, ""});
}

Opening refuseData() {
  say(Level::Information, "");
  say(Level::Warning, {"Internal data structure is not readable.", "Cannot use this database"});
  say(Level::Information, "");
  return Opening::Failed;
}

Opening refuseVersion(const Session& writer) {
  say(Level::Information, "");
  line("WARNING: Cannot use this database.");
  line("");
  line("This version of KORVELT :", programBanner.version, "requires");
  line("KORVELT database version:", dataVersion);
  line("or LORIMBECK database version:", oldestFrameVersion, "or higher");
  line("");
  line("Database was created by :", writer.program);
  line("Program version         :", writer.version);
  line("Database version        :", writer.dataVersion);
  line("Database title          :", writer.title);
  MSGUSE(Level::SevereError);
  return Opening::Failed;
}

Session ownSession() {
  return {.program = std::string(programBanner.program),
          .version = std::string(programBanner.version),
          .dataVersion = dataVersion,
          .title = modelShape().title};
}

Opening create(const std::string& fileName) {
  announce("Initializing the KORVELT model file", fileName);
  DirectoryShape shape = modelShape();
  const Opening created = DSDIRO(modelUnit, modelDirectory, DirectoryMode::Create, shape);
  if (created != Opening::Done) return created;
  Session first = ownSession();
  return defineTables() == Status::Ok && DASESS(SessionAction::Init, first) == Status::Ok
             ? Opening::Done
             : Opening::Failed;
}

bool isOwn(const Session& writer) { return writer.program == programBanner.program; }

bool isReadable(const Session& writer) {
  if (isOwn(writer)) return writer.dataVersion == dataVersion;
  return writer.program == frameProgram && writer.dataVersion >= oldestFrameVersion;
}

// The model of a frame becomes one of this program when it is opened for the first time.
Opening open(const std::string& fileName, bool& isConverted) {
  Session writer;
  if (const Opening opened = openOldDirectory(writer); opened != Opening::Done) return opened;
  const bool hasFrame = writer.program == frameProgram;
  if (hasFrame) {
    Session last;
    if (DASESS(SessionAction::Last, last) != Status::Ok) return refuseData();
    if (isOwn(last)) writer = last;
  }
  if (!isReadable(writer)) return refuseVersion(writer);
  isConverted = !isOwn(writer);
  announce(isConverted ? "Converting a LORIMBECK model file to KORVELT"
           : hasFrame  ? "Accessing an OLD model file containing data from LORIMBECK"
                       : "Accessing an OLD model file",
           fileName);
  if (hasFrame) defineFrameTables();
  if (defineTables() != Status::Ok) return Opening::Failed;
  Session own = ownSession();
  return isConverted && DASESS(SessionAction::Change, own) != Status::Ok ? refuseData()
                                                                         : Opening::Done;
}

}  // namespace

Opening openOldDirectory(Session& writer) {
  DirectoryShape shape;
  const Opening opened = DSDIRO(modelUnit, modelDirectory, DirectoryMode::ReadWrite, shape);
  if (opened != Opening::Done) return opened;
  return !DEIDFN() || DEADM(AdministrationAction::Read, writer) != Status::Ok ? refuseData()
                                                                              : Opening::Done;
}

Status defineTables() {
  for (const Module& module : modulesOfModel())
    if (module.defineTables) module.defineTables();
  if (DSDIRU(modelUnit, modelDirectory) != Status::Ok) return Status::Failed;
  return DEIDRG();
}

Opening KRVDBI(const std::string& fileName, ModelStatus& status) {
  DirectoryInquiry directory;
  if (DSDIRI(modelUnit, modelDirectory, directory) != Status::Ok) return Opening::Failed;
  bool isConverted = false;
  const Opening opened = directory.defined ? open(fileName, isConverted) : create(fileName);
  status = directory.defined && !isConverted ? ModelStatus::IsOld : ModelStatus::IsNew;
  return opened;
}

}  // namespace korvelt
