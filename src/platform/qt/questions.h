// Questions that wait for the person's answer.
#pragma once

#include <QWidget>

#include "platform/desktop.h"

namespace korvelt {

// The window that a question stands in front of.
QWidget* windowInUse();

void showMessageBox(BoxIcon icon, std::string_view title, std::string_view text);
std::optional<std::string> askForFile(const FileQuestion& question);
std::optional<std::string> askForFolder(const std::string& title, const std::string& folder);

}  // namespace korvelt
