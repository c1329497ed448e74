#include "base/listing/print_status.h"

#include <iterator>

#include "base/listing/print_table.h"
#include "base/number_fields.h"

namespace korvelt {
namespace {

// By status, from 1. Numbers without a text are not in use.
constexpr std::string_view errors[] = {
    "Number of logical devices req. exceed number of available",
    "Requested logical device does not exist",
    "There are too many text lines specified for program heading",
    "Table name length is out of range",
    "Table mode is undefined",
    "Table name is a blank line",
    "Another table is under definition already",
    "Table is not being defined",
    "No more lines available in table header",
    "Text line is too long for text buffer",  // 10
    "No more lines available in table leading text",
    "Table can not be defined when another is in change status",
    "Table is not in change status",
    "No more lines available in nomenclature text",
    "No such logical table number exists",
    "No more text lines available in text buffer",
    "Logical table number is not the one being defined",
    "Specified line does not exist in record for current table",
    "There is not room for another group definition",
    "No group exists with specified logical number",  // 20
    "New group member is not on the same line as previous members",
    "Field sequential number is out of range",
    "Fields are not in sequential order",
    "One of the fields is already a member in a group",
    "Group name length is out of range",
    "Unknown field type",
    "Group with specified name already exists",
    "Record is already under definition",
    "Record for current table has already been defined",
    "Specified number of lines in record is out of range",  // 30
    "Width of integer field is out of range",
    "Unknown format specification for real value",
    "Width of real field is out of range",
    "Width of character field is out of range",
    "Record is not under definition",
    "Illegal wrap mode specified for lines in table record",
    "Specified line number is out of range",
    "Number of lines for record has not been specified",
    "Specified line number does not exist in record",
    "Sequential field number is too large",  // 40
    "A field can not have a sequential number less than one",
    "Specified sequential field number is already defined",
    "Specified sequential field is not the next in sequence",
    "No more fields available in buffer",
    "Specified sequential field does not exist on specified line",
    "Field name has been specified previously",
    "Field name length is out of range",
    "",
    "No more name fields available in buffer",
    "",  // 50
    "",
    "",
    "Field explanatory text is to long",
    "Specified field adjustment method does not exist",
    "There is at least one line specified without any fields on",
    "Left adjustment within field can only be used for characters",
    "Centering of string can only be used for a character field",
    "Right adjustment within field can only be used for character",
    "Adjusted field can not be on the same line is ref. field",
    "Field can not be put in front of field in front of itself",  // 60
    "Field can not be put behind a field that is behind itself",
    "Device type is not screen (1) or file (0)",
    "Invalid mode specification for table",
    "All fields must have an absolute location for table mode 1",
    "Fields are overlapping each other for mode 1 table",
    "The 1:st field on the first line can not have a relative loc",
    "Too many decimals for field width",
    "A chain of field dependencies can not be handled/positioned",
    "The absolute position for field is outside the table width",
    "Absolute field positioning can only be used for mode 1 table",  // 70
    "Relative positioning can only be used for a mode 1 table",
    "Logical table number is not the one being defined or changed",
    "No more logical dependencies can be specified (full buffer)",
    "Record has not been defined or is under definition",
    "Field is already member in a group",
    "New group member is not a neighbour of an old group member",
    "Field is union member and can not be a member in a group",
    "Field is already a union member",
    "Field is group member and can not be a member in a union",
    "A field can not make a union with itself",  // 80
    "Field to build union with already has a previous field",
    "Field to build union with already has a next field",
    "Additional text lines in nomenclature can not have length 0",
    "Additional text lines in nomenclature can not be blank lines",
    "The table leading text line can not have the length zero",
    "The table leading text line can not be a blank line",
    "The table name text line can not be a blank line",
    "Specified table does not exist",
    "Specified logical device does not exist",
    "Field in selected table is wider than output device width",  // 90
    "Field could not be found on line in internal routine GLINE!!",
    "Logical device name can not be of length zero",
    "Logical device name is too long",
    "Logical device name can not be a blank line",
    "Logical device already exists",
    "Requested text line is not stored in text buffer",
    "Text string in buffer is longer than supplied char. variable",
    "Call back function name length is out of range",
    "Call back function name is a blank line",
    "Action argument in call to PTSEND is out of range",  // 100
    "Specified logical table has not been activated",
    "Text line 1 in call to PTWTXT is longer than output device",
    "Text line could not be wrapped",
    "Line indentation can not be more than half the device width",
    "Routine PTPTXW can not be called with two blank lines",
    "A wrap position less or equal to zero can not be used",
    "Specified field is not of type integer",
    "Number of transferred integers to PTPIAR is less than one",
    "Number of transf. integers to PTPIAR is more than nr. int.f.",
    "Number of transferred reals to PTPRAR is less than one",  // 110
    "Number of transf. reals to PTPRAR is more than nr.of real f.",
    "Number of transf. char. strings to PTPCAR is less than one",
    "Specified field is not of type real",
    "Specified field is not of type character",
    "Numb of tran. char. strings to PTPCAR is more than nr.chr.f.",
    "No device has been activated",
    "Device file name length is equal to zero",
    "Selected device is not directed to a file",
    "Error during close of old print file",
    "Error during open of print file",  // 120
    "No table defined with specified name",
    "Error during output of TALVO header page to print file",
    "Line exists in table where no fields has been defined",
    "Logical dep. is allowed for integer & character fields only",
    "Logical device name does not exist",
    "No logical device names exist",
};

// By status, from -1 down.
constexpr std::string_view warnings[] = {
    "Data base application is not implemented.",
    "TUVERO module ERROR detected in routine PTPIVA",
    "TUVERO module ERROR detected in routine PTPIAR",
    "TUVERO module ERROR detected in routine PTPRVA",
    "TUVERO module ERROR detected in routine PTPRAR",
    "TUVERO module ERROR detected in routine PTPCVA",
    "TUVERO module ERROR detected in routine PTPCAR",
    "PTPEND has not been called since last output of data",
    "TUVERO module ERROR detected in routine PTPFTX",
};

}  // namespace

std::string PTMTXT(PrintStatus given) {
  const int status = static_cast<int>(given);
  if (status >= 1 && status <= std::ssize(errors)) return std::string(errors[status - 1]);
  if (status <= -1 && status >= -std::ssize(warnings)) return std::string(warnings[-status - 1]);
  return "MESSAGE OUT OF RANGE, REQUESTED NR = " + integerField(status, 9);
}

}  // namespace korvelt
