// Code: messages.cpp
#pragma once

namespace korvelt {

// While it lives, the same warning or error shows once only: many steps can fail for one reason.
class WarningsOnce {
 public:
  WarningsOnce();
  ~WarningsOnce();
  WarningsOnce(const WarningsOnce&) = delete;
  WarningsOnce& operator=(const WarningsOnce&) = delete;
};

}  // namespace korvelt
