// The statuses of print devices and tables; PTMTXT has their texts.
#pragma once

namespace korvelt {

enum class PrintStatus {
  Ok = 0,

  // Devices
  TooManyDevices = 1,
  NoSuchDevice = 2,  // what DEVPAG says; all others: UnknownDevice
  TooManyHeadingLines = 3,
  UnknownDevice = 89,
  DeviceNameBlank = 92,
  DeviceNameTooLong = 93,
  DeviceExists = 95,
  NoDeviceSelected = 116,
  FileNameBlank = 117,
  DeviceHasNoFile = 118,
  CloseFailed = 119,
  OpenFailed = 120,
  TitlePageFailed = 122,

  // Definitions
  TableNameTooLong = 4,
  TableNameBlank = 6,
  HeaderLineBlank = 6,
  OtherTableBeingDefined = 7,
  NoTableBeingDefined = 8,
  TooManyHeaderLines = 9,
  TextTooLong = 10,
  TooManyNotes = 14,
  BadLineCount = 30,
  BadIntegerWidth = 31,
  BadRealWidth = 33,
  BadTextWidth = 34,
  TooManyFields = 40,
  LabelTooLong = 47,
  ExplanationTooLong = 53,
  LineWithoutFields = 55,
  FieldWithoutColumn = 64,
  FieldsOverlap = 65,
  TooManyDecimals = 67,
  BadColumn = 69,
  ColumnNotWanted = 70,
  NoteBlank = 83,

  // Output
  NoSuchLine = 39,
  NoSuchField = 45,
  UnknownTable = 88,
  FieldWiderThanDevice = 90,
  TableNotActive = 101,
  WordTooLong = 103,
  NotAnInteger = 107,
  NotAReal = 113,
  NotAText = 114,
  NoSuchTable = 121,

};

}  // namespace korvelt
