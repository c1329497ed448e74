#include "app/model.h"

#include "base/files.h"
#include "base/messages.h"
#include "base/paths.h"
#include "base/text.h"
#include "database/model_file.h"
#include "ui/dialogs/dialog_callback.h"

namespace korvelt {
namespace {

constexpr std::string_view extension = ".MOD";
constexpr std::size_t longestModelFileName = 132;

// A file that is not there, or has a name that can't be used, is refused before anything is
// touched.
bool isAcceptable(std::string_view name, const std::string& fileName, ModelStatus status) {
  if (CsIsBlank(name)) {
    say(102, {"No Model name specified"});
    return false;
  }
  if (fileName.size() > longestModelFileName) {
    say(102, {"The name of the database file is too long:", fileName,
              "Prefix, name and .MOD may have 132 characters together."});
    return false;
  }
  if (const auto folder = UtDirPart(fileName); folder && !UtAccess(*folder, Access::Exists)) {
    say(102, {"Cannot find the folder:", *folder, "Create it first, or give another prefix."});
    return false;
  }
  if (status == ModelStatus::IsOld && !UtAccess(fileName, Access::Exists)) {
    say(102, {"Cannot find the database file:", fileName,
              "Give the prefix and the name of an existing one, or the status New."});
    return false;
  }
  return true;
}

// What the person can do about the error for which the database has refused a file.
void advise(int error) {
  switch (error) {
    case -11:  // cannot be opened
      say(0, {"Close it in other programs, or choose a folder that you may write to."});
      break;
    case -12:  // no room for it
    case -14:  // cannot be written
      say(0, {"Make room on the disc, or choose another folder."});
      break;
    case -13:  // cannot be read
    case -16:  // made by something else
    case -17:  // of another version
    case -18:  // with impossible sizes
      say(0, {"This is no model, or a damaged one. Choose another one, such as its copy .bak."});
      break;
  }
}

int openFile(const std::string& fileName, ModelStatus status) {
  constexpr int notClosedProperly = -19;  // which a message has told
  int directories = 10;
  const int result =
      DSDBFO(modelUnit, status == ModelStatus::IsNew ? FileStatus::Create : FileStatus::Open,
             fileName, directories);
  return result == notClosedProperly ? 0 : result;
}

int setUp(std::string_view prefix, std::string_view name, ModelStatus status) {
  if (int failed = KRVDBI(UTFNAM(prefix, name, extension), status)) return failed;
  if (int failed = installSettings(prefix, name, status)) return failed;
  if (int failed = KRVPTI()) return failed;
  for (const Module& module : modules())
    if (module.installDefaults)
      if (int failed = module.installDefaults(status)) return failed;
  // A new model that doesn't fit on the disc is none; an old one can still be looked at.
  return status == ModelStatus::IsNew ? savePoint() : 0;
}

}  // namespace

int KRVINX(std::string_view action) {
  return dialogCallback("KRVINX", action, [](DialogCall& call) {
    if (call.action == "Initiate+Upd") return 0;
    if (call.action != "Initiate+Acc") return call.unknownAction();
    std::string prefix, name, status;
    if (!call.get("Prefix", "Model prefix", prefix) || !call.get("Model", "Model name", name) ||
        !call.get("Status", "Model status", status))
      return 1;
    const bool isNew = CsEqualNc(CsTrim(status), "NEW");
    return KRVOPN(prefix, name, isNew ? ModelStatus::IsNew : ModelStatus::IsOld) == 0 ? 0 : 1;
  });
}

int KRVOPN(std::string_view prefix, std::string_view name, ModelStatus status) {
  const std::string fileName = UTFNAM(prefix, name, extension);
  if (!isAcceptable(name, fileName, status)) return 1;
  int failed = openFile(fileName, status);
  if (!failed) {
    failed = setUp(prefix, name, status);
    if (!failed) return 0;
    MSGUST(2);
    const bool isNew = status == ModelStatus::IsNew;
    (void)DSDBFS(modelUnit, isNew ? CloseMode::Remove : CloseMode::Forget);
  }
  advise(failed);
  return failed;
}

bool modelIsOpen() { return DSIDRL(modelUnit, modelDirectory) != nullptr; }

}  // namespace korvelt
