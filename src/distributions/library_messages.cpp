#include "distributions/library_messages.h"

#include <algorithm>

#include "distributions/numbers.h"
#include "distributions/tables.h"

namespace korvelt {

namespace {

// What fills the "$" fields of a template, in order.
enum class Fields { number, value, name, nameValue, nameValueBound };

struct Template {
  LibraryMessage message;
  Fields fields;
  std::string_view text;
};

constexpr Template templates[] = {
    {LibraryMessage::illegalFamily, Fields::number,
     "Illegal distribution number: $$$$$$$$$$ in $$$$$$"},
    {LibraryMessage::illegalSequence, Fields::number,
     "Illegal input sequence number: $$$$$$$$$$ in $$$$$$"},
    {LibraryMessage::illegalParameter, Fields::number,
     "Illegal parameter number: $$$$$$$$$$ in $$$$$$"},
    {LibraryMessage::illegalConstraint, Fields::number,
     "Illegal constraint number: $$$$$$$$$$ in $$$$$$"},
    {LibraryMessage::illegalFunction, Fields::number,
     "Illegal function number: $$$$$$$$$$ in $$$$$$"},
    {LibraryMessage::illegalProbability, Fields::value,
     "Illegal probability: $$$$G$$$$$$$ in $$$$$$"},
    {LibraryMessage::oneParameter, Fields::nameValue, "$$$$$$$$$$$$: $$$$$$G$$$$"},
    {LibraryMessage::mustBeLess, Fields::nameValueBound,
     "$$$$$$$$$$$$: $$$$$$G$$$$ must be < $$$$$$G$$$$"},
    {LibraryMessage::mustBeGreater, Fields::nameValueBound,
     "$$$$$$$$$$$$: $$$$$$G$$$$ must be > $$$$$$G$$$$"},
    {LibraryMessage::cannotBeLess, Fields::nameValueBound,
     "$$$$$$$$$$$$: $$$$$$G$$$$ cannot be < $$$$$$G$$$$"},
    {LibraryMessage::cannotBeGreater, Fields::nameValueBound,
     "$$$$$$$$$$$$: $$$$$$G$$$$ cannot be > $$$$$$G$$$$"},
    {LibraryMessage::mustBeEqual, Fields::nameValueBound,
     "$$$$$$$$$$$$: $$$$$$G$$$$ must be = $$$$$$G$$$$"},
    {LibraryMessage::mustBeUnequal, Fields::nameValueBound,
     "$$$$$$$$$$$$: $$$$$$G$$$$ must be unequal to $$$$$$G$$$$"},
    {LibraryMessage::noComputationParameters, Fields::name,
     "$$$$$$$$$$$$: Cannot calculate computation parameters"},
    {LibraryMessage::noValueFromFractile, Fields::nameValue,
     "Cannot calculate $$$$$$$$$$$$ fractile from V = $$$$$$$$G$$$$"},
    {LibraryMessage::noValueFromProbability, Fields::nameValue,
     "Cannot calculate $$$$$$$$$$$$ fractile from P = $$$$$$$$G$$$$"},
    {LibraryMessage::noDensity, Fields::nameValue,
     "Cannot calculate $$$$$$$$$$$$ density at $$$$$$$$G$$$$"},
    {LibraryMessage::noLower, Fields::nameValue,
     "Cannot calculate $$$$$$$$$$$$ distribution at $$$$$$$$G$$$$"},
    {LibraryMessage::noUpper, Fields::nameValue,
     "Cannot calculate $$$$$$$$$$$$ 1 - distribution at $$$$$$$$G$$$$"},
    {LibraryMessage::noDensityAndLower, Fields::nameValue,
     "Cannot calculate $$$$$$$$$$$$ density/distr. at $$$$$$$$G$$$$"},
    {LibraryMessage::noDensityAndUpper, Fields::nameValue,
     "Cannot calculate $$$$$$$$$$$$ density/1-distr. at $$$$$$$$G$$$$"},
    {LibraryMessage::densityNotAvailable, Fields::name,
     "DDI not implemented with $$$$$$$$$$$$ distribution"},
    {LibraryMessage::notOneDimensional, Fields::name,
     "$$$$$$$$$$$$ distribution is not 1-dimensional"},
};

void fillName(int number) {
  const std::string_view name = DISNAM(number);
  MSGFTX(name.empty() ? "????????????" : name);
}

}  // namespace

void DISMSG(LibraryMessage message, int number, double value, double bound) {
  for (const auto& [which, fields, text] : templates) {
    if (which != message) continue;
    MSGPUT(text);
    if (fields == Fields::number) {
      MSGFIN(number);
    } else if (fields != Fields::value) {
      fillName(number);
    }
    if (fields != Fields::number && fields != Fields::name) MSGFDB(value);
    if (fields == Fields::nameValueBound) MSGFDB(bound);
    return;
  }
}

int reportIllegal(LibraryMessage message, int number, std::string_view routine) {
  DISMSG(message, number);
  MSGFTX(routine);
  MSGUSE(5);
  return 1;
}

void reportWithParameters(LibraryMessage message, int family, double value, int sequence,
                          std::span<const double> parameters) {
  DISMSG(message, family, value);
  std::span<const int> numbers;
  if (DISPM(sequence, numbers) == 0) {
    for (std::size_t i = 0; i < std::min(numbers.size(), parameters.size()); ++i) {
      DISMSG(LibraryMessage::oneParameter, numbers[i], parameters[i]);
    }
  }
  MSGUSE(1);
}

void reportWithParameters(LibraryMessage message, const Distribution& distribution, double value) {
  int sequence = 0;
  if (DISIQC(distribution.family(), sequence) != 0) return;
  reportWithParameters(message, distribution.family(), value, sequence, distribution.parameters());
}

int checkOneDimensional(const Distribution& distribution, std::string_view routine, Report report) {
  const int family = distribution.family();
  if (family != 0 && family != family::multiNormal) return 0;
  const Silence silence(report);
  if (family == 0) {
    reportIllegal(LibraryMessage::illegalFamily, 0, routine);
    return 3;
  }
  DISMSG(LibraryMessage::notOneDimensional, family);
  MSGUSE(1);
  return 4;
}

}  // namespace korvelt
