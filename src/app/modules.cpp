#include "app/modules.h"

#include "app/parameters/definitions.h"
#include "app/program.h"
#include "app/service_life.h"
#include "database/dynamic_arrays.h"
#include "database/id_dictionary.h"
#include "database/model_file.h"
#include "database/names.h"
#include "database/relations.h"
#include "database/session_record.h"
#include "database/settings.h"
#include "database/standard_settings.h"
#include "distributions/tables.h"
#include "numerics/geometry.h"
#include "numerics/machine_constants.h"
#include "ui/session.h"
#include "ui/settings/set_dialogs.h"

namespace korvelt {
namespace {

void defineDatabaseTables() {
  DEIDDF();
  dedydf();
  DAADMT();
  DEYRDF();
  DENMDF();
}

// The program itself comes first: its banner is the one that the environment and listings show.
// Tables are defined and defaults installed in this order.
// clang-format off
constexpr Module all[] = {
    {.banner = &programBanner, .fileCallbacks = KRVAPI},
    {.banner = &environmentBanner},
    {.banner = &distributionBanner},
    {.banner = &parameterBanner},
    {.banner = &databaseBanner, .defineTables = defineDatabaseTables},
    {.banner = &settingsBanner, .fileCallbacks = DAREGC, .defineTables = DADEFT},
    {.banner = &printTableBanner},
    {.banner = &pageWriterBanner},
    {.banner = &messageBanner},
    {.banner = &textBanner},
    {.banner = &callBanner},
    {.banner = &utilityBanner},
    {.banner = &valueBufferBanner},
    {.banner = &processLinkBanner},
    {.banner = &mathBanner},
    {.banner = &numericsBanner},
    {.fileCallbacks = CMNAPI, .defineTables = SDPTBL, .installDefaults = CMNINI},
};
// clang-format on

}  // namespace

std::span<const Module> modules() { return all; }

}  // namespace korvelt
