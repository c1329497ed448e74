#include <algorithm>
#include <string>

#include "app/model.h"
#include "app/program.h"
#include "base/messages.h"
#include "base/text.h"
#include "database/directories.h"
#include "database/id_dictionary.h"
#include "database/session_record.h"

namespace korvelt {
namespace {

constexpr int dataVersion = 1;  // of the tables and what they mean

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
  say(0, {"", rule, framed(""), framed("........ Please wait .........."), framed(notice),
          framed(fileName), framed(""), rule, ""});
}

int refuse() {
  say(0, {""});
  say(2, {"Internal data structure is not readable.", "Cannot use this database"});
  say(0, {""});
  return -1;
}

int refuseVersion(const Session& writer) {
  say(0, {""});
  line("WARNING: Cannot use this database.");
  line("");
  line("This version of KORVELT :", programBanner.version, "requires");
  line("KORVELT database version:", dataVersion);
  line("");
  line("Database was created by :", writer.program);
  line("Program version         :", writer.version);
  line("Database version        :", writer.dataVersion);
  line("Database title          :", writer.title);
  MSGUSE(5);
  return -1;
}

int defineTables() {
  for (const Module& module : modules())
    if (module.defineTables) module.defineTables();
  if (int failed = DSDIRU(modelUnit, modelDirectory)) return failed;
  return DEIDRG();
}

int create(const std::string& fileName) {
  announce("Initializing the KORVELT model file", fileName);
  DirectoryShape shape = modelShape();
  if (int failed = DSDIRO(modelUnit, modelDirectory, DirectoryMode::Create, shape)) return failed;
  if (int failed = defineTables()) return failed;
  Session first{.program = std::string(programBanner.program),
                .version = std::string(programBanner.version),
                .dataVersion = dataVersion,
                .title = shape.title};
  return DASESS(SessionAction::Init, first);
}

int open(const std::string& fileName) {
  DirectoryShape shape;
  if (int failed = DSDIRO(modelUnit, modelDirectory, DirectoryMode::ReadWrite, shape))
    return failed;
  Session writer;
  if (DEIDFN() != 0 || DEADM(AdministrationAction::Read, writer) != 0) return refuse();
  if (writer.program != programBanner.program || writer.dataVersion != dataVersion)
    return refuseVersion(writer);
  announce("Accessing an OLD model file", fileName);
  return defineTables();
}

}  // namespace

int KRVDBI(const std::string& fileName, ModelStatus& status) {
  DirectoryInquiry directory;
  if (int failed = DSDIRI(modelUnit, modelDirectory, directory)) return failed;
  status = directory.defined ? ModelStatus::IsOld : ModelStatus::IsNew;
  return directory.defined ? open(fileName) : create(fileName);
}

}  // namespace korvelt
