// I/O status numbers (IOS): what every open, read, write and close of a file answers. 0 is success.
#pragma once

#include <string>

namespace korvelt {

// The numbers that code compares with; UTIOER knows the texts of all.
namespace ios {
inline constexpr int endOfFile = 24;
inline constexpr int recordOutsideRange = 25;
inline constexpr int fileNotFound = 29;
inline constexpr int openFailure = 30;
inline constexpr int unitNotOpen = 32;
inline constexpr int unitAlreadyOpen = 34;
inline constexpr int badRecordLength = 37;
inline constexpr int noMemory = 41;
inline constexpr int noDevice = 42;
inline constexpr int badFileName = 43;
inline constexpr int badRecord = 44;
inline constexpr int recordTooLong = 66;
inline constexpr int accessNotAllowed = 600;
inline constexpr int fileExists = 601;
inline constexpr int tooManyFiles = 603;
inline constexpr int locked = 607;
inline constexpr int discFull = 608;
}  // namespace ios

// The status for an error number of the system (errno).
int ioStatus(int systemError);

// The text of a status for messages: "    29:FILE NOT FOUND".
std::string UTIOER(int ios);

// The system's own text for one of its error numbers.
std::string UTSERR(int systemError);

}  // namespace korvelt
