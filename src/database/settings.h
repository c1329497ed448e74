// Settings: named values that belong to a model and are kept in it from one run to the next.
//
// Whoever has settings declares them (setting_groups.h). The routines here take keys as texts, for
// those that hold the name of something, such as "DETV" and that of a variable.
//
// A key has at most 16 characters, 24 for arrays; a longer one is cut, and case does not matter.
// Settings of different types may share a key. Who has settings installs them at every opening of
// a model; standard_settings.h does so for those that all parts of the program use.
//
// A text that the model cannot hold, because it is longer than 80 characters or not ASCII, is used
// in this run and not stored: the setting is blank when the model is opened again.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "database/current_directory.h"

namespace korvelt {

// ---- Single values: integers (IC), real numbers in single (RC) and double precision (DC), texts
// (TC)

// The value of a setting. One that doesn't exist is reported, and gives 0 or a blank text.
int DAGEIC(std::string_view key);
double DAGERC(std::string_view key);
double DAGEDC(std::string_view key);
std::string DAGETC(std::string_view key);

// Change a setting. One that doesn't exist is reported.
void DACHIC(std::string_view key, int value);
void DACHRC(std::string_view key, double value);
void DACHDC(std::string_view key, double value);
void DACHTC(std::string_view key, std::string_view value);

// What DAGETC gives in this run while a setting is blank, such as the folder of the model. Whoever
// changes the setting to this text leaves it blank.
void setMeaningOfBlank(std::string_view key, std::string_view text);
// What somebody has chosen: like DAGETC, but blank while the setting is.
std::string chosenText(std::string_view key);

// Install a setting with its initial value; one that exists stays as it is. AtOpening::Reset gives
// it this value again at every opening of the model.
enum class AtOpening { Keep, Reset };
Status DAINIC(std::string_view key, int value, AtOpening then = AtOpening::Keep);
Status DAINRC(std::string_view key, double value, AtOpening then = AtOpening::Keep);
Status DAINDC(std::string_view key, double value, AtOpening then = AtOpening::Keep);
Status DAINTC(std::string_view key, std::string_view value, AtOpening then = AtOpening::Keep);

// Give a setting its initial value again.
void DARSIC(std::string_view key);
void DARSRC(std::string_view key);
void DARSDC(std::string_view key);
void DARSTC(std::string_view key);

// Gives all settings that were installed with AtOpening::Reset their initial values; done once when
// an existing model has been opened, before settings are installed.
void resetSettingsAtOpening();

// ---- Arrays of any length: integers (IA), real numbers (RA, DA), texts (TA)

// The values of an array from position `first` on (counted from 1), `count` of them or all. There
// are none when the setting doesn't exist; DAEXST tells.
inline constexpr int allValues = 0;
std::vector<int> DAGEIA(std::string_view key, int first = 1, int count = allValues);
std::vector<double> DAGERA(std::string_view key, int first = 1, int count = allValues);
std::vector<double> DAGEDA(std::string_view key, int first = 1, int count = allValues);
std::vector<std::string> DAGETA(std::string_view key, int first = 1, int count = allValues);

// Write values over those from position `first` on; what goes beyond the end is appended, and so
// is everything when `first` lies there. What lies behind the written values stays: to replace an
// array, delete it first. A setting that doesn't exist is created, but only from position 1 or with
// atEnd.
inline constexpr int atEnd = 0;
Status DAPUIA(std::string_view key, std::span<const int> values, int first = 1);
Status DAPURA(std::string_view key, std::span<const double> values, int first = 1);
Status DAPUDA(std::string_view key, std::span<const double> values, int first = 1);
Status DAPUTA(std::string_view key, std::span<const std::string> values, int first = 1);

// The number of values; 0 when the setting doesn't exist.
int DANVIA(std::string_view key);
int DANVDA(std::string_view key);
int DANVTA(std::string_view key);

// Delete array settings. In the key, "*" stands for any characters and "&" for exactly one.
void DADEIA(std::string_view key);
void DADERA(std::string_view key);
void DADEDA(std::string_view key);
void DADETA(std::string_view key);

// ---- The settings as a whole

enum class SettingTable { IC, RC, DC, TC, IA, RA, DA, TA };

// Whether there is such a setting.
bool DAEXST(SettingTable table, std::string_view key);

// Defines the tables of the settings.
void DADEFT();

// The directory that holds the settings, and the choice of it after the tables were defined:
// DASDIR(DSCDIR()). All routines above work in it, whatever directory is current.
DirectoryName DASDIR();
void DASDIR(DirectoryName directory);

}  // namespace korvelt
