// The trace lines (base/trace.h) of the routines that every table of the application has. They show
// results, too:
//
//   CALL CMNSDV('GET',0,'LifeEnd')
//   EXIT CMNSDV : 0 25.0
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "base/status.h"

namespace korvelt {

enum class Trace { Call, Exit };

// Lists of names (...LST):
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
            std::string_view kind, double value, Status status = Status::Ok);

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

}  // namespace korvelt
