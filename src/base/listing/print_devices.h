// Where print tables go: the screen, a listing file, or a file with semicolons for spreadsheets.
// Set up when a model is opened:
//
//   PTPDEF();
//   PTINIT(dumpUnit);
//   PTPHDG(systemName, GETBAN(0));
//   PTDDEV("FILE", printUnit, PrintDevice::Listing, device);
//   PTDDEV("SCREEN", UTUNIT().output, PrintDevice::Screen, device);
//   PTSDEV("SCREEN", device);
//
// PTMTXT (base/listing/print_table.h) has the text of a status.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/banners.h"
#include "base/listing/print_status.h"

namespace korvelt {

// Forgets all tables and devices; files that are open are closed. `dumpUnit` is where the module
// writes its state if it ever finds it broken.
void PTINIT(int dumpUnit);

// The program line on every page of a listing, and up to 3 more. The banner also fills the title
// page; its texts must last as long as the program.
[[nodiscard]] PrintStatus PTPHDG(std::string_view system, const Banner& program,
                                 std::vector<std::string> moreLines = {});

enum class PrintDevice { Listing, Screen, Separated };

// Defines a device, one of at most 5, and gives its number. The number of a device that exists
// already is given too, with `DeviceExists`.
[[nodiscard]] PrintStatus PTDDEV(std::string_view name, int unit, PrintDevice kind, int& device);

// Selects the device for the tables that are activated from now on.
[[nodiscard]] PrintStatus PTSDEV(std::string_view name, int& device);

// Names the file of a device; its extension is .LIS, or .csv with semicolons. A file that is open
// is closed first. The new one is made when the next table is activated; one that was written since
// PTINIT goes on.
[[nodiscard]] PrintStatus PTDFIL(std::string_view device, std::string_view prefix,
                                 std::string_view file);

// Closes the file of one device, or all. `CloseFailed` when something could not be written; the
// user has been told then.
[[nodiscard]] PrintStatus PTCFIL(int device);
[[nodiscard]] PrintStatus PTCFIL();

// Sets the page of a device: its lines and its width, at most 1310; 0 keeps what it has. Fails
// when there is no such device.
[[nodiscard]] PrintStatus DEVPAG(int device, int lines, int width);

}  // namespace korvelt
