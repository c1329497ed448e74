#include "distributions/families.h"

namespace korvelt {

namespace {

// The same routines serve both orders of the model.
template <int number, int order>
constexpr FamilyRoutines hermite{
    number,
    HERPAR,
    [](Values p, double z, double& x) { return HERVTZ(p, order, z, x); },
    [](Values p, double x, double& z) { return HERZTV(p, order, x, z); },
    [](Values p, DensityMode mode, double x, DensityResult& result) {
      return HERDDI(p, order, mode, x, result);
    },
    HERMOM,
    nullptr};

// One row for each family whose file is in families/, in groups as in families.h.
constexpr FamilyRoutines rows[] = {
    // Formulas in ln Phi(z)
    {family::exponential, EXPPAR, EXPVTZ, EXPZTV, EXPDDI, EXPMOM, EXPZVP},
    {family::weibull, WBLPAR, WBLVTZ, WBLZTV, WBLDDI, WBLMOM, WBLZVP, 1},
    {family::rayleigh, RAYPAR, RAYVTZ, RAYZTV, RAYDDI, RAYMOM, RAYZVP},
    {family::gumbel, GUMPAR, GUMVTZ, GUMZTV, GUMDDI, GUMMOM, GUMZVP},
    {family::burr, BURPAR, BURVTZ, BURZTV, BURDDI, BURMOM, BURZVP},
    {family::generalizedPareto, PARPAR, PARVTZ, PARZTV, PARDDI, PARMOM, PARZVP},
    {family::podCurve, PODPAR, PODVTZ, PODZTV, PODDDI, PODMOM, PODZVP},
    {family::longuetHiggins, LHIPAR, LHIVTZ, LHIZTV, LHIDDI, nullptr, LHIZVP},
    {family::uniform, UNIPAR, UNIVTZ, UNIZTV, UNIDDI, UNIMOM, UNIZVP},
    {family::triangle, TRIPAR, TRIVTZ, TRIZTV, TRIDDI, TRIMOM, TRIZVP},
    {family::oval, OVAPAR, OVAVTZ, OVAZTV, OVADDI, OVAMOM, OVAZVP},

    // Incomplete gamma and beta functions
    {family::chiSquare, CHIPAR, CHIVTZ, CHIZTV, CHIDDI, CHIMOM, CHIZVP},
    {family::gamma, GAMPAR, GAMVTZ, GAMZTV, GAMDDI, GAMMOM, GAMZVP},
    {family::generalizedGamma, GGAPAR, GGAVTZ, GGAZTV, GGADDI, GGAMOM, GGAZVP},
    {family::maxwell, MXWPAR, MXWVTZ, MXWZTV, MXWDDI, MXWMOM, MXWZVP},
    {family::beta, BETPAR, BETVTZ, BETZTV, BETDDI, BETMOM, BETZVP},
    {family::studentT, STUPAR, STUVTZ, STUZTV, STUDDI, STUMOM, STUZVP},
    {family::binomial, nullptr, BINVTZ, BINZTV, BINDDI, BINMOM, nullptr},
    {family::poisson, POIPAR, POIVTZ, POIZTV, POIDDI, POIMOM, nullptr},

    // Around the normal distribution
    {family::normal, NORPAR, NORVTZ, NORZTV, NORDDI, NORMOM, NORZVP},
    {family::lognormal, LGNPAR, LGNVTZ, LGNZTV, LGNDDI, LGNMOM, LGNZVP},
    {family::oneSidedNormal, ONSPAR, ONSVTZ, ONSZTV, ONSDDI, ONSMOM, ONSZVP},
    {family::truncatedNormal, TRNPAR, TRNVTZ, TRNZTV, TRNDDI, TRNMOM, TRNZVP},
    {family::inverseGauss, IGAPAR, IGAVTZ, IGAZTV, IGADDI, IGAMOM, nullptr},

    // Hermite transformation, Multi-Normal, spline
    hermite<family::hermite, 1>,
    hermite<family::hermiteSecondOrder, 2>,
    {family::multiNormal, MNOPAR, nullptr, nullptr, nullptr, nullptr, nullptr},
    {family::spline, SP1PAR, SP1VTZ, SPLZTV, SP1DDI, nullptr, nullptr},
};

}  // namespace

const FamilyRoutines* familyRoutines(int family) {
  for (const FamilyRoutines& row : rows)
    if (row.family == family) return &row;
  return nullptr;
}

}  // namespace korvelt
