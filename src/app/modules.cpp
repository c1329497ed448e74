#include "app/modules.h"

#include "app/program.h"
#include "distributions/tables.h"
#include "numerics/geometry.h"
#include "numerics/machine_constants.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// The program itself comes first: its banner is the one that the environment and listings show.
// Tables are defined and defaults installed in this order.
constexpr Module all[] = {
    {.banner = &programBanner},     {.banner = &environmentBanner}, {.banner = &distributionBanner},
    {.banner = &mathBanner},        {.banner = &numericsBanner},    {.banner = &messageBanner},
    {.banner = &textBanner},        {.banner = &callBanner},        {.banner = &utilityBanner},
    {.banner = &valueBufferBanner}, {.banner = &processLinkBanner},
};

}  // namespace

std::span<const Module> modules() { return all; }

}  // namespace korvelt
