#include "ui/fields/number_group.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "ui/dialogs/message_output.h"
#include "ui/help/help.h"
#include "ui/journal/journal.h"

namespace korvelt {
namespace {

// An end counts when it lies so close to a step, in parts of the step.
constexpr double tolerance = 1e-6;

}  // namespace

bool NumberGroup::take(const Token& token) {
  double number;
  if (!isWord(token.kind) || !CsToDbl(token.text, number)) {
    QuMsgAppend("Cannot understand: " + token.typed + ". Please finish the group specification.\n");
    return false;
  }
  if (given_.size() == 2 && number == 0) {
    QuMsgAppend("The step cannot be 0\n");
    return false;
  }
  given_.push_back(number);
  return true;
}

std::string NumberGroup::question() const {
  constexpr const char* names[] = {"From", "To", "Step"};
  return isPending_ && !isComplete() ? std::string(" (Group ") + names[given_.size()] + ")" : "";
}

void NumberGroup::listInput(std::string_view end, std::string_view step) const {
  const std::string ending = std::string(end) + " in the group ";
  if (given_.empty())
    QuHelpLine("Please specify the starting " + ending + "(<FROM> <to> <step>).");
  else if (given_.size() == 1)
    QuHelpLine("Please specify the last " + ending + "(<from> <TO> <step>).");
  else
    QuHelpLine("Please specify the " + std::string(step) +
               " step in the group (<from> <to> <STEP>).");
}

void NumberGroup::beginAgain(const Item& item) {
  constexpr int taken = 2;  // the last number was refused
  QuJnlDiscardWords(item, taken);
  begin();
}

std::string NumberGroup::text() const {
  std::string words = "GROUP";
  for (double number : given_) words += " " + CsFromDble(number);
  return words;
}

double NumberGroup::lower() const { return std::min(given_[0], given_[1]); }
double NumberGroup::upper() const { return std::max(given_[0], given_[1]); }
double NumberGroup::step() const { return std::fabs(given_[2]); }

bool NumberGroup::contains(double value) const {
  const double steps = (value - lower()) / step();
  const double last = (upper() - lower()) / step();
  return steps > -tolerance && steps < last + tolerance &&
         std::fabs(steps - std::round(steps)) < tolerance;
}

std::vector<double> NumberGroup::values() const {
  constexpr double most = 100000;
  const double last = std::floor((upper() - lower()) / step() + tolerance);
  const bool goesBackwards = given_[2] * (given_[1] - given_[0]) < 0;
  if (goesBackwards || lower() + step() == lower() || !(last < most)) {
    QuMsgAppend("The group STEP value: " + CsFromDble(given_[2]) +
                " will create an infinite number of values\nGroup FROM: " + CsFromDble(given_[0]) +
                "    Group TO: " + CsFromDble(given_[1]) + "\n");
    return {};
  }
  std::vector<double> numbers;
  for (int i = 0; i <= last; ++i) numbers.push_back(lower() + i * step());
  return numbers;
}

}  // namespace korvelt
