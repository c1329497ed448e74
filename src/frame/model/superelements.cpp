#include "frame/model/superelements.h"

#include "base/messages.h"
#include "base/paths.h"
#include "database/searches.h"
#include "database/settings.h"
#include "database/standard_settings.h"
#include "fefiles/results_file.h"
#include "frame/model/tables.h"

namespace korvelt {
namespace {

constexpr std::string_view currentKey = "SUPERELEMENT", loadSetKey = "LOADSET";

// To be called in directory 1.
int find(std::string_view name) {
  if (!frame::superelements.exists()) return noRecord;
  return DSKEYC(frame::superelements.name, name.empty() ? DAGETC(currentKey) : std::string(name));
}

}  // namespace

int SUPDIR(std::string_view name, DirectoryName& directory) {
  const InDirectory first(DASDIR());
  const int superelement = find(name);
  if (superelement == noRecord) {
    line("I Cannot Find Superelement", name);
    line("Please try again!. If in doubt to the superelements");
    line("stored in your database, use : PRINT SUPERELEMENTS");
    return 1;
  }
  directory = {DASDIR().unit, get(superelement, frame::superelements.directory)};
  return 0;
}

int setSUPDIR(std::string_view name, DirectoryName& directory) {
  if (SUPDIR(name, directory) != 0) return 1;
  if (!name.empty()) DACHTC(currentKey, name);
  return 0;
}

double unitsPerMetre() {
  const InDirectory first(DASDIR());
  const int superelement = find("");
  return superelement == noRecord ? 1 : get(superelement, frame::superelements.unitsPerMetre);
}

int FCSELR(std::string_view name) {
  const InDirectory first(DASDIR());
  const int loadSet = frame::loadSets.exists() ? DSKEYC(frame::loadSets.name, name) : noRecord;
  if (loadSet == noRecord) {
    line("There is no load set", name);
    return 1;
  }
  const std::string file = get(loadSet, frame::loadSets.fileName);
  const std::string folder = UtDirPart(get(fileSettings.resultsPrefix)).value_or("");
  if (OPEN73(get(loadSet, frame::loadSets.file), folder, file, "") != ResultsFile::Results)
    return 1;
  DACHTC(loadSetKey, name);
  return 0;
}

int FCSELS(std::string_view name, int& superelement) {
  const InDirectory first(DASDIR());
  const int found = find(name);
  if (found == noRecord || CSEL73(get(found, frame::superelements.number)) != 0) return 1;
  superelement = found;
  if (!name.empty()) DACHTC(currentKey, name);
  return 0;
}

int selectResults(int fileIndex) {
  const int status = FSEL73(fileIndex);
  int superelement = noRecord;
  return status != 0 ? status : FCSELS("", superelement);
}

}  // namespace korvelt
