#include "physics/crack/refusal.h"

#include "base/messages.h"

namespace korvelt {

namespace {

// Breaks a long line between words.
void putLine(std::string_view text) {
  MSGPUT("");
  MSGTXT(0, text);
}

}  // namespace

int refuse(std::string_view reason, std::initializer_list<LabelledValue> inputs,
           std::string_view consequence) {
  putLine(reason);
  for (const LabelledValue& input : inputs) {
    MSGPUT(input.label);
    MSGDBL(1, input.value);
  }
  if (!consequence.empty()) putLine(consequence);
  return 1;
}

}  // namespace korvelt
