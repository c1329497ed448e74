// Errors of the database: each has a number, a class and a text with places for values.
#pragma once

#include <initializer_list>
#include <string_view>

namespace korvelt {

// Reports an error that `routine` has found and returns its number, to be passed on as status:
//
//   return DSERRO(-11, "DSDBFO", {status}, fileName);
//
// Errors of the caller and of the database itself end the program and don't return. Errors in the
// description of a table or field also count in the current directory. `text` is the file name,
// or the name of the wrong value, where the message shows one; it may have several lines.
int DSERRO(int number, std::string_view routine, std::initializer_list<int> values = {},
           std::string_view text = {});

// While it lives, nobody is told of a full disc and the like: what fails is tried again soon.
class UntoldTrouble {
 public:
  UntoldTrouble();
  ~UntoldTrouble();
  UntoldTrouble(const UntoldTrouble&) = delete;
  UntoldTrouble& operator=(const UntoldTrouble&) = delete;
};

}  // namespace korvelt
