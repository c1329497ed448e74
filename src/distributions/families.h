// The routines of the distribution families. Each family has one file in families/ with all its
// routines, and one row in family_table.cpp that names them. The routines in distribution.h find
// the row, turn the fractiles of extremes and report failures; the routines here only compute.
//
// Named after the family (three letters) and the operation:
//
//   PAR  computation parameters from the values of an input sequence
//   VTZ  value from the standard normal fractile
//   ZTV  standard normal fractile from the value
//   DDI  density and distribution function
//   MOM  moments in closed form
//   ZVP  derivatives of the value to the fractile and the input values
//
// normal.cpp shows what a family looks like. `parameters` are always its computation parameters, in
// the order that DISPAR gives them: WBLZTV(std::array{delta, beta, low}, x, z). Every routine
// checks them and the argument itself, issues no message (but ZTV routines explain why a value has
// no fractile), keeps no state and allocates nothing. What several families share is in
// family_formulas.h.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "distributions/distribution.h"

namespace korvelt {

using Values = std::span<const double>;

// The computation parameters, where the input is in the family's domain.
using ParameterRoutine = Status(int sequence, Values input, ValueList& parameters);

// Where the value at a fractile lies in the support. `OnBound`: so close to a bound that it cannot
// be told from it, and x is the bound. `None`: there is no value, and x is untouched.
enum class ValuePlace { Inside, OnBound, None };
using ValueRoutine = ValuePlace(Values parameters, double z, double& x);

// Fails where x is outside the support, or its probability 0 or 1.
using FractileRoutine = Status(Values parameters, double x, double& z);

// The mode is as given, never more than 6 but for the gamma and chi-square families.
using DensityRoutine = Status(Values parameters, DensityMode mode, double x, DensityResult& result);

// Not finite where the moment does not exist; nothing where it has no closed form and must be
// computed numerically.
using MomentRoutine = std::optional<double>(Values parameters, Moment moment);

// Where derivatives are taken: z and x belong together, `input` are the values of `sequence` from
// which `parameters` were computed.
struct DerivativePoint {
  int sequence;
  Values input;
  Values parameters;
  double z;
  double x;
};
// dx/dz into `dxdz` (nullptr: not wanted) and dx/d(input value positions[k]), from 1, into dxdp[k].
using DerivativeRoutine = Status(const DerivativePoint& at, double* dxdz,
                                 std::span<const int> positions, std::span<double> dxdp);

// `par` may add to the computation parameters what the other routines would have to compute anew;
// `extras` tells how many numbers that are.
struct FamilyRoutines {
  int family = 0;
  ParameterRoutine* par = nullptr;  // nullptr: the input is the computation parameters
  ValueRoutine* vtz = nullptr;      // nullptr: by GENVTZ; so far every family has its own
  FractileRoutine* ztv = nullptr;
  DensityRoutine* ddi = nullptr;
  MomentRoutine* mom = nullptr;      // nullptr: all numerically
  DerivativeRoutine* zvp = nullptr;  // nullptr: all numerically
  int extras = 0;
};

// The row of a family; nullptr for a number that is none.
const FamilyRoutines* familyRoutines(int family);

// The value at z of a family without a value routine, searched for with its distribution function;
// the extreme is taken into account.
ValuePlace GENVTZ(const Distribution& distribution, double z, double& x);

// clang-format off

// Formulas in ln Phi(z): exponential.cpp, weibull.cpp, rayleigh.cpp, gumbel.cpp, burr.cpp,
// generalized_pareto.cpp, pod_curve.cpp, longuet_higgins.cpp, uniform.cpp, triangle.cpp, oval.cpp
ParameterRoutine  EXPPAR, WBLPAR, RAYPAR, GUMPAR, BURPAR, PARPAR, PODPAR, LHIPAR, UNIPAR, TRIPAR, OVAPAR;
ValueRoutine      EXPVTZ, WBLVTZ, RAYVTZ, GUMVTZ, BURVTZ, PARVTZ, PODVTZ, LHIVTZ, UNIVTZ, TRIVTZ, OVAVTZ;
FractileRoutine   EXPZTV, WBLZTV, RAYZTV, GUMZTV, BURZTV, PARZTV, PODZTV, LHIZTV, UNIZTV, TRIZTV, OVAZTV;
DensityRoutine    EXPDDI, WBLDDI, RAYDDI, GUMDDI, BURDDI, PARDDI, PODDDI, LHIDDI, UNIDDI, TRIDDI, OVADDI;
MomentRoutine     EXPMOM, WBLMOM, RAYMOM, GUMMOM, BURMOM, PARMOM, PODMOM, UNIMOM, TRIMOM, OVAMOM;
DerivativeRoutine EXPZVP, WBLZVP, RAYZVP, GUMZVP, BURZVP, PARZVP, PODZVP, LHIZVP, UNIZVP, TRIZVP, OVAZVP;

// Incomplete gamma and beta functions: chi_square.cpp, gamma.cpp, generalized_gamma.cpp,
// maxwell.cpp, beta.cpp, student_t.cpp, binomial.cpp, poisson.cpp
ParameterRoutine  CHIPAR, GAMPAR, GGAPAR, MXWPAR, BETPAR, STUPAR, POIPAR;
ValueRoutine      CHIVTZ, GAMVTZ, GGAVTZ, MXWVTZ, BETVTZ, STUVTZ, BINVTZ, POIVTZ;
FractileRoutine   CHIZTV, GAMZTV, GGAZTV, MXWZTV, BETZTV, STUZTV, BINZTV, POIZTV;
DensityRoutine    CHIDDI, GAMDDI, GGADDI, MXWDDI, BETDDI, STUDDI, BINDDI, POIDDI;
MomentRoutine     CHIMOM, GAMMOM, GGAMOM, MXWMOM, BETMOM, STUMOM, BINMOM, POIMOM;
DerivativeRoutine CHIZVP, GAMZVP, GGAZVP, MXWZVP, BETZVP, STUZVP;

// Around the normal distribution: normal.cpp, lognormal.cpp, one_sided_normal.cpp,
// truncated_normal.cpp, inverse_gauss.cpp
ParameterRoutine  NORPAR, LGNPAR, ONSPAR, TRNPAR, IGAPAR;
ValueRoutine      NORVTZ, LGNVTZ, ONSVTZ, TRNVTZ, IGAVTZ;
FractileRoutine   NORZTV, LGNZTV, ONSZTV, TRNZTV, IGAZTV;
DensityRoutine    NORDDI, LGNDDI, ONSDDI, TRNDDI, IGADDI;
MomentRoutine     NORMOM, LGNMOM, ONSMOM, TRNMOM, IGAMOM;
DerivativeRoutine NORZVP, LGNZVP, ONSZVP, TRNZVP;

// clang-format on

// The Hermite transformation model, hermite.cpp: `order` 1 for the family Hermite, 2 for the one of
// second order.
ParameterRoutine HERPAR;
ValuePlace HERVTZ(Values parameters, int order, double z, double& x);
Status HERZTV(Values parameters, int order, double x, double& z);
Status HERDDI(Values parameters, int order, DensityMode mode, double x, DensityResult& result);
MomentRoutine HERMOM;

// The Multi-Normal family, multi_normal.cpp: the upper triangle of the Cholesky factor U of the
// covariance matrix, packed by columns, then the means; x = mean + U' z.
ParameterRoutine MNOPAR;
void MNOVTZ(Values parameters, Values z, std::span<double> x);
void MNOZTV(Values parameters, std::span<double> x, std::span<const int> given,
            std::span<double> z);
Status MNOMOM(Values parameters, std::span<double> means);
// The standard deviations of the coordinates, from the values of either input sequence.
std::vector<double> coordinateDeviations(int sequence, Values input);
// dx(j)/dz(i) at [j + i n]: the same everywhere.
void MNOZVP(Values parameters, std::span<double> dxdz);

// A distribution function fitted to data by a spline, spline.cpp (the fit itself: spline_fit.h).
ParameterRoutine SP1PAR;
ValueRoutine SP1VTZ;
FractileRoutine SPLZTV;
DensityRoutine SP1DDI;

}  // namespace korvelt
