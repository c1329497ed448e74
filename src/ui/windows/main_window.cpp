#include "ui/windows/main_window.h"

#include <algorithm>
#include <filesystem>

#include "base/interrupt.h"
#include "base/text.h"
#include "base/text_list.h"
#include "ui/activation/activation.h"
#include "ui/activation/run.h"
#include "ui/activation/saving.h"
#include "ui/fields/startup_dialog.h"
#include "ui/items/command_stack.h"
#include "ui/items/conditions.h"
#include "ui/journal/startup_info.h"
#include "ui/line/command_files.h"
#include "ui/line/commands.h"
#include "ui/tokens/quote_token.h"
#include "ui/windows/actions.h"
#include "ui/windows/add_button.h"
#include "ui/windows/file_menu.h"
#include "ui/windows/icons.h"
#include "ui/windows/menus.h"
#include "ui/windows/message_boxes.h"
#include "ui/windows/picks.h"
#include "ui/windows/windows.h"

namespace korvelt {
namespace {

struct ConsoleKey {
  std::string_view label, tip, line;
};
constexpr ConsoleKey consoleKeys[] = {{"..", "Abort current command", ".."},
                                      {"#", "Insert new command", "#"},
                                      {"//", "Select current default", ":"},
                                      {";", "Select default repeatedly", ";"},
                                      {"?", "Simple help", "?"},
                                      {"??", "Extended help", "??"},
                                      {"@", "Read current command input file", "@"},
                                      {"@1", "Read one line from file", "@ 1"}};

constexpr std::string_view separator = "- - - - - -";

// Menus are made anew only when that shows.
bool looksLike(const std::vector<MenuEntry>& one, const std::vector<MenuEntry>& other) {
  return std::ranges::equal(one, other, [](const MenuEntry& a, const MenuEntry& b) {
    return a.label == b.label && a.enabled == b.enabled;
  });
}

// The words in the order of the list: EXIT, which ends the program, stands apart.
Strings withExitApart(Strings words) {
  const auto exit = std::ranges::find_if(
      words, [](const auto& word) { return CsUpper(word).starts_with("EXIT"); });
  if (exit == words.end()) return words;
  const std::string word = *exit;
  words.erase(exit);
  words.emplace_back(separator);
  words.push_back(word);
  return words;
}

}  // namespace

MainWindow::MainWindow(std::string_view program)
    : program_(program),
      window_(desktop().newWindow(nullptr)),
      units_(desktop().units()),
      messages_(window_.add(ControlKind::Pane)) {
  window_.setTitle(program_);
  window_.onClose = [this] {
    isClosed_ = true;
    if (isWorking()) QuInterruptSet();
  };
  window_.closesAlways = true;
  window_.onResize = [this] { arrange(); };

  addTool("TTYInp", "Toggle command input mode", noCommandLine,
          [this] { switchConsole(!isConsoleOn_); });
  addTool("JnlO", "Read command input file", noCommandLine, [this] { readCommandFile(); });
  addTool("JnlC", "Close command input file", noCommandLine, [this] { run("@.."); });
  closeFile_ = tools_.back().button;
  const auto edit = [](EditCommand command) { return [command] { desktop().edit(command); }; };
  addTool("Cut", "Cut selected text to clipboard", noClipboard, edit(EditCommand::Cut));
  addTool("Copy", "Copy selected text to clipboard", noClipboard, edit(EditCommand::Copy));
  addTool("Paste", "Paste text from clipboard", noClipboard, edit(EditCommand::Paste));
  addTool("Status", "Status List for " + QuStartupInfo().module, {}, [] {
    const MessageBox problems(MessageBox::Content::Problems);
    QuCbkCall("QuHelpStatusCbk", "+Sta+Run+Acc");
  });

  takeHalfOfScreen();
}

bool MainWindow::endsProgram() { return std::exchange(isClosed_, false) && mayLeave(); }

void MainWindow::addTool(std::string_view icon, std::string_view tip, std::string_view hidingState,
                         std::function<void()> press) {
  Control& button = addButton(window_, "", tip, std::move(press));
  button.setIcon(*iconNamed(icon));
  tools_.push_back({&button, hidingState});
}

bool MainWindow::isOffered(const Tool& tool) const {
  return CsArrFindNc(tool.hidingState, applicationStates()) < 0 &&
         (tool.button != closeFile_ || QuTtyCmdFileOpen());
}

void MainWindow::setTitle(std::string_view title) {
  window_.setTitle(program_ + (CsIsBlank(title) ? "" : "  ") + std::string(CsTrim(title)));
}

void MainWindow::addText(std::string_view text) {
  messages_.append(std::string(text) + (text.ends_with('\n') ? "" : "\n"));
}

void MainWindow::refresh() {
  refreshMenus();
  arrange();
  QuTtyArmPick();
  if (!isConsoleOn_) return;
  prompt_->setText(QuTtyPrompt());
  Alternatives alternatives = QuTtyAlternatives();
  const std::string standard =
      alternatives.standard ? alternatives.words[*alternatives.standard] : "";
  const Strings words = withExitApart(std::move(alternatives.words));
  if (words != offered_) words_->setEntries(offered_ = words);
  const auto place = std::ranges::find(offered_, standard);
  const int selected[] = {static_cast<int>(place - offered_.begin())};
  words_->select(std::span(selected, standard.empty() || place == offered_.end() ? 0 : 1));
}

void MainWindow::refreshMenus() {
  std::vector<MenuEntry> menus = menuEntries(topItem());
  if (looksLike(menus, menus_)) return;
  menus_ = std::move(menus);
  window_.setMenuBar(menus_);
}

WindowCanvas& MainWindow::canvas() {
  if (!canvas_) {
    canvas_ = &window_.addCanvas();
    canvas_->onClick = QuGraPointPicked;
    arrange();
  }
  return *canvas_;
}

void MainWindow::run(std::string_view line) {
  addText(std::string(trimEnd(QuTtyPrompt())) + " " + std::string(line));
  runLine(line);
  if (!isConsoleOn_ && commandStack().isInsideCommand()) switchConsole(true);
}

// ---- Console

void MainWindow::makeConsole() {
  if (prompt_) return;
  prompt_ = &window_.add(ControlKind::Label);
  input_ = &window_.add(ControlKind::Field);
  input_->on = [this](ControlEvent event) {
    if (event == ControlEvent::ReturnKey) runTyped();
  };
  for (const ConsoleKey& key : consoleKeys)
    keys_.push_back(&addButton(window_, key.label, key.tip, [this, &key] {
      run(key.line);
      input_->focus();
    }));
  words_ = &window_.add(ControlKind::List);
  words_->setTip("A click enters the word");
  words_->on = [this](ControlEvent event) {
    if (event == ControlEvent::Click || event == ControlEvent::ReturnKey) runSelected();
  };
}

// Switched off in the middle of a command, the console gives it up.
void MainWindow::switchConsole(bool on) {
  makeConsole();
  isConsoleOn_ = on;
  if (!on && commandStack().isInsideCommand()) run("..");
  makeRoomForConsole();
  refresh();
  if (on) input_->focus();
}

void MainWindow::runTyped() {
  const std::string line = input_->text();
  input_->setText("");
  run(line);
  input_->focus();
}

void MainWindow::runSelected() {
  const std::vector<int> places = words_->selected();
  if (!places.empty() && offered_[static_cast<std::size_t>(places.front())] != separator)
    run(std::string(offered_[static_cast<std::size_t>(places.front())]));
  input_->focus();
}

void MainWindow::readCommandFile() {
  const std::string extension = QuJnlExt(rootItem());
  if (commandFolder_.empty())
    commandFolder_ = std::filesystem::path(QuJnlDbsFilename(rootItem())).parent_path();
  const auto file = desktop().chooseFile(
      {.title = "Command Input File",
       .filters = {{"Journal file (*" + extension + ")", "*" + extension}, {"All files (*)", "*"}},
       .folder = commandFolder_,
       .mustExist = true});
  if (!file) return;
  commandFolder_ = std::filesystem::path(*file).parent_path();
  run("@ " + quoteAlways(*file));
}

}  // namespace korvelt
