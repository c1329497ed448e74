#include "app/trace.h"

#include <algorithm>
#include <utility>

#include "base/files.h"
#include "base/message_buffer.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "base/options.h"
#include "base/paths.h"
#include "base/text.h"

namespace korvelt {
namespace {

constexpr std::size_t longestName = 6, mostNames = 20;

TraceSettings settings;

// A message under construction stays as it is.
void showAsMessage(std::span<const std::string> lines) {
  const MessageBuffer underConstruction = std::exchange(messageBuffer(), {});
  for (const std::string& line : lines) MSGPUT(line);
  MSGUSE(MSGERR() ? 4 : MSGCOD() ? 2 : 0);
  messageBuffer() = underConstruction;
}

// The unit of the trace file, which is opened for each event so that it is complete at any moment.
int openTraceFile() {
  int unit = 21;
  while (unit <= 99 && unitIsOpen(unit)) ++unit;
  const FileMode mode = UtAccess(settings.file, Access::Exists) ? FileMode::Append : FileMode::New;
  if (unit > 99 || UTOPEN(unit, "", settings.file, "", mode, FileForm::Formatted) != 0)
    return UTUNIT().output;
  return unit;
}

void write(std::span<const std::string> lines) {
  if (settings.output == TraceOutput::Messages) return showAsMessage(lines);
  const int standardOutput = UTUNIT().output;
  const int unit = settings.output == TraceOutput::File ? openTraceFile() : standardOutput;
  for (const std::string& line : lines) writeRecord(unit, ' ' + line);
  if (unit != standardOutput) (void)UTCLSQ(unit);
}

void write(std::string line) { write(std::span(&line, 1)); }

std::string start(Trace when, std::string_view routine) {
  return (when == Trace::Call ? "CALL " : "EXIT ") + std::string(routine);
}

std::string quoted(std::string_view text) { return "'" + std::string(text) + "'"; }

void addInteger(std::string& line, int value) { line += ' ' + std::to_string(value); }

}  // namespace

bool KRVTRQ(std::string_view routine) {
  if (settings.choice != TraceChoice::Selected) return settings.choice == TraceChoice::All;
  return std::any_of(settings.names.begin(), settings.names.end(),
                     [&](const std::string& name) { return routine.find(name) != routine.npos; });
}

// The lone quote stays: traces are compared with older ones.
void KRVTRA(Trace when, std::string_view routine) {
  if (KRVTRQ(routine)) write(start(when, routine) + (when == Trace::Call ? "(')" : ""));
}

void KRVTRI(Trace when, std::string_view routine, std::string_view text) {
  if (!KRVTRQ(routine)) return;
  write(start(when, routine) + (when == Trace::Call ? "(" + quoted(text) + ")" : ""));
}

void KRVTRX(Trace when, std::string_view routine, std::string_view action, int status) {
  if (!KRVTRQ(routine)) return;
  std::string line = start(when, routine) + "(" + quoted(action) + ")";
  if (when == Trace::Call) return write(std::move(line));
  if (status != 0) line += " with ISTAT " + std::to_string(status);
  write(std::vector<std::string>{line, ""});
}

void KRVTRL(Trace when, std::string_view routine, std::string_view filter,
            std::span<const std::string> names) {
  constexpr std::size_t lineLength = 72;
  if (!KRVTRQ(routine)) return;
  std::string line = start(when, routine);
  if (when == Trace::Call) return write(line + "(" + quoted(filter) + ")");
  line += " : " + std::to_string(names.size());
  for (const std::string& name : names) {
    if (line.size() + 1 + name.size() > lineLength) break;
    line += ' ' + name;
  }
  write(std::move(line));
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
  write(std::move(line));
}

void KRVTRO(Trace when, std::string_view routine, std::string_view action, int record,
            std::string_view owner, int ownerRecord) {
  if (!KRVTRQ(routine)) return;
  const std::string ownerText = owner.empty() ? std::to_string(ownerRecord) : quoted(owner);
  const bool ownerIsAsked = action == "OWN";
  if (when == Trace::Call) {
    write(start(when, routine) + "(" + quoted(action) + "," +
          (ownerIsAsked ? std::to_string(record) : ownerText) + ")");
  } else {
    write(start(when, routine) + " :" + (ownerIsAsked ? ownerText : std::to_string(record)));
  }
}

void KRVTRS(Trace when, std::string_view routine, std::string_view action, int record,
            std::string_view kind, double value, int status) {
  if (!KRVTRQ(routine)) return;
  std::string line = start(when, routine);
  if (when == Trace::Call) {
    line += "(" + quoted(action) + "," + std::to_string(record) + "," + quoted(kind);
    if (action == "PUT") line += "," + CSDBLT(value);
    line += ")";
  } else {
    line += " : " + std::to_string(status);
    if (action == "GET") line += ' ' + CSDBLT(value);
  }
  write(std::move(line));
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
  write(std::move(line));
}

const TraceSettings& traceSettings() { return settings; }

void traceRoutines(TraceChoice choice, std::span<const std::string> names) {
  settings.choice = choice;
  settings.names.clear();
  for (const std::string& name : names.first(std::min(names.size(), mostNames)))
    if (!CsIsBlank(name)) settings.names.push_back(CsUpper(CsTrim(name).substr(0, longestName)));
}

void traceTo(TraceOutput output, std::string_view file) {
  settings.output = output;
  if (!file.empty()) settings.file = file;
}

void startTrace() {
  std::string routines;
  (void)UTOPTT("KRVTRC", routines);
  if (CsIsBlank(routines) || CsEqualNc(routines, "NONE")) {
    traceRoutines(TraceChoice::None);
  } else if (CsEqualNc(routines, "ALL")) {
    traceRoutines(TraceChoice::All);
  } else {
    std::replace(routines.begin(), routines.end(), ',', ' ');
    std::vector<std::string> names;
    std::string name;
    for (int n = 1; CSTOKN(routines, n, " ", name) == 0; ++n) names.push_back(name);
    traceRoutines(TraceChoice::Selected, names);
  }

  std::string output;
  (void)UTOPTT("KRVDBG", output);
  if (CsEqualNc(output, "MSG")) {
    traceTo(TraceOutput::Messages);
  } else if (CsIsBlank(output) || CsEqualNc(output, "STDOUT")) {
    traceTo(TraceOutput::StandardOutput);
  } else {
    // The file is named in capitals, in the folder that was given.
    const std::string folder = UtDirPart(output).value_or("");
    traceTo(TraceOutput::File, folder + CsUpper(output.substr(folder.size())));
  }
}

}  // namespace korvelt
