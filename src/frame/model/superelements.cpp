#include "frame/model/superelements.h"

#include "base/paths.h"
#include "base/refusal.h"
#include "database/searches.h"
#include "database/standard_settings.h"
#include "fefiles/results_file.h"
#include "frame/model/tables.h"

namespace korvelt {
namespace {

// To be called in directory 1.
int find(std::string_view name) {
  if (!frame::superelements.exists()) return noRecord;
  return DSKEYC(frame::superelements.name,
                name.empty() ? get(currentSuperelement) : std::string(name));
}

}  // namespace

Status SUPDIR(std::string_view name, DirectoryName& directory) {
  const InDirectory first(DASDIR());
  const int superelement = find(name);
  if (superelement == noRecord) {
    line("I Cannot Find Superelement", name);
    line("Please try again!. If in doubt to the superelements");
    return refuse("stored in your database, use : PRINT SUPERELEMENTS");
  }
  directory = {DASDIR().unit, get(superelement, frame::superelements.directory)};
  return Status::Ok;
}

Status setSUPDIR(std::string_view name, DirectoryName& directory) {
  if (SUPDIR(name, directory) != Status::Ok) return Status::Failed;
  if (!name.empty()) set(currentSuperelement, name);
  return Status::Ok;
}

double unitsPerMetre() {
  const InDirectory first(DASDIR());
  const int superelement = find("");
  return superelement == noRecord ? 1 : get(superelement, frame::superelements.unitsPerMetre);
}

Status FCSELR(std::string_view name) {
  const InDirectory first(DASDIR());
  const int loadSet = frame::loadSets.exists() ? DSKEYC(frame::loadSets.name, name) : noRecord;
  if (loadSet == noRecord) return refuse("There is no load set", name);
  const std::string file = get(loadSet, frame::loadSets.fileName);
  const std::string folder = UtDirPart(get(fileSettings.resultsPrefix)).value_or("");
  if (OPEN73(get(loadSet, frame::loadSets.file), folder, file, "") != ResultsFile::Results)
    return Status::Failed;
  set(currentLoadSet, name);
  return Status::Ok;
}

bool FCSELS(std::string_view name) {
  const InDirectory first(DASDIR());
  const int found = find(name);
  if (found == noRecord || CSEL73(get(found, frame::superelements.number)) != ResultStatus::Found)
    return false;
  if (!name.empty()) set(currentSuperelement, name);
  return true;
}

bool selectResults(int fileIndex) { return FSEL73(fileIndex) == ResultStatus::Found && FCSELS(""); }

}  // namespace korvelt
