// Questions that wait for the person's answer.
#pragma once

#include "platform/desktop.h"

namespace korvelt {

void showMessageBox(BoxIcon icon, std::string_view title, std::string_view text);
std::optional<std::string> askForFile(const FileQuestion& question);
std::optional<std::string> askForFolder(const std::string& title, const std::string& folder);

}  // namespace korvelt
