#include "base/files.h"
#include "base/listing/tables.h"
#include "base/number_fields.h"
#include "base/text.h"

namespace korvelt {
namespace {

class Dump {
 public:
  explicit Dump(int unit) : unit_(unit) {}

  void section(std::string_view title) {
    writeRecord(unit_, "");
    writeRecord(unit_, "");
    line(title);
  }
  void line(std::string_view text) { writeRecord(unit_, ' ' + std::string(text)); }
  void count(std::string_view label, std::size_t value) {
    line(padded(label, 41) + ':' + integerField(static_cast<long long>(value), 8));
  }

 private:
  int unit_;
};

std::string numbers(std::initializer_list<int> values) {
  std::string text;
  for (const int value : values) text += integerField(value, 5);
  return text;
}

void dumpTable(Dump& dump, const PrintTable& table) {
  dump.section("Table " + table.name + ", placement" +
               numbers({static_cast<int>(table.placement)}));
  for (const std::string& text : table.header) dump.line("    Header line: " + text);
  for (const std::string& text : table.notes) dump.line("    Nomenclature line: " + text);
  for (std::size_t i = 0; i < table.lines.size(); ++i) {
    dump.count("    Fields of line" + numbers({static_cast<int>(i) + 1}), table.lines[i].size());
    dump.line("     Form Width Decim Start  Cell");
    for (const TableField& field : table.lines[i])
      dump.line("   " +
                numbers({static_cast<int>(field.form), field.width, field.decimals, field.cellStart,
                         field.cellWidth}) +
                "  " + field.label);
  }
}

}  // namespace

void PTDUMP() {
  if (UTOPEN(dumpUnit(), "", "PTDUMP", ".DMP", FileMode::New, FileForm::Formatted)) return;
  Dump dump(dumpUnit());
  dump.section("Print module");
  dump.count("Number of tables", printTables().size());
  dump.count("Number of defined logical devices", devices().size());
  dump.count("Number of lines in program heading print", programHeading().size());

  dump.section("The following devices have been defined:");
  dump.line("     Open Unit Kind Width Lines");
  for (const ListingDevice& device : devices())
    dump.line("   " +
              numbers({device.open, device.unit, static_cast<int>(device.kind), device.width,
                       device.lines}) +
              "  " + device.name);
  for (const PrintTable& table : printTables()) dumpTable(dump, table);
  (void)UTCLOS(dumpUnit());
}

}  // namespace korvelt
