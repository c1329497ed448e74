#include "base/option_table.h"

namespace korvelt {
namespace {

using enum OptionKind;
using Words = std::string_view[];

constexpr Words headers = {"NONE", "SHORT"};
constexpr Words statuses = {"OLD", "NEW", "UNKNOWN"};
constexpr Words interfaces = {"LINE", "WINDOWS", "PICK", "COMMAND"};
constexpr Words displays = {"3279",
                            "APOLLO",
                            "CDC-721",
                            "DUMMY",
                            "EGA",
                            "SVGA-600x800",
                            "SVGA-1024x768",
                            "TDV-2200",
                            "TPAZ-MONO",
                            "TPAZ-COLOUR",
                            "TX4014-15-16-54",
                            "TX4105",
                            "TX4107-09-13-15",
                            "VT125",
                            "VT240",
                            "VT340",
                            "VGA",
                            "WESTWARD-3219",
                            "WESTWARD-3220",
                            "X-WINDOW"};
constexpr Words onOff = {"ON", "OFF"};
constexpr Words plotColours = {"ON", "OFF", "GREYSCALE"};
constexpr Words plotFormats = {"CGM-BINARY", "HPGL-2",     "HPGL-7470",     "HPGL-7550",
                               "LN03-PLUS",  "POSTSCRIPT", "TALVO-NEUTRAL", "WINDOWS-PRINTER"};
constexpr Words pageSizes = {"A0", "A1", "A2", "A3", "A4", "A5"};
constexpr Words orientations = {"PORTRAIT", "LANDSCAPE"};
constexpr Words messageAmounts = {"NONE", "ERROR", "ALL"};
constexpr Words formFeeds = {"ASCII", "FORTRAN"};

constexpr bool orNo = true, asksForWork = true;

// The order matters where one name is looked up among all: keep it.
constexpr KnownOption options[] = {
    {"EXECUTABLE", Text},
    {"HEADER", Keyword, orNo, headers},
    {"PREFIX", Text},
    {"NAME", Text},
    {"STATUS", Keyword, !orNo, statuses},
    {"ARGFILE", Text, orNo},
    {"INTERFACE", Keyword, !orNo, interfaces},
    {"COMPANY-NAME", Text, orNo},
    {"DISPLAY-DEVICE", Keyword, !orNo, displays},
    {"DISPLAY-COLOUR", Keyword, !orNo, onOff},
    {"PLOT-COLOUR", Keyword, !orNo, plotColours},
    {"PLOT-FORMAT", Keyword, !orNo, plotFormats},
    {"PLOT-PAGE-SIZE", Keyword, !orNo, pageSizes},
    {"PLOT-ORIENTATION", Keyword, !orNo, orientations},
    {"READ-SUPERELEMENT", Integer, orNo},
    {"WRITE-SUPERELEMENT", Integer, orNo},
    {"COMMAND-FILE", Text, orNo, {}, asksForWork},
    {"FORCED-EXIT", Switch, orNo},
    {"MENUFILE", Text, orNo},
    {"HELPFILE", Text, orNo},
    {"ARGINFO", Keyword, orNo, messageAmounts},
    {"STRUCTURE-TYPE", Text},
    {"EYEDIR-X", Real},
    {"EYEDIR-Y", Real},
    {"EYEDIR-Z", Real},
    {"PROGRAM", Text, orNo},
    {"VERSION", Text, orNo},
    {"MODE", Text, orNo},
    {"PARENT-NETADDR", Integer},
    {"PARENT-NODE", Text},
    {"NETDEBUG", Switch, orNo},
    {"WINDOW-SIZE", Integer},
    {"PRINT-FORMFEED", Keyword, !orNo, formFeeds},
    {"INPUT-FILE", Text, orNo},
};

constexpr Words furtherNames = {"KRVDBG", "KRVTRC", "NETDBG", "PRINT-PAGESIZE", "RUN-MODE"};

}  // namespace

std::span<const KnownOption> knownOptions() { return options; }
std::span<const std::string_view> furtherOptions() { return furtherNames; }

}  // namespace korvelt
