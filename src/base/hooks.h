// What the base services and the database need from the user interface, the graphics and the
// program's end, which stand above them. Each hook works from the start, for a program without
// windows; whoever has something better puts it in its place:
//
//   hooks().showPrintLine = [](std::string_view line) { printWindow.add(line); };
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/canvas.h"

namespace korvelt {

enum class MessageKind { Information, Warning, Error, Question };

struct GraphicsDevice {
  int code;
  std::string name;
};

// The devices of one kind that can be drawn on. The graphics enter their drivers here.
struct GraphicsDevices {
  std::vector<GraphicsDevice> list;
  int standard;  // code of the device that is used when nobody says otherwise

  // The name of a device by its code; "UNKNOWN" when it isn't in the list.
  std::string nameOf(int code) const;
  // The device of a name or of an abbreviation that fits no other; nullptr when there is none.
  const GraphicsDevice* find(std::string_view name) const;
};

struct Hooks {
  // Shows a whole message: one or more lines, each with its line end. With `box` the user should
  // not be able to overlook it. Who takes this over also copies the text with MSGLOG.
  std::function<void(MessageKind kind, bool box, std::string_view text)> showMessage;

  // Shows one line (without line end) of print output that goes to the screen.
  std::function<void(std::string_view line)> showPrintLine;

  // Whether the person wants to see no more of what is being printed, though the work goes on.
  std::function<bool()> isPrintStopped;

  // Closes what is open before a fatal end, without writing to the model, and returns.
  std::function<void()> emergencyEnd;

  // Where pictures are shown; nullptr without a screen.
  std::function<Canvas*()> canvas;

  // Prints a picture on the person's printer; false when that failed. Not set without a printer.
  std::function<bool(const Picture& picture)> printPicture;

  GraphicsDevices displays;
  GraphicsDevices hardcopies;
};

Hooks& hooks();

}  // namespace korvelt
