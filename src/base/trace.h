// The trace of routines, for those who look for a fault. A routine that wants to be found there
// begins with one line:
//
//   Traced trace("FAPPRB", request, point);
//
// It writes a line at once and another on every way out of the routine:
//
//   CALL FAPPRB('LIFE',81)
//   EXIT FAPPRB
//
// Which routines are traced, and where the lines go, is said at the start with the options KRVTRC
// (NONE, ALL, or parts of names such as FAP,ISP) and KRVDBG (MSG, STDOUT or a file), later in the
// dialogs of the Debug menu. A routine that isn't traced costs next to nothing.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/numbers.h"

namespace korvelt {

// Whether the routine is traced.
bool KRVTRQ(std::string_view routine);

class Traced {
 public:
  // Arguments are texts, numbers and enumerators, which show as their numbers.
  template <class... Arguments>
  explicit Traced(std::string_view routine, const Arguments&... arguments) {
    if (KRVTRQ(routine)) call(routine, {shown(arguments)...});
  }
  ~Traced();
  Traced(const Traced&) = delete;
  Traced& operator=(const Traced&) = delete;

 private:
  template <class Argument>
  static std::string shown(const Argument& argument) {
    if constexpr (std::is_enum_v<Argument>)
      return std::to_string(static_cast<int>(argument));
    else if constexpr (std::is_arithmetic_v<Argument>)
      return asText(argument);
    else if constexpr (std::is_convertible_v<Argument, int>)  // a record
      return asText(static_cast<int>(argument));
    else
      return "'" + std::string(argument) + "'";
  }

  void call(std::string_view routine, const std::vector<std::string>& arguments);

  std::string routine_;  // empty when it isn't traced
};

// Write lines of a form of their own, for routines that have asked KRVTRQ.
void writeTrace(std::span<const std::string> lines);
void writeTrace(const std::string& line);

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
