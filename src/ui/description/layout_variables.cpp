#include "ui/description/layout_variables.h"

#include "base/text.h"

namespace korvelt {
namespace {

constexpr std::size_t mostVariables = 200;

// The dialog font, in pixels, and the height of a line in a list, in lines of the dialog.
constexpr float characterWidth = 7;
constexpr float lineHeight = 21;
constexpr float controlMargin = 3;
constexpr float listLine = 0.6F;

constexpr float listHeight = 2 * controlMargin / lineHeight + 6 * listLine + 1;

}  // namespace

LayoutVariables::LayoutVariables()
    : variables_{{"iop", 0},
                 {"hop", 1.1F},
                 {"hpb", 1.1F},
                 {"hlb", listHeight},             // height of a list
                 {"hpf", listHeight + 1.3F},      // ... of a list of names and values
                 {"hmx", listHeight + 1 + 2.2F},  // ... of a matrix
                 {"ytb", 0.5F},                   // tool buttons: place, width, height
                 {"wtb", 26.02F / characterWidth},
                 {"htb", 23.02F / lineHeight + 0.3F},
                 {"btm", 0.5F},
                 {"ybt", 0.2F},
                 {"xAC", 26},
                 {"xOA", 40}} {}

const double* LayoutVariables::find(std::string_view name) const {
  for (const auto& [known, value] : variables_)
    if (CsEqualNc(known, name)) return &value;
  return nullptr;
}

bool LayoutVariables::set(std::string_view name, double value) {
  for (auto& [known, present] : variables_)
    if (CsEqualNc(known, name)) {
      present = value;
      return true;
    }
  if (variables_.size() == mostVariables) return false;
  variables_.emplace_back(name, value);
  return true;
}

}  // namespace korvelt
