// The statuses of print devices and tables; PTMTXT has their texts.
#pragma once

namespace korvelt::printStatus {

// Devices
inline constexpr int tooManyDevices = 1;
inline constexpr int noSuchDevice = 2;  // what DEVPAG says; all others: unknownDevice
inline constexpr int tooManyHeadingLines = 3;
inline constexpr int unknownDevice = 89;
inline constexpr int deviceNameBlank = 92;
inline constexpr int deviceNameTooLong = 93;
inline constexpr int deviceExists = 95;
inline constexpr int noDeviceSelected = 116;
inline constexpr int fileNameBlank = 117;
inline constexpr int deviceHasNoFile = 118;
inline constexpr int closeFailed = 119;
inline constexpr int openFailed = 120;
inline constexpr int titlePageFailed = 122;

// Definitions
inline constexpr int tableNameTooLong = 4;
inline constexpr int tableNameBlank = 6;
inline constexpr int headerLineBlank = 6;
inline constexpr int otherTableBeingDefined = 7;
inline constexpr int noTableBeingDefined = 8;
inline constexpr int tooManyHeaderLines = 9;
inline constexpr int textTooLong = 10;
inline constexpr int tooManyNotes = 14;
inline constexpr int badLineCount = 30;
inline constexpr int badIntegerWidth = 31;
inline constexpr int badRealWidth = 33;
inline constexpr int badTextWidth = 34;
inline constexpr int tooManyFields = 40;
inline constexpr int labelTooLong = 47;
inline constexpr int explanationTooLong = 53;
inline constexpr int lineWithoutFields = 55;
inline constexpr int fieldWithoutColumn = 64;
inline constexpr int fieldsOverlap = 65;
inline constexpr int tooManyDecimals = 67;
inline constexpr int badColumn = 69;
inline constexpr int columnNotWanted = 70;
inline constexpr int noteBlank = 83;

// Output
inline constexpr int noSuchLine = 39;
inline constexpr int noSuchField = 45;
inline constexpr int unknownTable = 88;
inline constexpr int fieldWiderThanDevice = 90;
inline constexpr int tableNotActive = 101;
inline constexpr int wordTooLong = 103;
inline constexpr int notAnInteger = 107;
inline constexpr int notAReal = 113;
inline constexpr int notAText = 114;
inline constexpr int noSuchTable = 121;

}  // namespace korvelt::printStatus
