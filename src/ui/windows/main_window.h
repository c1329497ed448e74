// The main window: menus, a row of tool buttons, the pictures, all messages, and the console: a
// command line that takes the same commands as line mode, beside the words that can come next.
// Code: main_window.cpp (what it does), main_window_layout.cpp (where its parts stand)
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/desktop.h"

namespace korvelt {

class MainWindow {
 public:
  explicit MainWindow(std::string_view program);
  Window& window() { return window_; }

  // The person has closed it, perhaps while something ran: that stops, and the program ends. Where
  // the model can't be saved, the person is told first, and the window stays.
  bool isClosed() const { return isClosed_; }
  bool endsProgram();

  // Stands behind the name of the program.
  void setTitle(std::string_view title);
  void addText(std::string_view text);
  // Shows the menus that apply, and in the console what can come next.
  void refresh();

  // The place for pictures; made when it is first needed.
  WindowCanvas& canvas();

  // Echoes a line and runs it. A command that isn't complete opens the console.
  void run(std::string_view line);

 private:
  // The application hides a whole group with a state (ui/items/conditions.h).
  struct Tool {
    Control* button;
    std::string_view hidingState;
  };
  void addTool(std::string_view icon, std::string_view tip, std::string_view hidingState,
               std::function<void()> press);
  bool isOffered(const Tool& tool) const;
  void makeConsole();
  void switchConsole(bool on);
  void runTyped();
  void runSelected();
  void readCommandFile();
  void refreshMenus();

  void arrange();
  int placeTools(int width);
  int consoleWidth() const;
  void placeConsole(ScreenBox box);
  void placeInput(int top, int width);
  void takeHalfOfScreen();
  void makeRoomForConsole();

  const std::string program_;
  Window& window_;
  bool isClosed_ = false;
  const LayoutUnits units_;
  std::vector<Tool> tools_;
  Control* closeFile_ = nullptr;
  Control& messages_;
  WindowCanvas* canvas_ = nullptr;
  std::vector<MenuEntry> menus_;
  std::string commandFolder_;  // where a command file was last chosen

  bool isConsoleOn_ = false;
  bool isWidened_ = false;  // for it
  Control* prompt_ = nullptr;
  Control* input_ = nullptr;
  Control* words_ = nullptr;
  std::vector<std::string> offered_;
  std::vector<Control*> keys_;  // the buttons for control words
};

MainWindow& mainWindow();

}  // namespace korvelt
