// Errors of the database: each has a number, a class and a text with places for values.
#pragma once

#include <initializer_list>
#include <string_view>

namespace korvelt {

// Reports an error that `routine` has found.
//
// Errors of the caller and of the database itself end the program and don't return. Errors in the
// description of a table or field also count in the current directory. `text` is the file name,
// or the name of the wrong value, where the message shows one; it may have several lines.
void DSERRO(int number, std::string_view routine, std::initializer_list<int> values = {},
            std::string_view text = {});

// The same for a routine that ends with it: `status` is what it returns.
//
//   return DSERRO(Opening::NoAccess, -11, "DSDBFO", {status}, fileName);
template <class Result>
[[nodiscard]] Result DSERRO(Result status, int number, std::string_view routine,
                            std::initializer_list<int> values = {}, std::string_view text = {}) {
  DSERRO(number, routine, values, text);
  return status;
}

// While it lives, nobody is told of a full disc and the like: what fails is tried again soon.
class UntoldTrouble {
 public:
  UntoldTrouble();
  ~UntoldTrouble();
  UntoldTrouble(const UntoldTrouble&) = delete;
  UntoldTrouble& operator=(const UntoldTrouble&) = delete;
};

}  // namespace korvelt
