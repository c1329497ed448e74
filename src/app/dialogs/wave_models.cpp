// "Wave Scatter Distribution" and the factors on scatter diagrams, spectra and spreading.
#include "app/tables/wave_models.h"

#include <algorithm>

#include "app/dialogs/owner.h"
#include "app/dialogs/sn_fatigue.h"
#include "base/messages.h"
#include "base/refusal.h"
#include "ui/session.h"

namespace korvelt {
namespace {

constexpr ParameterItem distributionItems[] = {
    {"EHS", "Factor on Mean(HS)"},    {"SHS", "Factor on Stdv(HS)"},
    {"ETZ", "Factor on Mean(TZ)"},    {"STZ", "Factor on Stdv(TZ)"},
    {"CHT", "Factor on Correlation"}, {"FHS", "Factor on Fang-Hogben skewness"}};
constexpr ParameterItem spectrumItems[] = {{"GWS", "Factor on Gamma, Jonswap spectrum"},
                                           {"AWS", "Factor on SigmaA, Jonswap spectrum"},
                                           {"BWS", "Factor on SigmaB, Jonswap spectrum"},
                                           {"LWS", "Factor on L, General Gamma spectrum"},
                                           {"NWS", "Factor on N, General Gamma spectrum"}};
constexpr ParameterItem spreadingItems[] = {{"PWS", "Factor on Power in wave spreading"}};

bool findWaveModel(DialogCall& call, std::string& diagram, Record<waveModels>& record) {
  if (!call.get("Scatter", "Scatter Diagram", diagram)) return false;
  record = recordOf<waveModels>(diagram);
  if (record != noRecord) return true;
  (void)failed("WSSOWN", "Wave statistics:", diagram, "does not exist.");
  return false;
}

Status assignFit(DialogCall& call, const std::string& diagram, Record<waveModels> record) {
  std::string name;
  if (!call.get("Dist", "Distribution fit type", name)) return Status::Failed;
  const int fit = waveModels.typeNamed(name);
  if (fit < 0) return refuseAssignment("WSSSDX", "wave scatter distribution", diagram);
  setScatterFit(record, static_cast<ScatterFit>(fit));
  MSGUSE(Level::Information);
  return Status::Ok;
}

// Only a distribution by Fang and Hogben has a skewness.
Status offerDistributionFactors(const std::string& diagram, Record<waveModels> record) {
  std::string name;
  const bool hasSkewness = XSGTXT("Dist", name) && name.starts_with("F");
  const std::span<const ParameterItem> items = distributionItems;
  return offerUncertainties(diagram, waveModels, record,
                            items.first(items.size() - (hasSkewness ? 0 : 1)));
}

Answer WSSSDX(std::string_view action) {
  return dialogCallback("WSSSDX", action, [](DialogCall& call) {
    if (!call.has("Ass+WSS+Dis")) return call.unknownAction();
    std::string diagram;
    Record<waveModels> record;
    if (!findWaveModel(call, diagram, record)) return Status::Failed;
    if (call.has("+Unc+")) return offerDistributionFactors(diagram, record);
    if (!call.has("+Upd")) return assignFit(call, diagram, record);
    const bool isLognormal = record.is(ScatterFit::Lognormal);
    return fillIn("Dist", isLognormal ? "LogNormal" : record.typeName());
  });
}

Answer WSSSFX(std::string_view action) {
  return dialogCallback("WSSSFX", action, [](DialogCall& call) {
    if (!call.has("Ass+SFF+WSS")) return call.unknownAction();
    std::span<const ParameterItem> items = spreadingItems;
    if (call.has("+WSS+Dis")) items = distributionItems;
    if (call.has("+WSS+Sps")) items = spectrumItems;
    std::string diagram;
    Record<waveModels> record;
    if (!findWaveModel(call, diagram, record)) return Status::Failed;
    const Status status = factorDialog(call, "WSSSFX", diagram, waveModels, record, items);
    if (status != Status::Ok || !call.has("+Acc")) return status;
    std::vector<int> values;
    for (const ParameterItem& item : items) values.push_back(record.value(item.parameter));
    tellWithoutEffect(record, values);
    return status;
  });
}

}  // namespace

void fileWaveModelDialogs() {
  AIRGCB("WSSSDX", WSSSDX);
  AIRGCB("WSSSFX", WSSSFX);
}

}  // namespace korvelt
