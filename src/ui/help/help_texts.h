// The general help texts, in the form that help.h describes. Code: help_texts.cpp
#pragma once

#include <string_view>

namespace korvelt {

extern const std::string_view aboutSuiteText;
extern const std::string_view aboutHelpText;
extern const std::string_view commandFilesText;
extern const std::string_view lineCommandsText;
extern const std::string_view lineDefaultsText;
extern const std::string_view lineOtherText;
extern const std::string_view expressionsOverviewText;
extern const std::string_view expressionsText;

}  // namespace korvelt
