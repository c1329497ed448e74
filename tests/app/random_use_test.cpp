// The whole program under strain, with a model that holds a bit of everything: random words, random
// use of the windows, and models that are damaged at random. Nothing crashes, and Ctrl-C ends
// whatever takes long.
#include <gtest/gtest.h>
#include <pty.h>
#include <signal.h>
#include <sys/mount.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <cstring>
#include <functional>
#include <random>
#include <sstream>

#include "app/program.h"
#include "base/hooks.h"
#include "base/interrupt.h"
#include "model_of_everything.h"
#include "support/random_trials.h"
#include "ui/activation/run.h"
#include "ui/activation/saving.h"
#include "ui/line/commands.h"
#include "ui/line/loop.h"
#include "ui/line/startup_input.h"
#include "ui/windows/actions.h"
#include "ui/windows/dialog_window.h"
#include "ui/windows/menus.h"
#include "ui/windows/startup_window.h"
#include "ui/windows/windows.h"
#include "watched_model.h"

namespace korvelt {
namespace {

// ---- A person at a terminal

// Ctrl-C after some seconds of work, however busy the machine is; what doesn't end then hangs.
void beImpatient(int seconds) {
  static int alarms;
  alarms = 0;
  signal(SIGPROF, [](int) {
    if (++alarms > 10) abort();
    raise(SIGINT);
  });
  const itimerval patience{{seconds, 0}, {seconds, 0}};
  setitimer(ITIMER_PROF, &patience, nullptr);
  alarm(300);  // ends what waits for ever
}

using NextLine = std::function<std::optional<std::string>()>;

using Options = std::vector<const char*>;

constexpr const char* interruptedMark = ">>>> interrupted";

// Types lines to the program until there are no more, or one of them ends it.
[[noreturn]] void useProgram(const Options& options, const NextLine& nextLine) {
  int master, terminal;
  if (openpty(&master, &terminal, nullptr, nullptr, nullptr) != 0) _exit(3);
  dup2(terminal, STDIN_FILENO);
  beImpatient(10);
  prepareProgram(options);
  // Whoever is asked for another model gives up.
  if (write(master, "..\n", 3) != 3) _exit(4);
  const StartupAnswer answer = QuJnlDbsRun();
  if (answer == StartupAnswer::Abandoned) QuExit();
  startSession(answer);
  WatchedModel model("model.JNL");
  std::string before;
  const auto tell = [&](const std::string& fault, const std::string& line) {
    if (!fault.empty()) std::fprintf(stderr, "FATAL: %safter: %s\n", fault.c_str(), line.c_str());
  };
  while (const std::optional<std::string> line = nextLine()) {
    beImpatient(5);
    tell(model.comparePrints(), before);
    std::printf("\n>>>> %s\n", line->c_str());
    std::fflush(stdout);
    beImpatient(5);
    QuLineInput(*line);
    if (QuCheckInterrupt()) std::puts(interruptedMark);
    QuInterruptClear();
    tell(model.check(), *line);
    saveModel(false);
    before = *line;
  }
  beImpatient(10);
  QuExitProgram();
}

std::string lastLines(const std::string& file) {
  const std::string text = readFile(file);
  return text.substr(text.size() - std::min<std::size_t>(text.size(), 5000));
}

// With a damaged model the program may give up in good order.
enum class FatalEnd { IsAllowed, IsFault };

// In a process of its own. What was wrong; empty when all went well.
std::string useProgramApart(FatalEnd fatalEnd, const std::function<void()>& use) {
  const pid_t process = fork();
  if (process == 0) {
    if (!freopen("output.txt", "w", stdout) || !freopen("errors.txt", "w", stderr)) _exit(5);
    use();
  }
  int status = -1;
  waitpid(process, &status, 0);
  const std::string errors = readFile("errors.txt");
  const auto tellsOf = [&](std::string_view fault) { return errors.find(fault) != errors.npos; };
  if (WIFEXITED(status) && !tellsOf("Sanitizer") && !tellsOf("runtime error") &&
      !tellsOf("ERROR IN ROUTINE") && (fatalEnd == FatalEnd::IsAllowed || !tellsOf("FATAL")))
    return {};
  return lastLines("output.txt") + "\n" + errors.substr(0, 10000);
}

std::string typeToProgram(FatalEnd fatalEnd, const NextLine& nextLine, Options options = {}) {
  options.insert(options.end(), {"/NAME=model", "/STATUS=Old"});
  return useProgramApart(fatalEnd, [&] { useProgram(options, nextLine); });
}

// What is printed of all that the model holds.
std::string printAll(const Options& options) {
  auto next = std::begin(printsOfEverything);
  const std::string fault = typeToProgram(
      FatalEnd::IsFault,
      [&]() -> std::optional<std::string> {
        if (next == std::end(printsOfEverything)) return {};
        return ".. " + std::string(*next++);
      },
      options);
  const std::string shown = readFile("output.txt");
  return fault + shown.substr(shown.find(">>>>"));
}

// Types lines to the program, then plays its journal on the same model: both must end alike.
std::string typeAndReplay(const std::string& model, const NextLine& nextLine,
                          const Options& options = {}) {
  const std::string extension = std::filesystem::path(model).extension();
  const auto begin = [&] { writeFile("model" + extension, readFile(model)); };
  begin();
  std::filesystem::remove("model.JNL");
  if (std::string fault = typeToProgram(FatalEnd::IsFault, nextLine, options); !fault.empty())
    return fault;
  // A run that was interrupted, had used up its time, or drew other numbers ends otherwise.
  for (const char* const mark : {interruptedMark, "time limit exceeded"})
    if (readFile("output.txt").find(mark) != std::string::npos) return {};

  const std::string journal = readFile("model.JNL");
  if (journal.find("SEEDS RANDOM") != journal.npos) return {};
  writeFile("replay.cmd", journal);
  const std::string expected = printAll(options);
  begin();
  std::string replay = "korvelt /NAME=model /STATUS=OLD /FORCED-EXIT";
  for (const char* const option : options) replay += " '" + std::string(option) + "'";
  (void)std::system((replay + " /COMMAND-FILE=replay.cmd </dev/null >replay.txt 2>&1").c_str());
  const std::string played = readFile("replay.txt");
  if (played.find("was not carried out.") != played.npos) return lastLines("replay.txt");
  const std::string replayed = printAll(options);
  if (replayed == expected) return {};
  writeFile("typed.txt", expected);
  writeFile("replayed.txt", replayed);
  (void)std::system("diff typed.txt replayed.txt >difference.txt");
  return "The journal gives another model:\n" + readFile("difference.txt").substr(0, 5000);
}

// ---- Random words

constexpr const char* values[] = {
    "W1",   "K1",    "YIELD", "STRESS",  "MARGIN", "SYSTEM",   "RESERVE",  "I1",      "NEW",
    "NEXT", "'a b'", "''",    "' '",     "0",      "1",        "2",        "3",       "-1",
    "0.5",  "2.5",   "25",    "1000",    "2025",   "2030",     "1E-5",     "1E5",     "1E30",
    "*",    "-1E30", "W*",    "'R - S'", "W1-lnA", "YIELD-Mu", "99999999", "X",       "BUTT",
    "COS2", "SWAY",  "SITE",  "YIELDS",  "'Mean'", "102",      "7",        "NS-D-SEA"};
constexpr const char* controls[] = {"..", "<<<", "#",     "?",   "??",       "LOOP", "END",
                                    "(",  ")",   "$1/0$", "% c", "\xc3\xa9", "-?",   "''"};

class RandomWords {
 public:
  RandomWords(unsigned seed, const Strings& commands) : random_(seed), commands_(commands) {}

  std::string line() {
    const std::size_t kind = below(20);
    if (kind < 10) return ".. " + nearly(any(commands_));
    std::string text = kind < 12 ? ".. " + word() : word();
    while (below(4) == 0) text += ' ' + word();
    return text;
  }

 private:
  std::size_t below(std::size_t end) { return random_() % end; }

  template <class List>
  std::string any(const List& list) {
    return std::string(list[below(std::size(list))]);
  }

  // With other words here and there.
  std::string nearly(const std::string& command) {
    std::istringstream words(command);
    std::string text;
    for (std::string each; words >> each;)
      text += (below(12) == 0 ? any(values) : each) + (below(30) == 0 ? " " + each + " " : " ");
    return text;
  }

  std::string word() {
    const std::size_t kind = below(100);
    const Strings offered = QuTtyAlternatives().words;
    if (kind < 3) return any(controls);
    if (kind < 5) return noise();
    if (kind < 15) return ":";
    if (kind < 18) return ";";
    if (kind < 30 || offered.empty()) return any(values);
    const std::string chosen = any(offered);
    // Behind FILE waits EXIT.
    if (chosen == "FILE" || chosen == "EXIT") return "..";
    if (chosen == "LOOP" && kind < 95) return ":";
    return kind < 36 ? chosen.substr(0, 1 + below(chosen.size() + 1)) : chosen;
  }

  // Nothing that runs other programs, and no way out of the folder.
  std::string noise() {
    std::string text;
    for (std::size_t size = below(100); size > 0; --size) text += static_cast<char>(below(256));
    std::erase_if(text, [](char c) { return c == '!' || c == '@' || c == '/' || c == '\n'; });
    return text;
  }

  std::mt19937 random_;
  const Strings& commands_;
};

// ---- Random clicks

// A person who opens any dialog, and there chooses, types and presses whatever can be reached.
class RandomClicks {
 public:
  explicit RandomClicks(unsigned seed) : random_(seed) {}

  void act() {
    std::vector<DialogWindow*> open;
    for (const auto& [name, dialog] : rootItem().dialogs)
      if (isDialogOpen(*dialog)) open.push_back(windowOf(*dialog));
    constexpr std::size_t mostOpen = 4;
    if (open.empty() || (open.size() < mostOpen && below(30) == 0))
      chooseIn(menuEntries(topItem()));
    else
      useDialog(*open[below(open.size())]);
    desktop().pump({});
  }

 private:
  std::size_t below(std::size_t end) { return random_() % end; }

  // Those that would wait for the mouse, or for an answer in a window of the desktop.
  static bool waits(std::string_view label) {
    constexpr std::string_view labels[] = {
        "...", "Select Printer...", "Zoom In", "Zoom Out", "Pan", "Exit..."};
    return std::ranges::find(labels, label) != std::end(labels);
  }

  void chooseIn(const std::vector<MenuEntry>& menu) {
    if (menu.empty()) return;
    const MenuEntry& entry = menu[below(menu.size())];
    if (!entry.enabled || entry.label.empty() || waits(entry.label)) return;
    note("menu", entry.label);
    if (entry.entries) return chooseIn(entry.entries());
    entry.run();
  }

  void useDialog(DialogWindow& window) {
    if (below(40) == 0) return window.window().onClose();
    const auto& shown = window.shown();
    const DialogWindow::Shown& one = shown[below(shown.size())];
    if (one.isEnabled) use(*one.control, window);
  }

  void use(Control& control, DialogWindow& window) {
    const auto tell = [&](ControlEvent event) { control.on(event); };
    if (below(100) == 0) return tell(ControlEvent::HelpKey);
    tell(ControlEvent::FocusIn);
    switch (control.kind) {
      case ControlKind::Button:
        if (waits(control.text())) return;
        note("press", control.text());
        return tell(ControlEvent::Click);
      case ControlKind::Check:
      case ControlKind::Radio:
        note("mark", control.text());
        return tell(ControlEvent::Click);
      case ControlKind::Field:
      case ControlKind::Lines:
        control.setText(values[below(std::size(values))]);
        note("type", control.text());
        tell(ControlEvent::Change);
        if (below(4) != 0) return tell(ControlEvent::FocusOut);
        tell(ControlEvent::ReturnKey);
        return window.pressReturnButton();
      case ControlKind::Choice:
      case ControlKind::List:
      case ControlKind::MultiList: {
        std::vector<int> places(control.kind == ControlKind::MultiList ? below(4) : 1);
        for (int& place : places) place = static_cast<int>(below(10));
        std::ranges::sort(places);
        const auto again = std::ranges::unique(places);  // nobody marks a row twice
        places.erase(again.begin(), again.end());
        control.select(places);
        note("select", std::to_string(places.empty() ? -1 : places.front()));
        tell(ControlEvent::Select);
        if (below(10) == 0) tell(ControlEvent::DoubleClick);
        return;
      }
      case ControlKind::Label:
      case ControlKind::Pane:
        return;
    }
  }

  static void note(std::string_view what, std::string_view where) {
    std::printf("\n>>>> %.*s %.*s\n", static_cast<int>(what.size()), what.data(),
                static_cast<int>(where.size()), where.data());
    std::fflush(stdout);
  }

  std::mt19937 random_;
};

[[noreturn]] void clickAtRandom(unsigned seed, int actions) {
  setenv("QT_QPA_PLATFORM", "offscreen", 1);
  prepareProgram(std::vector{"/INTERFACE=WINDOWS", "/NAME=model", "/STATUS=Old"});
  if (!isInWindows()) _exit(0);  // the program was built without windows
  hooks().showMessage = [](MessageKind, bool, std::string_view text) {
    std::printf("%.*s", static_cast<int>(text.size()), text.data());
  };
  startSession(askForModel());
  RandomClicks person(seed);
  while (actions-- > 0) {
    beImpatient(5);
    person.act();
  }
  beImpatient(10);
  QuExitProgram();
}

// ---- Damage

void damage(std::string& bytes, unsigned seed) {
  std::mt19937 random(seed);
  for (std::size_t hits = 1 + random() % 4; hits > 0; --hits) {
    const std::size_t word = 4 * (random() % (bytes.size() / 4));
    const int32_t numbers[] = {0, -1, 1, INT32_MAX, INT32_MIN, static_cast<int32_t>(random())};
    if (random() % 2 == 0)
      bytes[word + random() % 4] ^= static_cast<char>(1 << random() % 8);
    else
      std::memcpy(&bytes[word], &numbers[random() % 6], 4);
  }
}

// ---- The tests

// The commands of an example that begin so.
Strings examples(std::string_view begin, std::string_view name = "displays.cmd") {
  Strings lines;
  std::ifstream file(projectFile("examples/" + std::string(name)));
  for (std::string line; std::getline(file, line);)
    if (line.starts_with(begin) && !line.starts_with('%') && !line.empty()) lines.push_back(line);
  return lines;
}

// The commands that people are shown, and those that the recorded sessions type: of the whole
// program, or of its engine.
Strings allCommands(bool ofEngine = false) {
  Strings commands;
  for (const char* const folder : {"examples", "tests/commands"}) {
    for (const auto& entry : std::filesystem::directory_iterator(projectFile(folder))) {
      const std::string name = entry.path().stem();
      if (entry.path().extension() != ".cmd" || name.starts_with("engine") != ofEngine) continue;
      std::ifstream file(entry.path());
      for (std::string line; std::getline(file, line);) {
        if (line.empty() || line.find_first_of("%@!#/") != line.npos || line.ends_with('\\'))
          continue;
        if (line.starts_with(' ') && !commands.empty())
          commands.back() += line;
        else
          commands.push_back(line);
      }
    }
  }
  std::erase_if(commands, [](const std::string& each) { return each.starts_with("EXIT"); });
  std::ranges::sort(commands);
  return commands;
}

// Calls `attempt` with one seed after the other until it tells what went wrong.
void tryAll(int slice, int whole, const std::function<std::string(unsigned)>& attempt) {
  const unsigned first = randomSeed(0);
  int failures = 0;
  for (unsigned seed = first; seed < first + randomTrials(slice, whole) && failures < 20; ++seed) {
    const std::string fault = attempt(seed);
    if (fault.empty()) continue;
    ADD_FAILURE() << "seed " << seed << "\n" << fault;
    ++failures;
  }
}

class ProgramUnderStrain : public testing::Test {
 protected:
  void SetUp() override { makeModelOfEverything("everything"); }

  const TemporaryFolder folder_;
};

// Whatever is refused leaves the model, its prints, the lists of the dialogs and the journal as
// they were, and the journal repeats what was done.
TEST_F(ProgramUnderStrain, TakesAllWords) {
  const Strings commands = allCommands();
  tryAll(1, 20, [&](unsigned seed) {
    int lines = std::getenv("KORVELT_LONG_TESTS") ? 500 : 200;
    RandomWords words(seed, commands);
    return typeAndReplay("everything.MOD", [&]() -> std::optional<std::string> {
      if (lines-- == 0) return {};
      return words.line();
    });
  });
}

// The engine as a program of its own, with a model that its three examples make.
TEST(EngineUnderStrain, TakesAllWords) {
  const TemporaryFolder folder;
  const std::string menus = "/MENUFILE=" + projectFile("examples/engine-menus.txt");
  setenv("TALVO_WRK", projectFile("src/app/menutext").c_str(), 1);
  Strings commands = allCommands(true);
  std::ofstream all("all.cmd");
  all << "DEFINE ANALYSIS-OPTION SEEDS DEFAULT\n";  // the same random numbers in each run
  for (const char* const name : {"nested.cmd", "crossing-rate.cmd", "process.cmd"})
    for (const std::string& command : examples("", name)) {
      all << command << '\n';
      commands.push_back(command);
    }
  all.close();
  const std::string make = "korvelt '" + menus +
                           "' /NAME=everything /STATUS=NEW /FORCED-EXIT /COMMAND-FILE=all.cmd"
                           " </dev/null >made.txt 2>&1";
  ASSERT_EQ(std::system(make.c_str()), 0) << readFile("made.txt");

  tryAll(1, 20, [&](unsigned seed) {
    int lines = 500;
    RandomWords words(seed, commands);
    const auto nextLine = [&]() -> std::optional<std::string> {
      if (lines-- == 0) return {};
      return words.line();
    };
    return typeAndReplay("everything.mod", nextLine, {menus.c_str()});
  });
}

TEST_F(ProgramUnderStrain, TakesAllClicks) {
  tryAll(1, 20, [&](unsigned seed) {
    writeFile("model.MOD", readFile("everything.MOD"));
    return useProgramApart(FatalEnd::IsFault, [&] { clickAtRandom(seed, 3000); });
  });
}

// Prints, displays and analyses of what the model holds, damaged or not.
TEST_F(ProgramUnderStrain, WorksWithDamagedModels) {
  Strings commands = examples("DISPLAY");
  for (const std::string& run : examples("RUN")) commands.push_back(run);
  for (const char* const line :
       {"PRINT FATIGUE-POINT ( ONLY * )", "PRINT VARIABLE ( ONLY * )", "PRINT EVENT ( ONLY * )",
        "PRINT DISTRIBUTION YIELD ;", "PRINT FUNCTION DESCRIPTION ( ONLY * )", "PRINT INSPECTION *",
        "PRINT PLAN-INSPECTION NEXT POINTWISE", "PRINT RESULT ALL ( ONLY * )",
        "PRINT SN-CURVE ( ONLY * )", "PRINT WAVE-STATISTICS ( ONLY * )",
        "PRINT TRANSFER-FUNCTION ( ONLY * ) ( ONLY * )", "PRINT UNCERTAINTY VALUE *",
        "RUN PLAN-INSPECTION W1 2029 AGAIN ' '"})
    commands.emplace_back(line);

  tryAll(2, 20, [&](unsigned seed) {
    std::string bytes = readFile("everything.MOD");
    damage(bytes, seed);
    writeFile("model.MOD", bytes);
    auto next = commands.begin();
    return typeToProgram(FatalEnd::IsAllowed, [&]() -> std::optional<std::string> {
      if (next == commands.end()) return {};
      return ".. " + *next++;
    });
  });
}

// ---- What the program has accepted stays

// A disc of 3 MB, until the test ends.
class SmallDisc {
 public:
  explicit SmallDisc(std::string folder) : folder_(std::move(folder)) {
    std::filesystem::create_directory(folder_);
    isThere_ = mount("none", folder_.c_str(), "tmpfs", 0, "size=3m") == 0;
  }
  ~SmallDisc() {
    if (isThere_) umount2(folder_.c_str(), MNT_DETACH);
  }
  SmallDisc(const SmallDisc&) = delete;
  bool isThere() const { return isThere_; }

 private:
  std::string folder_;
  bool isThere_;
};

TEST_F(ProgramUnderStrain, KeepsFinishedCommandsWhenTheDiscIsFull) {
  const SmallDisc disc("disc");
  if (!disc.isThere()) {
    GTEST_SKIP() << "only root can make a small disc";
  }
  std::filesystem::copy_file("everything.MOD", "disc/model.MOD");
  std::ofstream commands("fill.cmd");
  for (int i = 1; i <= 40; ++i) {
    commands << "CREATE VARIABLE V" << i << " ' ' FITTED-DISTRIBUTION Normal Mean-StD FIT FIT\n"
             << "  OBSERVATION UNWEIGHTED ( ONLY\n";
    for (int k = 1; k < 4000; ++k) commands << ' ' << k * i << (k % 20 == 0 ? "\n" : "");
    commands << " )\n";
  }
  commands.close();
  const std::string program = "korvelt /NAME=model /PREFIX=disc/ /STATUS=OLD";
  EXPECT_NE(std::system((program + " /FORCED-EXIT /COMMAND-FILE=fill.cmd </dev/null >out").c_str()),
            0);
  const std::string output = readFile("out");
  EXPECT_NE(output.find("NO SPACE LEFT"), output.npos) << output;
  int last = 0;
  while (output.find("Created variable V" + std::to_string(last + 1) + ' ') != output.npos) ++last;
  ASSERT_GT(last, 0) << output;

  writeFile("print.cmd", "PRINT VARIABLE ( ONLY V" + std::to_string(last) + " )\n");
  EXPECT_EQ(
      std::system((program + " /FORCED-EXIT /COMMAND-FILE=print.cmd </dev/null >out").c_str()), 0)
      << readFile("out");
}

}  // namespace
}  // namespace korvelt
