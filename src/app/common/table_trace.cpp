#include "app/common/table_trace.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/trace.h"

namespace korvelt {
namespace {

std::string start(Trace when, std::string_view routine) {
  return (when == Trace::Call ? "CALL " : "EXIT ") + std::string(routine);
}

std::string quoted(std::string_view text) { return "'" + std::string(text) + "'"; }

void addInteger(std::string& line, int value) { line += ' ' + std::to_string(value); }

}  // namespace

void KRVTRL(Trace when, std::string_view routine, std::string_view filter,
            std::span<const std::string> names) {
  constexpr std::size_t lineLength = 72;
  if (!KRVTRQ(routine)) return;
  std::string line = start(when, routine);
  if (when == Trace::Call) return writeTrace(line + "(" + quoted(filter) + ")");
  line += " : " + std::to_string(names.size());
  for (const std::string& name : names) {
    if (line.size() + 1 + name.size() > lineLength) break;
    line += ' ' + name;
  }
  writeTrace(line);
}

void KRVTRT(Trace when, std::string_view routine, std::string_view action, std::string_view kind,
            int record, std::string_view value) {
  if (!KRVTRQ(routine)) return;
  std::string line = start(when, routine);
  if (when == Trace::Call) {
    line += "(" + quoted(action) + "," + quoted(kind) + "," + std::to_string(record);
    if (action == "PUT") line += "," + quoted(value);
    line += ")";
  } else if (action == "GET") {
    line += " : " + std::to_string(record) + ' ' + std::string(kind) + " = " + std::string(value);
  }
  writeTrace(line);
}

void KRVTRO(Trace when, std::string_view routine, std::string_view action, int record,
            std::string_view owner, int ownerRecord) {
  if (!KRVTRQ(routine)) return;
  const std::string ownerText = owner.empty() ? std::to_string(ownerRecord) : quoted(owner);
  const bool ownerIsAsked = action == "OWN";
  if (when == Trace::Call) {
    writeTrace(start(when, routine) + "(" + quoted(action) + "," +
               (ownerIsAsked ? std::to_string(record) : ownerText) + ")");
  } else {
    writeTrace(start(when, routine) + " :" + (ownerIsAsked ? ownerText : std::to_string(record)));
  }
}

void KRVTRS(Trace when, std::string_view routine, std::string_view action, int record,
            std::string_view kind, double value, Status status) {
  if (!KRVTRQ(routine)) return;
  std::string line = start(when, routine);
  if (when == Trace::Call) {
    line += "(" + quoted(action) + "," + std::to_string(record) + "," + quoted(kind);
    if (action == "PUT") line += "," + CSDBLT(value);
    line += ")";
  } else {
    line += " : " + std::to_string(static_cast<int>(status));
    if (action == "GET") line += ' ' + CSDBLT(value);
  }
  writeTrace(line);
}

void KRVTRF(Trace when, std::string_view routine, const FunctionOptionTrace& request) {
  if (!KRVTRQ(routine)) return;
  std::string line = start(when, routine);
  if (when == Trace::Call) {
    line += "(";
    if (!CsIsBlank(request.group)) line += quoted(request.group) + ",";
    line += quoted(request.keyword) + "," + std::to_string(request.requested);
    if (request.keyword == "OPTMENU") line += "," + std::to_string(request.alternative);
    line += ",NFOP:" + std::to_string(request.options) +
            ",NARG:" + std::to_string(request.arguments) + ")";
  } else if (request.answered) {
    line += " :";
    addInteger(line, request.number);
    line += ' ' + std::string(request.text);
  } else {
    line += " : NFOP";
    addInteger(line, request.options);
    line += " NARG";
    addInteger(line, request.arguments);
  }
  writeTrace(line);
}

}  // namespace korvelt
