#include "base/io_status.h"

#include <cerrno>
#include <system_error>

#include "base/number_fields.h"

namespace korvelt {
namespace {

struct Entry {
  int number;
  const char* text;
};

constexpr Entry entries[] = {
    {21, "DUPLICATE FILE SPECIFICATIONS"},
    {22, "INPUT RECORD TOO LONG"},
    {23, "BACKSPACE ERROR"},
    {24, "END-OF-FILE DURING READ"},
    {25, "RECORD NUMBER OUTSIDE RANGE"},
    {26, "OPEN OR DEFINE FILE REQUIRED"},
    {27, "TOO MANY RECORDS IN I/O STATEMEMT"},
    {28, "CLOSE ERROR"},
    {29, "FILE NOT FOUND"},
    {30, "OPEN FAILURE"},
    {31, "MIXED FILE ACCESS MODE"},
    {32, "INVALID LOGICAL UNIT NUMBER"},
    {33, "ENDFILE ERROR"},
    {34, "UNIT ALREADY OPEN"},
    {35, "SEGMENTED RECORD FORMAT ERROR"},
    {36, "ATTEMPT TO ACCESS NON-EXISTENT RECORD"},
    {37, "INCONSISTENT RECORD LENGTH"},
    {38, "ERROR DURING WRITE"},
    {39, "ERROR DURING READ"},
    {40, "RECURSIVE I/O OPERATION"},
    {41, "INSUFFICIENT VIRTUAL MEMORY"},
    {42, "NO SUCH DEVICE"},
    {43, "FILE NAME SPECIFICATION ERROR"},
    {44, "INCONSISTENT RECORD TYPE"},
    {45, "KEYWORD VALUE ERROR IN OPEN STATEMENT"},
    {46, "INCONSISTENT OPEN/CLOSE PARAMETERS"},
    {47, "WRITE TO READONLY FILE"},
    {48, "INVALID ARGUMENT TO FORTRAN RUN-TIME LIBRARY"},
    {49, "INVALID KEY SPECIFICATION"},
    {50, "INCONSISTENT KEY CHANGE OR DUPLICATE KEY"},
    {51, "INCONSISTENT FILE ORGANIZATION"},
    {52, "SPECIFIED RECORD LOCKED"},
    {53, "NO CURRENT RECORD"},
    {54, "REWRITE ERROR"},
    {55, "DELETE ERROR"},
    {56, "UNLOCK ERROR"},
    {57, "FIND ERROR"},
    {59, "LIST-DIRECTED I/O SYNTAX ERROR"},
    {60, "INFINITE FORMAT LOOP"},
    {61, "FORMAT/VARIABLE-TYPE MISMATCH"},
    {62, "SYNTAX ERROR IN FORMAT"},
    {63, "OUTPUT CONVERSION ERROR"},
    {64, "INPUT CONVERSION ERROR"},
    {66, "OUTPUT STATEMENT OVERFLOWS RECORD"},
    {67, "INPUT STATEMENT REQUIRES TOO MUCH DATA"},
    {68, "VARIABLE FORMAT EXPRESSION VALUE ERROR"},
    {600, "ACCESS NOT ALLOWED"},
    {601, "FILE ALREADY EXISTS"},
    {602, "FILE NOT FOUND"},
    {603, "TOO MANY OPEN FILES"},
    {605, "ILLEGAL STRUCTURE FOR UNFORMATTED FILE"},
    {607, "FILE READ-ONLY OR LOCKED AGAINST WRITING"},
    {608, "NO SPACE LEFT ON DEVICE"},
    {612, "FILE NOT OPEN FOR READING OR FILE LOCKED"},
    {613, "END OF FILE ENCOUNTERED"},
    {616, "INVALID NUMBER IN INPUT"},
};

}  // namespace

int ioStatus(int systemError) {
  switch (systemError) {
    case ENOENT:
    case ENOTDIR:
      return ios::fileNotFound;
    case EACCES:
    case EPERM:
      return ios::accessNotAllowed;
    case EEXIST:
      return ios::fileExists;
    case EMFILE:
    case ENFILE:
      return ios::tooManyFiles;
    case EROFS:
    case ETXTBSY:
    case EWOULDBLOCK:
      return ios::locked;
    case ENOSPC:
    case EDQUOT:
    case EFBIG:
      return ios::discFull;
    case ENAMETOOLONG:
    case ELOOP:
    case EINVAL:
      return ios::badFileName;
    case EBADF:
      return ios::unitNotOpen;
    case ENOMEM:
      return ios::noMemory;
    case ENODEV:
    case ENXIO:
      return ios::noDevice;
  }
  // Any other number shows as it is, unless it means something else in the table.
  for (const Entry& entry : entries)
    if (entry.number == systemError) return ios::openFailure;
  return systemError;
}

std::string UTIOER(int ios) {
  for (const Entry& entry : entries)
    if (entry.number == ios) return integerField(ios, 6) + ":" + entry.text;
  return "OPERATING SYSTEM MESSAGE NO.: " + integerField(ios, 6);
}

std::string UTSERR(int systemError) { return std::generic_category().message(systemError); }

}  // namespace korvelt
