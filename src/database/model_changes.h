// A command is carried out whole, or nothing has happened:
//
//   ModelChanges changes;                 // from here on, old contents are kept
//   if (callback() != 0) changes.undo();  // the models are as they were
//
// It costs a copy of each page that the command changes. Nothing has to be done in the routines
// that change a model; whoever remembers what it holds asks the stamp of the directory
// (directory.h) whether that is still true.
//
// A command may fail and yet have done something that stands: a failed analysis takes the place of
// the last result, a plan lacks a point. It sees to it that a whole is left, and says so:
//
//   keepChanges();                        // those of this command stand, although it fails
#pragma once

#include <string>

namespace korvelt {

void keepChanges();
// Whether that was said during the present command.
bool changesStand();

// Whether this was asked before since the last command began: each trouble of the database is told
// once, also by the save points behind that command.
bool wasToldByCommand(const std::string& text);

// What is changed in all open models during one command. Inside another one it does nothing: the
// outer one tells how the whole has ended.
class ModelChanges {
 public:
  ModelChanges();
  ~ModelChanges();
  ModelChanges(const ModelChanges&) = delete;
  ModelChanges& operator=(const ModelChanges&) = delete;

  // Puts back what was changed, unless keepChanges was called. False when nothing was.
  bool undo();

 private:
  const bool isOuter_;
};

}  // namespace korvelt
