#include "base/trace.h"

#include <algorithm>
#include <utility>

#include "base/files.h"
#include "base/message_buffer.h"
#include "base/messages.h"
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
  MSGUSE(MSGERR() ? Level::Error : MSGCOD() ? Level::Warning : Level::Information);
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

}  // namespace

void writeTrace(std::span<const std::string> lines) {
  if (settings.output == TraceOutput::Messages) return showAsMessage(lines);
  const int standardOutput = UTUNIT().output;
  const int unit = settings.output == TraceOutput::File ? openTraceFile() : standardOutput;
  for (const std::string& line : lines) writeRecord(unit, ' ' + line);
  if (unit != standardOutput) (void)UTCLSQ(unit);
}

void writeTrace(const std::string& line) { writeTrace(std::span(&line, 1)); }

bool KRVTRQ(std::string_view routine) {
  if (settings.choice != TraceChoice::Selected) return settings.choice == TraceChoice::All;
  return std::any_of(settings.names.begin(), settings.names.end(),
                     [&](const std::string& name) { return routine.find(name) != routine.npos; });
}

void Traced::call(std::string_view routine, const std::vector<std::string>& arguments) {
  routine_ = routine;
  std::string call = "CALL " + routine_ + '(';
  for (const std::string& argument : arguments) {
    if (&argument != &arguments.front()) call += ',';
    call += argument;
  }
  if (arguments.empty()) call += '\'';
  writeTrace(call + ')');
}

Traced::~Traced() {
  if (!routine_.empty()) writeTrace("EXIT " + routine_);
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
    for (int n = 1; CSTOKN(routines, n, " ", name); ++n) names.push_back(name);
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
