// The paged print listing, line by line. One print unit is written at a time; a page begins with a
// form feed and up to three headings: the main heading with date, time and page number, the sub
// heading with its own page number, and the table heading.
//
// Print tables (base/listing/print_table.h) stand on this and are what reports use. Wrong use,
// such as headings that don't fit on the page, ends the program.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace korvelt {

// Sets the module anew: unit 6, 60 lines of 132 characters and a form feed, or what the options
// PRINT-PAGESIZE and PRINT-FORMFEED say.
void PTPDEF();

inline constexpr int widestPage = 1310;

// Select the print unit, 1 to 99, and its page. Every written line advances by `lineFeeds` lines.
// Each listing has its own page numbers, so that one can take turns with another.
void INIUNI(int unit, std::string_view listing = {});
void INIPAG(int lines, int width, int lineFeeds = 1);

// Set the headings: at most 5, 5 and 15 lines; without lines there is none. How long their lines
// may be depends on the page width; MAIHDG and SUBHDG have the room that these two tell.
enum class PageNumbers { RunOn, Restart };
void MAIHDG(std::vector<std::string> lines, PageNumbers numbers = PageNumbers::RunOn);
void SUBHDG(std::vector<std::string> lines, PageNumbers numbers = PageNumbers::RunOn);
void TABHDG(std::vector<std::string> lines);
int mainHeadingRoom();
int subHeadingRoom();

enum class TableHeading { None, OnNewPage, Always };

// Make room for a block of so many lines: a new page when it doesn't fit, always for 0 lines. The
// screen has pages as well, but only the table heading.
void NEWPAG(int lines, TableHeading heading);
void NEWSCR(int lines, TableHeading heading);

// Write a line to the listing or to the screen. One that is too long is cut after a warning.
void WRLINE(std::string_view text);
void WRSCR(std::string_view text);

int NLUSED();  // lines used on this page
int NLPAGE();  // lines of a page

// Whether the last lines written are the table heading, which is not repeated then.
bool endsWithTableHeading();

// The next screen starts at its first line.
void startScreen();

// True when the listing could not be written since INIUNI, such as on a full disc. The user has
// been told then.
bool listingFailed();

// Reports a wrong call on the standard output and ends the program.
[[noreturn]] void ILLUSE(std::string_view routine, std::string_view problem, int value);

}  // namespace korvelt
