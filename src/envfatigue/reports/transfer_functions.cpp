#include "envfatigue/reports/transfer_functions.h"

#include <cmath>
#include <numbers>

#include "base/listing/print_table.h"
#include "base/messages.h"
#include "database/settings.h"
#include "envfatigue/data/transfer_functions.h"
#include "envfatigue/reports/table_start.h"

namespace korvelt {
namespace {

constexpr std::string_view table = "TRFVAR";

struct TransferTable {
  bool hasFroude, hasDescription;

  // The number of the field behind the Froude number.
  int field(int number) const { return number + (hasFroude ? 1 : 0); }
};

int startTable(const TransferTable& columns) {
  PTNEWP();
  (void)PTDELT(table);  // its columns differ from time to time
  PTDEFT(table, Placement::Columns);
  PTTHDR("Transfer Function");
  PTDFLD({"Name", "Name of the transfer function", FieldForm::Text, 8});
  PTDFLD({"WaveDir", "Global wave direction, in degrees", FieldForm::Fixed, 7, 2});
  if (columns.hasFroude) PTDFLD({"Froude", "Froude number", FieldForm::Fixed, 7, 3});
  PTDFLD({"Frequency", "Angular frequency, in radians", FieldForm::Fixed, 8, 3});
  PTDFLD({"RealVal", "Real value of the transfer function", FieldForm::Exponent, 10, 3});
  PTDFLD({"ImagVal", "Imaginary value of the transfer function", FieldForm::Exponent, 10, 3});
  PTDFLD({"Amplitude", "Absolute amplitude of the transfer function", FieldForm::Exponent, 10, 3});
  PTDFLD({"Phase", "Phase angle in degrees", FieldForm::Fixed, 8, 3});
  if (columns.hasDescription) {
    PTDFLD({"Description", "Descriptive text of the variable (first 35 characters)",
            FieldForm::Text, 35});
  }
  if (const int status = PTTEND()) return status;
  return startListing(table);
}

int printData(const std::string& name, const TransferFunction& function, const TransferData& data,
              const TransferTable& columns) {
  PTPCVA(1, name);
  PTPDVA(2, data.direction);
  if (columns.hasFroude) PTPDVA(3, data.froude);
  if (columns.hasDescription) PTPCVA(columns.field(8), function.texts[0]);
  for (std::size_t i = 0; i < data.response.frequencies.size(); ++i) {
    const std::complex<double> value = data.response.values[i];
    PTPDVA(columns.field(3), data.response.frequencies[i]);
    if (function.isComplex) {
      PTPDVA(columns.field(4), value.real());
      PTPDVA(columns.field(5), value.imag());
      PTPDVA(columns.field(6), std::abs(value));
      PTPDVA(columns.field(7), std::arg(value) * 180 / std::numbers::pi);
    } else {
      PTPDVA(columns.field(6), value.real());
    }
    if (const int status = PTWREC()) return status;
  }
  return PTWLIN();
}

}  // namespace

int EFPTRC(const std::vector<std::string>& names, const std::vector<double>& directions,
           bool showFroudes) {
  constexpr int landscape = 1;
  const TransferTable columns{showFroudes, DAGEIC("PRINT ORIENT") == landscape};
  const double tolerance = DAGERC("TOLER DIR DEG");
  int status = startTable(columns);
  for (const std::string& name : names) {
    TransferFunction function;
    if (status != 0 || PTPEND()) break;
    if (readTransferFunction(name, function) != 0) continue;
    for (const double direction : directions) {
      bool isAvailable = false;
      for (const TransferData& data : function.data) {
        if (std::abs(data.direction - direction) > tolerance) continue;
        isAvailable = true;
        if (status == 0 && !PTPEND()) status = printData(name, function, data, columns);
      }
      if (isAvailable) continue;
      fill("Wave direction $$$$G$$$ is not", direction);
      line("available for transfer function");
      line(name);
      MSGUSE(1);
    }
  }
  return endOfReport("EFPTRC", status);
}

}  // namespace korvelt
