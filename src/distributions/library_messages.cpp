#include "distributions/library_messages.h"

#include <algorithm>

#include "distributions/numbers.h"
#include "distributions/tables.h"

namespace korvelt {

namespace {

// What fills the "$" fields of a template, in order.
enum class Fields { Number, Value, Name, NameValue, NameValueBound };

struct Template {
  LibraryMessage message;
  Fields fields;
  std::string_view text;
};

constexpr Template templates[] = {
    {LibraryMessage::IllegalFamily, Fields::Number,
     "Illegal distribution number: $$$$$$$$$$ in $$$$$$"},
    {LibraryMessage::IllegalSequence, Fields::Number,
     "Illegal input sequence number: $$$$$$$$$$ in $$$$$$"},
    {LibraryMessage::IllegalParameter, Fields::Number,
     "Illegal parameter number: $$$$$$$$$$ in $$$$$$"},
    {LibraryMessage::IllegalConstraint, Fields::Number,
     "Illegal constraint number: $$$$$$$$$$ in $$$$$$"},
    {LibraryMessage::IllegalFunction, Fields::Number,
     "Illegal function number: $$$$$$$$$$ in $$$$$$"},
    {LibraryMessage::IllegalProbability, Fields::Value,
     "Illegal probability: $$$$$$$G$$$$ in $$$$$$"},
    {LibraryMessage::OneParameter, Fields::NameValue, "$$$$$$$$$$$$: $$$$$$G$$$$"},
    {LibraryMessage::MustBeLess, Fields::NameValueBound,
     "$$$$$$$$$$$$: $$$$$$G$$$$ must be < $$$$$$G$$$$"},
    {LibraryMessage::MustBeGreater, Fields::NameValueBound,
     "$$$$$$$$$$$$: $$$$$$G$$$$ must be > $$$$$$G$$$$"},
    {LibraryMessage::CannotBeLess, Fields::NameValueBound,
     "$$$$$$$$$$$$: $$$$$$G$$$$ cannot be < $$$$$$G$$$$"},
    {LibraryMessage::CannotBeGreater, Fields::NameValueBound,
     "$$$$$$$$$$$$: $$$$$$G$$$$ cannot be > $$$$$$G$$$$"},
    {LibraryMessage::MustBeEqual, Fields::NameValueBound,
     "$$$$$$$$$$$$: $$$$$$G$$$$ must be = $$$$$$G$$$$"},
    {LibraryMessage::MustBeUnequal, Fields::NameValueBound,
     "$$$$$$$$$$$$: $$$$$$G$$$$ must be unequal to $$$$$$G$$$$"},
    {LibraryMessage::NoComputationParameters, Fields::Name,
     "$$$$$$$$$$$$: Cannot calculate computation parameters"},
    {LibraryMessage::NoValueFromFractile, Fields::NameValue,
     "Cannot calculate $$$$$$$$$$$$ fractile from V = $$$$$$$$G$$$$"},
    {LibraryMessage::NoValueFromProbability, Fields::NameValue,
     "Cannot calculate $$$$$$$$$$$$ fractile from P = $$$$$$$$G$$$$"},
    {LibraryMessage::NoDensity, Fields::NameValue,
     "Cannot calculate $$$$$$$$$$$$ density at $$$$$$$$G$$$$"},
    {LibraryMessage::NoLower, Fields::NameValue,
     "Cannot calculate $$$$$$$$$$$$ distribution at $$$$$$$$G$$$$"},
    {LibraryMessage::NoUpper, Fields::NameValue,
     "Cannot calculate $$$$$$$$$$$$ 1 - distribution at $$$$$$$$G$$$$"},
    {LibraryMessage::NoDensityAndLower, Fields::NameValue,
     "Cannot calculate $$$$$$$$$$$$ density/distr. at $$$$$$$$G$$$$"},
    {LibraryMessage::NoDensityAndUpper, Fields::NameValue,
     "Cannot calculate $$$$$$$$$$$$ density/1-distr. at $$$$$$$$G$$$$"},
    {LibraryMessage::DensityNotAvailable, Fields::Name,
     "DDI not implemented with $$$$$$$$$$$$ distribution"},
    {LibraryMessage::NotOneDimensional, Fields::Name,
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
    line(text);
    if (fields == Fields::Number)
      MSGFIN(number);
    else if (fields != Fields::Value)
      fillName(number);
    if (fields != Fields::Number && fields != Fields::Name) MSGFDB(value);
    if (fields == Fields::NameValueBound) MSGFDB(bound);
    return;
  }
}

void reportIllegal(LibraryMessage message, int number, std::string_view routine) {
  DISMSG(message, number);
  MSGFTX(routine);
  MSGUSE(Level::SevereError);
}

void reportWithParameters(LibraryMessage message, int family, double value, int sequence,
                          std::span<const double> parameters) {
  DISMSG(message, family, value);
  std::span<const int> numbers;
  if (DISPM(sequence, numbers) == Status::Ok)
    for (std::size_t i = 0; i < std::min(numbers.size(), parameters.size()); ++i)
      DISMSG(LibraryMessage::OneParameter, numbers[i], parameters[i]);
  MSGUSE(Level::Note);
}

void reportWithParameters(LibraryMessage message, const Distribution& distribution, double value) {
  int sequence = 0;
  if (DISIQC(distribution.family(), sequence) != Status::Ok) return;
  reportWithParameters(message, distribution.family(), value, sequence, distribution.parameters());
}

void reportDimension(const Distribution& distribution, std::string_view routine, Report report) {
  const int family = distribution.family();
  const Silence silence(report);
  if (family == 0) {
    reportIllegal(LibraryMessage::IllegalFamily, 0, routine);
    return;
  }
  DISMSG(LibraryMessage::NotOneDimensional, family);
  MSGUSE(Level::Note);
}

}  // namespace korvelt
