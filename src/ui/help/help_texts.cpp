#include "ui/help/help_texts.h"

#include "ui/help/help.h"

namespace korvelt {

const std::string_view aboutSuiteText = R"(..HEADER.. About TALVO
TALVO is a suite of programs for the analysis and the inspection
planning of welded offshore structures. Its programs share this
environment: the same menus, dialogs, line mode commands, journals and
command input files, and the same way to get help.

This program computes how likely a welded joint fails from fatigue, and
when it must be inspected so that it stays safe.
..HEADER..
)";

const std::string_view aboutHelpText = R"(Select: About TALVO          to get general information.
Select: About Help           to produce this message.
Select: Support              to get information about support
Select: User Manuals on web  to read or download Talvo manuals
Select: Status List on web   to read Talvo status lists in web browser
Select: Status List program  to run the status list reader program
Select: Command Input File   to get information about using
                             command input files.
Select: Line Mode            to get information about how to use
                             line mode.
Select: Programming Mode     to get information about how to use
                             programming mode.
..ONLYGRAPHICS..
..SUBHEADER.. Context sensitive help using the mouse:
Help may be accessed on the currently selected item by pressing
the Help key: (F1)
..ONLYOFF..
..SUBHEADER.. Context sensitive help in line mode:
Type: ?    to get basic information about the type of input expected.
Type: ??   to get more specific information.
..HEADER..
)";

const std::string_view commandFilesText = R"(..HEADER.. Command Input Files
A command input file may contain any line mode command, comments and
programming mode expressions. A journal is such a file. Several files
can be open at the same time, and one may open another. Reading stops
at the end of the file, or after the number of lines that was asked
for.

Command input files are manipulated using the prefix: @

Type: @filename      to open the named file and read it.
Type: @filename <n>  to open the named file and read <n> lines.
Type: @   or: @ <n>  to continue reading the open input file(s).
                     @ alone on a line in a file halts its reading.
Type: @..            to close the last opened input file.
Type: @?             to show name(s) of open command input file(s).

The lines that are read are shown and their commands are logged on the
journal. Programming mode expressions are logged as comments, and their
values in the command.
..HEADER..
)";

const std::string_view lineCommandsText = R"(..HEADER.. Line mode - Manipulation of commands
Type: #      to suspend the current command and start a new one. The
             suspended command resumes when the new one is done.
Type: -?     to show the previous input of the current command.
Type: LOOP   to start a loop: the prompt returns here after each
             completed command.
Type: END    to end the loop. LOOP and END cannot be abbreviated.
Type: ..     to abort the current command.
Type: <<<    to abort the current input, back to the previous loop or
             the last parenthesis.
Type: CtrlC  to abort the input line or the processing of the command.
..HEADER..
)";

const std::string_view lineDefaultsText = R"(..HEADER.. Line mode - Default values
Defaults are always presented after the prompt like this: /Default/

Type: :      or an empty line to accept one default.
Type: ;      to accept defaults until none exists or the command is
             complete.

A numerical default is available in programming mode as the variable
named: default
..HEADER..
)";

const std::string_view lineOtherText = R"(..HEADER.. Line mode - Special facilities
Type: !      first on a line to send the rest of it to the operating
             system.
Type: %      to start a comment. It lasts to the end of the line.
Type: $      after a blank, a tab or first on a line to switch
             programming mode on, and again to switch it off.
Type: \      last on a line to join it with the next line.
..HEADER..
)";

const std::string_view expressionsOverviewText = R"(..HEADER.. Programming mode
Numerical expressions may be used wherever a number is required, and
variables can be defined for later use.

Type: $      after a blank, a tab or first on a line to start
             programming mode. Another $ or the end of the line ends it.

Select: Expressions  to get information about expressions.
Select: Built In     to see the constants, functions and procedures.
Select: Variables    to see the variables that are defined.
..HEADER..
)";

const std::string_view expressionsText = R"(..HEADER.. Programming mode - Expressions
An expression is made of numbers, names, parentheses and the operators:
   +   -   /   *   ** (exponentiation)

A variable is assigned a value with:
   name = expression

A value is shown using ? or the keyword: show
..SUBHEADER.. Examples:
$ x = log(10)
$ show min( ((x+2)/(sin(0.55)-sin(0.40))-sin(x)), 1 )
$ ? x

<command> $(2+x)/exp(x+1)$ <command> $ 2.111**3
translates to:
<command> 0.1582832600 <command> 9.407293631
..HEADER..
)";

void QuHelpSelecting(bool withWildcards) {
  addHelpText("..HEADER.. Line mode selection\n");
  if (withWildcards)
    addHelpText(
        R"(Values are selected using wildcards, which select one or more values, or
using abbreviation, which selects one value. The two cannot be mixed.
The comparison does not depend on the case of the letters.
..SUBHEADER.. Wildcards:
   *   Substitutes for any number of characters.
   &   Substitutes for any one character.

For example, x*y&&1 matches xabycc1 and xy111 but not xaby11 .
)");
  addHelpText(R"(..SUBHEADER.. Abbreviation:
An alternative can be abbreviated up to each hyphen. For example,
COMMAND-INPUT-FILE can be abbreviated: C-I-F or COM or C-IN .
The abbreviation must be unique; an exact match is preferred.
In names, numbers are always given whole: W1 does not stand for W10.
..SUBHEADER.. Help:
Typing: text?   will list all alternatives matching: text .
Typing: text??  may give specific info on all items matching: text .
..HEADER..
)");
}

}  // namespace korvelt
