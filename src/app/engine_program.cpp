#include "app/engine_program.h"

#include "app/program.h"
#include "base/messages.h"
#include "base/number_fields.h"
#include "base/text.h"
#include "database/directories.h"
#include "database/session_record.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/object_names.h"
#include "engine/basis/option_settings.h"
#include "engine/driver/run.h"
#include "engine/results/queries.h"
#include "enginedesk/dialogs/callbacks.h"
#include "ui/dialogs/dialog_callback.h"
#include "ui/session.h"

namespace korvelt {
namespace {

constexpr int dataVersion = 4;  // of the tables and what they mean

void tell(std::string_view what, const std::string& fileName) {
  line("");
  line(what, fileName);
  MSGUSE(Level::Information);
}

Opening create(const std::string& fileName) {
  tell("Initializing new database    :", fileName);
  DirectoryShape shape{.title = "Input data and results data for MIRUSK",
                       .tables = 96,
                       .fields = 288,
                       .words = 268435456};
  const Opening created = DSDIRO(modelUnit, modelDirectory, DirectoryMode::Create, shape);
  if (created != Opening::Done) return created;
  Session first{.program = std::string(engineBanner.program),
                .version = std::string(engineBanner.version),
                .dataVersion = dataVersion,
                .title = shape.title};
  return defineTables() == Status::Ok && DEADM(AdministrationAction::Write, first) == Status::Ok
             ? Opening::Done
             : Opening::Failed;
}

Opening open(const std::string& fileName) {
  tell("Opening old database         :", fileName);
  Session writer;
  if (const Opening opened = openOldDirectory(writer); opened != Opening::Done) return opened;
  if (writer.program == engineBanner.program && writer.dataVersion == dataVersion)
    return defineTables() == Status::Ok ? Opening::Done : Opening::Failed;
  line("WARNING: Cannot use this database.");
  line("");
  line("This version of MIRUSK :", engineBanner.version, "requires");
  line("MIRUSK database version:", dataVersion);
  line("");
  line("Database was created by:", writer.program);
  line("Program version        :", writer.version);
  line("Database version       :", writer.dataVersion);
  line("Database title         :", writer.title);
  MSGUSE(Level::WarningInBox);
  return Opening::Failed;
}

Opening PDINDB(const std::string& fileName, ModelStatus& status) {
  DirectoryInquiry directory;
  if (DSDIRI(modelUnit, modelDirectory, directory) != Status::Ok) return Opening::Failed;
  status = directory.defined ? ModelStatus::IsOld : ModelStatus::IsNew;
  return directory.defined ? open(fileName) : create(fileName);
}

const ModelKind engineModel{
    .program = engineBanner, .extension = ".mod", .openDirectory = PDINDB, .ofEngineOnly = true};

// What descriptions ask for in IfAppState. The dialogs of the other program don't have them set.
struct State {
  std::string_view name;
  const Setting<bool>& isOffered;
};
constexpr State states[] = {{"Nested", offeredAnalyses.nested},
                            {"CProcess", offeredAnalyses.continuousProcesses},
                            {"TProcess", offeredAnalyses.timeProcesses},
                            {"DProcess", offeredAnalyses.discreteProcesses},
                            {"Unofficial", offeredAnalyses.unofficial}};

void putRow(std::string_view label, std::string_view value) {
  constexpr std::size_t width = 29;
  line(padded(std::string(label), width) + ": " + std::string(value));
}

void tellContents() {
  line("");
  line("Database contents");
  line("");
  constexpr int width = 6;
  putRow("Number of variables", integerField(PIGENO(ModelObject::Variable), width));
  putRow("Number of events", integerField(PIGENO(ModelObject::Event), width));
  putRow("Number of results", integerField(PIGENO(ModelObject::Result), width));
  const std::string result = currentResult().name();
  if (!result.empty()) putRow("Selected result", result);
  MSGUSE(Level::Information);
}

void tellAnalyses() {
  struct Row {
    std::string_view label;
    const Setting<AnalysisMethod>& method;
    AnalysisType type;
  };
  constexpr Row rows[] = {
      {"Probability analysis", analysisSettings.probability, AnalysisType::Probability},
      {"First Passage Prob. analysis", analysisSettings.firstPassage,
       AnalysisType::ProcessProbability},
      {"Crossing rate analysis", analysisSettings.crossingRate, AnalysisType::CrossingRate},
      {"Distribution analysis", analysisSettings.distribution, AnalysisType::Distribution},
      {"Discrete process analysis", analysisSettings.process, AnalysisType::ProcessDistribution}};
  line("");
  line("Analysis options");
  line("");
  for (const Row& row : rows)
    putRow(row.label, RSIDNM({static_cast<int>(row.type), static_cast<int>(get(row.method))}));
  const std::string study = get(firstStudy.text);
  putRow("Parameter study", !get(analysisSettings.runsStudies) ? "Off"
                            : study.empty()                    ? "Not assigned"
                                                               : study);
  putRow("Importance factors", get(optionSettings.importanceFactors) ? "On" : "Off");
  constexpr std::string_view sensitivities[] = {"Off", "Selected parameters", "All parameters"};
  const int chosen = std::clamp(static_cast<int>(get(analysisSettings.sensitiveTo)), 1, 3);
  putRow("Parametric sensitivity", sensitivities[chosen - 1]);
  MSGUSE(Level::Information);
}

Status start(DialogCall& call) {
  if (openChosenModel(call, PIOPDB) != Status::Ok) return XSNTRY(3), Status::Failed;
  for (const State& state : states) set(state.isOffered, XSTEST(Inquiry::AppState, state.name));
  return Status::Ok;
}

Answer CBMPRB(std::string_view action) {
  return dialogCallback("CBMPRB", action, [](DialogCall& call) {
    if (call.action == "Initiate+Upd") {
      for (const State& state : states) XSSETS(state.name);
      return Status::Ok;
    }
    if (call.action == "Initiate+Acc") return start(call);
    if (call.action != "Fil+Exit+Acc") return call.unknownAction();
    KRVCLS();
    return Status::Ok;
  });
}

}  // namespace

Status PIOPDB(std::string_view prefix, std::string_view name, ModelStatus status) {
  setModelKind(engineModel);
  if (KRVOPN(prefix, name, status) != Status::Ok) return Status::Failed;
  if (status == ModelStatus::IsOld) {
    const std::string result = currentResult().name();
    // One that is gone is no reason to refuse the model.
    if (!result.empty()) (void)PISECR(result);
    tellContents();
  }
  tellAnalyses();
  return Status::Ok;
}

void fileEngineProgram() { AIRGCB("CBMPRB", CBMPRB); }

}  // namespace korvelt
