// How the crack routines say that they have no value.
#pragma once

#include <initializer_list>
#include <string_view>

#include "base/refusal.h"

namespace korvelt {

struct LabelledValue {
  std::string_view label;
  double value;
};

// Adds to the message: the reason, the inputs that led to it, and what can't be done.
Status refuse(std::string_view reason, std::initializer_list<LabelledValue> inputs,
              std::string_view consequence = {});

}  // namespace korvelt
