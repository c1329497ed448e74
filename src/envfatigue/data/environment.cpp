#include "envfatigue/data/environment.h"

#include "envfatigue/data/functions.h"
#include "envfatigue/data/sn_curves.h"
#include "envfatigue/data/transfer_functions.h"
#include "envfatigue/data/wave_directions.h"
#include "envfatigue/data/wave_statistics.h"

namespace korvelt {

void defineSeaTables() {
  EFTBDW();
  EFTBFU();
  EFTBFD();
  EFTBWS();
  EFTBSN();
  EFTBTC();
  EFTBTD();
}

Status EFDINI() { return seaSettings.install(); }

}  // namespace korvelt
