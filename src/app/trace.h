// The trace of the application's routines, for those who look for a fault. A traced routine writes
// a line when it is called and another when it returns:
//
//   CALL CMNSDV('GET',0,'VALUE')
//   EXIT CMNSDV : 0 25.0
//
// Which routines are traced, and where the lines go, is said at the start with the options KRVTRC
// (NONE, ALL, or parts of names such as FAP,ISP) and KRVDBG (MSG, STDOUT or a file), later in the
// dialogs of the Debug menu (debug_dialogs.cpp). A routine that isn't traced costs next to nothing.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace korvelt {

enum class Trace { Call, Exit };

// Whether the routine is traced.
bool KRVTRQ(std::string_view routine);

// Routines without arguments, such as those that define tables; routines with one text, such as
// those that install a module's defaults.
void KRVTRA(Trace when, std::string_view routine);
void KRVTRI(Trace when, std::string_view routine, std::string_view text);

// Dialog callbacks. dialog_callback.h calls it for all of them.
void KRVTRX(Trace when, std::string_view routine, std::string_view action, int status = 0);

// The routines that every table of the application has. Lists of names (...LST):
void KRVTRL(Trace when, std::string_view routine, std::string_view filter,
            std::span<const std::string> names = {});

// Texts of a record (...TXT); `action` is GET or PUT:
void KRVTRT(Trace when, std::string_view routine, std::string_view action, std::string_view kind,
            int record, std::string_view value = {});

// Owners (...OWN). The action OWN asks for the owner of `record`, any other for the record of that
// kind which `owner` has; an owner without a name is told by its record `ownerRecord`.
void KRVTRO(Trace when, std::string_view routine, std::string_view action, int record,
            std::string_view owner, int ownerRecord);

// Values of a record that may be uncertain (...SDV); `action` is GET or PUT:
void KRVTRS(Trace when, std::string_view routine, std::string_view action, int record,
            std::string_view kind, double value, int status = 0);

// What an engine function asks of a table's record (...LSI).
struct FunctionOptionTrace {
  std::string_view group = {};
  std::string_view keyword = {};
  int requested = 0;
  int alternative = 0;  // of an option menu
  int options = 0;      // so far
  int arguments = 0;
  bool answered = false;  // with these two
  int number = 0;
  std::string_view text = {};
};
void KRVTRF(Trace when, std::string_view routine, const FunctionOptionTrace& request);

// ---- Settings

enum class TraceChoice { None, All, Selected };
enum class TraceOutput { StandardOutput, Messages, File };

struct TraceSettings {
  TraceChoice choice = TraceChoice::Selected;
  std::vector<std::string> names;  // every routine is traced whose name contains one of them
  TraceOutput output = TraceOutput::StandardOutput;
  std::string file;
};
const TraceSettings& traceSettings();

// Names count with their first 6 characters, and 20 of them at most; in capitals.
void traceRoutines(TraceChoice choice, std::span<const std::string> names = {});
void traceTo(TraceOutput output, std::string_view file = {});

// Sets the trace as the options of the run say.
void startTrace();

}  // namespace korvelt
