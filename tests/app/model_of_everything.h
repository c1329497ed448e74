// For tests: a model that holds a bit of everything, made by the program from its examples.
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

#include "support/places.h"
#include "support/temporary_folder.h"

namespace korvelt {

// Makes NAME.MOD in the current folder: the frame, results and pictures of examples/displays.cmd,
// and more_of_everything.cmd. tools/show-dialogs makes the same.
inline void makeModelOfEverything(const std::string& name) {
  const std::string program = "korvelt /FORCED-EXIT /NAME=" + name;
  for (const std::string& command :
       {"makeframe '" + projectFile("examples/jacket.frame") + "' " + name,
        program + " '/COMMAND-FILE=" + projectFile("examples/displays.cmd") + "'",
        program + " /STATUS=OLD '/COMMAND-FILE=" + projectFile("tests/app/more_of_everything.cmd") +
            "'"})
    ASSERT_EQ(std::system((command + " </dev/null >made.txt 2>&1").c_str()), 0)
        << command << "\n"
        << readFile("made.txt");
}

}  // namespace korvelt
