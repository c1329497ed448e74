#include "database/dump.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <vector>

#include "base/files.h"
#include "base/io_status.h"
#include "base/number_fields.h"
#include "base/packed_text.h"
#include "base/text.h"
#include "database/model_file.h"
#include "database/open_file.h"
#include "database/records.h"

namespace korvelt {
namespace {

// Builds the lines of the report; each begins with a blank.
class Report {
 public:
  explicit Report(int unit) : unit_(unit) {}

  Report& text(std::string_view text) {
    line_ += text;
    return *this;
  }
  Report& text(std::string_view text, int width) { return this->text(padded(text, width)); }
  Report& blanks(int count) { return text("", count); }
  Report& number(int64_t value, int width) { return text(integerField(int(value), width)); }
  template <class Words>
  Report& numbers(const Words& words, int width) {
    for (const int word : words) number(word, width);
    return *this;
  }
  void end() {
    status_ = writeRecord(unit_, line_);
    line_ = " ";
  }
  void line(std::string_view text) { this->text(text).end(); }

  void title(std::string_view title, std::string_view underline) {
    line("");
    line(title);
    line(underline);
  }

  // Labelled values. A label that begins with blanks continues the line of the one before.
  struct Value {
    std::string_view label;
    int value;
  };
  void values(std::initializer_list<Value> values, int width) {
    line("");
    for (const auto& [label, value] : values) {
      if (!label.starts_with(' ') && line_.size() > 1) end();
      text(label).number(value, label == "JMXINT=" ? 34 : width);
    }
    end();
  }

  int status() const { return status_; }

 private:
  int unit_;
  int status_ = 0;
  std::string line_ = " ";
};

int slotOf(const Directory& directory) {
  const auto& all = openDirectories();
  return 1 + static_cast<int>(
                 std::ranges::find(all, &directory, [](const auto& open) { return open.get(); }) -
                 all.begin());
}

int headPage(const Directory& directory) {
  return directory.file ? directory.file->entry(directory.number).firstPage : 0;
}

void writeOverview(Report& report) {
  report.line("");
  report.line("");
  report.line("DATA STRUCTURE SYSTEM (DS)   " + timeStamp());
  report.line("###############################################");
  report.line("");
  report.title("FORTRAN PARAMETERS", "******************");
  report.values({{"JMXINT=", INT32_MAX},
                 {"JNBYIN=", newHeader.integerBytes},
                 {"     JNBYRE=", newHeader.realBytes},
                 {"     JNBYDP=", newHeader.doubleBytes},
                 {"JNALLO=", newHeader.allocationUnit},
                 {"     JNGBTS=", newHeader.generationBits},
                 {"     JMXCKY=", longestTextKey},
                 {"JCODEW=", newHeader.codeWord},
                 {"     JDSVNO=", newHeader.version},
                 {"JMXPAG=", 64},
                 {"     JLNPAG=", pageWords},
                 {"     JLNFRC=", pageWords},
                 {"JSIZIA=", 262144},
                 {"     JSIZRA=", 262144},
                 {"     JSIZDA=", 131072},
                 {"MTDIR =", 80},
                 {"     WDBCT =", newHeader.headerWords},
                 {"     WDBDR =", newHeader.entryWords},
                 {"WCBCT =", 48},
                 {"     WDDCT =", newHeader.controlWords},
                 {"WWTAB =", newHeader.tableWords},
                 {"     WWFLD =", newHeader.fieldWords},
                 {"     WWRCA =", newHeader.accessWords},
                 {"WWHED =", blockHeadWords},
                 {"     WWTAL =", blockTailWords}},
                11);

  struct Line {
    int slot;
    const Directory::Page* page;
  };
  std::vector<Line> pages;
  for (const auto& directory : openDirectories())
    for (int i = 0; i < directory->spaceWords() / pageWords; ++i)
      if (directory->page(i).words) pages.push_back({slotOf(*directory), &directory->page(i)});

  report.title("COMMON BLOCK CONTROL TABLE", "**************************");
  report.values({{"MXPAG=", static_cast<int>(pages.size())},
                 {"ICHCK=", 5},
                 {"     IEUNI=", databaseOptions.errorUnit},
                 {"     IDUNI=", databaseOptions.dumpUnit},
                 {"MCDIR=", databaseOptions.directories},
                 {"     NODIR=", static_cast<int>(openDirectories().size())},
                 {"     CCDIR=", currentDirectory ? slotOf(*currentDirectory) : 0}},
                12);

  report.title("PAGES IN COMMON BLOCK", "=====================");
  report.line("IDPAG  ALPAG                   CDPAG        FXPAG  TMPAG      ");
  report.line("-----  ----------------------  -----------  -----  ------------");
  for (int i = 0; i < std::ssize(pages); ++i) {
    const auto& [slot, page] = pages[i];
    report.number(i, 5).number(slot, 7).text(" DATA ICDIR=").number(slot, 5);
    report.number(page->changed ? -1 : 1, 7).text(page->changed ? " DIRTY" : " CLEAN");
    report.number(0, 7).number(0, 14).end();
  }

  report.title("DIRECTORIES IN COMMON BLOCK", "===========================");
  report.line("ICDIR UNDIR IDDIR   CMDIR  DBDIR SZDDT SZPAV   MSDIR  TXDIR");
  report.line("----- ----- ----- -------- ----- ----- ----- -------- ------------------------");
  for (const auto& directory : openDirectories()) {
    const int size = directory->spaceWords();
    report.number(slotOf(*directory), 5).number(directory->unit, 6).number(directory->number, 6);
    report.number(0, 9).number(headPage(*directory), 6).number(directory->controlWords(), 6);
    report.number(size / pageWords, 6).number(size, 9).blanks(1).text(directory->title, 24).end();
  }
}

void writeDirectory(Report& report, Directory& directory) {
  const DirectoryControl& control = directory.control();
  report.title("DIRECTORY", "*********");
  report.values({{"ICDIR=", slotOf(directory)},
                 {"     UNDIR=", directory.unit},
                 {"     IDDIR=", directory.number},
                 {"DOSTA=", static_cast<int>(directory.mode)},
                 {"     XXUNI=", 0},
                 {"     PMDIR=", 51},
                 {"NEDIR=", directory.descriptionErrors},
                 {"     CMDIR=", 0},
                 {"     DBDIR=", headPage(directory)},
                 {"SZDDT=", directory.controlWords()},
                 {"     MSDIR=", directory.spaceWords()},
                 {"     LSTRC=", directory.file ? directory.file->header().lastPage : 0}},
                12);
  report.line("TXDIR= " + directory.title);
  report.line("ITIME= " + UTUNPK(control.created));
  report.line("CTIME= " + UTUNPK(control.unusedStamp));
  report.line("WTIME= " + UTUNPK(control.written));
  report.line("RTIME= " + UTUNPK(control.opened));
  report.values({{"MXTAB=", control.tableSlots},
                 {"     MXFLD=", control.fieldSlots},
                 {"IDTBC=", control.tableInDefinition},
                 {"     IDFLC=", control.lastField},
                 {"SZDIR=", control.usedWords},
                 {"     SDDIR=", control.deletedWords},
                 {"     NDDIR=", control.deletedAreas},
                 {"SZMIN=", control.shortestBlock},
                 {"     MXDEL=", control.longestDeleted},
                 {"     IADEL=", control.deletedArea}},
                12);
}

std::string tableName(Directory& directory, int table) {
  return table < 1 || table > directory.control().tableSlots ? ""
                                                             : UTUNPK(directory.table(table).name);
}

void writeTables(Report& report, Directory& directory) {
  report.title("TABLES TABLE", "============");
  report.line("IDTAB NMTAB        INIST ICODE ILTAB IFFLD IVFLD NOKEY IFKEY");
  report.line("----- ------------ ----- ----- ----- ----- ----- ----- -----");
  for (int i = 1; i <= directory.control().tableSlots; ++i) {
    const TableDescriptor& t = directory.table(i);
    if (t.initialisation == 0) continue;
    report.number(i, 5).blanks(1).text(UTUNPK(t.name), 12);
    report.numbers(std::initializer_list<int>{t.initialisation, t.code, t.recordBytes, t.firstField,
                                              t.variableFields, t.keyFields, t.firstKeyField},
                   6);
    report.end();
  }
}

void writeFields(Report& report, Directory& directory) {
  report.title("FIELDS TABLE", "============");
  report.line("IDFLD NMFLD        KDFLD IOFLD IPFLD INFLD IDTBF LAFLD LSFLD IKTAB LBLCK");
  report.line("----- ------------ ----- ----- ----- ----- ----- ----- ----- ----- -----");
  for (int i = 1; i <= directory.control().fieldSlots; ++i) {
    const FieldDescriptor& f = directory.field(i);
    if (f.kind == 0) continue;
    report.number(i, 5).blanks(1).text(UTUNPK(f.name), 12);
    report.numbers(
        std::initializer_list<int>{f.kind, f.offset, f.previousField, f.nextField, f.table,
                                   f.arrayLength, f.textLength, f.indexTable, f.indexNodeEntries},
        6);
    report.end();
  }
}

void writeRecordAccess(Report& report, Directory& directory) {
  report.title("RECORD ACCESS TABLE", "===================");
  report.line("IDTAB   NMTAB         NOREC    IAFST     IALST     SZREC     NDREC     NAREC");
  report.line("-----  ------------  ------  --------  --------  --------  --------  --------");
  const int tables = directory.control().tableSlots;
  for (int i = 1; i <= tables; ++i) {
    const RecordAccess& a = directory.access(i);
    if (directory.table(i).code == 0) continue;
    report.number(i, 5).blanks(2).text(tableName(directory, i), 12).number(a.records, 8);
    report.numbers(
        std::initializer_list<int>{a.oldest, a.newest, a.words, a.deletedRecords, a.accesses}, 10);
    report.end();
  }
  report.title("RECORD ACCESS TABLE  -  KEY INFORMATION",
               "=======================================");
  report.line("IDTAB   NMTAB         ISKEY   NLEVL    IATBL     IATB2 ");
  report.line("-----  ------------  ------  ------  --------  --------");
  for (int i = 1; i <= tables; ++i) {
    const RecordAccess& a = directory.access(i);
    if (directory.table(i).code == 0 || a.indexOrders == -1) continue;
    report.number(i, 5).blanks(2).text(tableName(directory, i), 12).number(a.indexOrders, 8);
    report.number(a.indexLevels, 8).number(a.indexRoot, 10).number(a.reverseIndexRoot, 10).end();
  }
}

// What is wrong with the words that frame a block; nothing when all is well.
std::string_view blockError(const int32_t* block, int64_t word, int room) {
  const BlockHead& head = headOf(block);
  if (std::abs(int64_t{head.address}) / addressesPerWord != word) return "HEAD-ADR";
  if (head.length < smallestBlock || head.length > room) return "ALLO-LEN";
  return block[head.length - 1] != head.address ? "TAIL-ADR" : "";
}

void writeBlocks(Report& report, Directory& directory) {
  report.title("VIRTUAL DATA ARRAY", "==================");
  report.line("VIRTUAL   IARR                  ALLOC.            PREV.     NEXT      ERROR");
  report.line("INDEX     INDEX     ADDRESS  G  LENGTH    TABLE   ADDRESS   ADDRESS   TEXT");
  report.line("--------  --------  -------- -  --------  ------  --------  --------  --------");
  for (int word = 0; word < directory.control().usedWords - 1;) {
    const Directory::Page& page = directory.page(word / pageWords);
    if (!page.words) return;
    const int inPage = word % pageWords;
    const int32_t* block = page.words + inPage;
    const BlockHead& head = headOf(block);
    const int64_t address = std::abs(int64_t{head.address});
    report.number(word, 8).number(inPage, 10).number(address, 10).number(address % 8, 2);
    report.number(head.length, 10).blanks(2);
    report.text(head.address < 0 ? "" : tableName(directory, head.table), 6);
    report.number(head.older, 10).number(head.newer, 10).blanks(2);
    report.text(blockError(block, word, page.count * pageWords - inPage)).end();
    if (head.length < smallestBlock) return;
    word += head.length;
  }
}

void writeDeletedAreas(Report& report, Directory& directory) {
  const DirectoryControl& control = directory.control();
  report.title("DELETED AREA LIST", "=================");
  report.values({{"IADEL=", control.deletedArea},
                 {"     SDDIR=", control.deletedWords},
                 {"     NDDIR=", control.deletedAreas},
                 {"MXDEL=", control.longestDeleted}},
                12);
  report.line("HEAD      PREC.     SUCC.     TABLE         ALLOC.    TAIL      ERROR");
  report.line("ADDRESS   ADDRESS   ADDRESS   IDENT.        LENGTH    ADDRESS   TEXT ");
  report.line("--------  --------  --------  ------------  --------  --------  --------");
  int32_t address = control.deletedArea;
  for (int i = 0; i < control.deletedAreas && directory.reaches(address); ++i) {
    const int32_t* block = directory.words(address);
    const BlockHead& head = directory.head(address);
    const int word = address / addressesPerWord;
    const int room = directory.page(word / pageWords).count * pageWords - word % pageWords;
    const std::string_view error = blockError(block, word, room);
    report.number(head.address, 8).number(head.older, 10).number(head.newer, 10).blanks(2);
    report.text(tableName(directory, head.table), 12).number(head.length, 10);
    report.number(error == "ALLO-LEN" ? 0 : block[head.length - 1], 10).blanks(2).text(error).end();
    address = std::abs(head.newer);
    if (address == control.deletedArea) return;
  }
}

void writeDescriptions(Report& report, Directory& directory) {
  report.title("NAME and DESCRIPTION ", "============");
  report.line("NMTAB            TXTAB     NMFLD        TXFLD ");
  report.line("--- ------------ -----------------------------------------------------");
  int table = 0;
  for (int i = 1; i <= directory.control().fieldSlots; ++i) {
    const FieldDescriptor& f = directory.field(i);
    if (f.kind == 0) continue;
    if (f.table != table) {
      table = f.table;
      report.text(tableName(directory, table), 17);
      report.line(UTUNPK(directory.table(table).description));
    }
    report.blanks(4).text(UTUNPK(f.name), 17).line(UTUNPK(f.description));
  }
}

void writeSection(Report& report, DumpSection section, Directory* directory) {
  if (section == DumpSection::Overview) return writeOverview(report);
  if (!directory) return;
  using Writer = void (*)(Report&, Directory&);
  constexpr Writer writers[] = {writeDirectory,    writeTables, writeFields,
                                writeRecordAccess, writeBlocks, writeDeletedAreas,
                                writeDescriptions};
  constexpr int first = static_cast<int>(DumpSection::Directory);
  writers[static_cast<int>(section) - first](report, *directory);
}

}  // namespace

void writeDump(int unit, DumpSection section) {
  if (unit > 0 && UTOPEN(unit, "", "dsdump", ".dmp", FileMode::New, FileForm::Formatted) != 0)
    return;
  Report report(std::abs(unit));
  if (section != DumpSection::All) {
    writeSection(report, section, currentDirectory);
  } else {
    writeOverview(report);
    for (const auto& directory : openDirectories())
      for (const DumpSection part :
           {DumpSection::Directory, DumpSection::Tables, DumpSection::Fields,
            DumpSection::RecordAccess, DumpSection::Blocks, DumpSection::Descriptions})
        writeSection(report, part, directory.get());
  }
  const int closing = unit > 0 ? UTCLSQ(unit) : 0;
  if (const int status = report.status() != 0 ? report.status() : closing) {
    Report errors(databaseOptions.errorUnit);
    errors.line("%DS--------INFORMATION");
    errors.line("           Failed to write to DSDUMP file");
    errors.line("           " + UTIOER(status));
  }
}

}  // namespace korvelt
