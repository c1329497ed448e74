#include "ui/fields/series_help.h"

#include <algorithm>
#include <initializer_list>
#include <string>

#include "base/keywords.h"
#include "ui/help/help.h"

namespace korvelt {
namespace {

void showLines(std::initializer_list<std::string_view> lines) {
  for (std::string_view line : lines) QuHelpLine(line);
}

struct OperationHelp {
  std::string_view name;
  std::string_view withObjects;  // the line for objects alone, when it is the default
  std::initializer_list<std::string_view> lines;
};

const OperationHelp operationHelps[] = {
    {"CLEAR", "", {"CLEAR                Clear the current selection."}},
    {"COMPLEMENT",
     "",
     {"COMPLEMENT           Change the current selection to the complementary",
      "                     set. This does not change the default action."}},
    {"EXCLUDE",
     "<objects>            Exclude <objects> from the current selection.",
     {"EXCLUDE   <objects>  Exclude <objects> from the current selection."}},
    {"INCLUDE",
     "<objects>            Include <objects> in the current selection.",
     {"INCLUDE   <objects>  Include <objects> in the current selection."}},
    {"INTERSECT",
     "<objects>            Intersect the current selection with <objects>.",
     {"INTERSECT <objects>  Intersect the current selection with <objects>."}},
    {"LIST",
     "<objects>            List the status of <objects>.",
     {"LIST      <objects>  List the status of <objects>."}},
    {"ONLY",
     "<objects>            Set the current selection to <objects>.",
     {"ONLY      <objects>  Set the current selection to <objects>."}},
    {"UNDO",
     "",
     {"UNDO                 Undo the last modification of the selection.",
      "                     This does not change the default action."}},
};

}  // namespace

void showMultiListHelp(std::string_view defaultAction, bool isActionRequired) {
  QuHelpHeader("Multiple selection in list of items - Line mode");
  showLines({"A selection in line mode is composed of one or more operations. If",
             "more than one operation is required, the selection must be enclosed",
             "in parantheses: ( )", "",
             "A single operation consists of an action, usually followed by a",
             "specification of objects."});
  if (!isActionRequired) {
    QuHelpLine("The action need not be given. The default action is the previous");
    QuHelpLine("action used, and is initially set to: " + std::string(defaultAction));
  }
  showLines({"The legal operations are:", ""});
  if (defaultAction == "ONLY")
    QuHelpLine("<objects>            Set the current selection to <objects>.");
  showLines({"ONLY      <objects>  Set the current selection to <objects>.",
             "                     This sets the default action to: INCLUDE"});
  if (defaultAction == "INCLUDE")
    QuHelpLine("<objects>            Include <objects> in the current selection.");
  showLines({"INCLUDE   <objects>  Include <objects> in the current selection.",
             "EXCLUDE   <objects>  Exclude <objects> from the current selection."});
  if (defaultAction == "EXCLUDE")
    QuHelpLine("<objects>            Exclude <objects> in the current selection.");
  showLines({"", "The specification of <objects> may include a wildcard specification",
             "or an abbreviation, but not both. The input case is not significant.",
             "It may also be an interval of numerical values, specified as:",
             "GROUP <from> <to> <step> ."});
  QuHelpSubheader("Help");
  showLines({"A single question mark will produce a list of all available items with",
             "selected items shown in paranthesis. If the question mark is prefixed",
             "with a text, only those items matching the text are listed.",
             "Thus, typing:  *?  is equivalent to typing:  ?", "",
             "A double question mark:  ??  produces this text and some more specific",
             "help if this is available. The ?? may be prefixed by a text to get",
             "information on only those items matching the text. Such information",
             "may not always be available."});
  QuHelpSubheader("Examples");
  showLines({"SELECT OBJECT *                     % Select all objects",
             "SELECT OBJECT ONLY A*1              % Disregard previous selection",
             "SELECT OBJECT ( B* A123 C45 )       % Note the necessary ( )",
             "SELECT OBJECT ( AB* EXCL AB&C* )    % INCLUDE is the default"});
  QuHelpHeader({});
}

void showMatrixHelp(std::size_t columns) {
  QuHelpHeader("Matrix with " + std::to_string(columns) + (columns == 1 ? " column" : " columns"));
  showLines({"A matrix has a fixed number of columns and any number of rows.", "",
             "The row(s) may be entered/changed in a single specification, or in a",
             "series of single specifications enclosed in paranthesis: ( )."});
  if (columns == 1)
    showLines({"A single specification is a single value or an interval of numerical",
               "values specified as: GROUP <from> <to> <step>. Wildcards may be used",
               "when selecting values from the matrix."});
  else
    showLines({"A single specification consists of one value for each column.",
               "Wildcards may be used when selecting values from the matrix."});
  showLines({
      "",
      "A single specification may be prefixed by one of the following:",
      "",
  });
  showMatrixActions("*");
  showLines({"", "An INCLUDE, EXCLUDE, INSERT or OVERWRITE option stays in effect until",
             "changed by another of these options."});
}

void showMatrixActions(std::string_view pattern) {
  constexpr std::string_view lines[] = {
      "EXCLUDE                 Exclude the next value(s).",
      "INCLUDE                 Include the next value(s) after the last.",
      "INSERT-BEFORE <value>   Insert the next value(s) before <value>.",
      "OVERWRITE     <value>   Start overwriting values from <value>.",
      "ONLY                    Clear the contents and start including.",
      "LIST                    List the contents of the matrix.",
  };
  for (std::string_view line : lines)
    if (CsMatch(line.substr(0, line.find(' ')), pattern)) QuHelpLine("   " + std::string(line));
}

void showSelectionHelp(std::string_view title, const Strings& operations,
                       std::string_view defaultOperation) {
  if (!title.empty()) {
    QuHelpHeader(title);
    showLines({"A selection in line mode is composed of one or more operations. If",
               "more than one operation is required, the selection must be enclosed",
               "in parantheses: ( )", "",
               "A single operation consists of an action, usually followed by a set",
               "of objects. The action need not be specified. The default action is",
               "the previous action used, and is initially set to: Include",
               "The legal operations are:", ""});
  }
  for (const OperationHelp& each : operationHelps) {
    if (std::find(operations.begin(), operations.end(), each.name) == operations.end()) continue;
    showLines(each.lines);
    if (each.name == defaultOperation && !title.empty()) QuHelpLine(each.withObjects);
  }
  if (!title.empty()) QuHelpHeader({});
}

}  // namespace korvelt
