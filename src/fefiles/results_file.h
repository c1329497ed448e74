// Results files: what another program has computed for the frame, in single-precision records that
// are found by their names and references (docs/frame-files.md tells the format):
//
//   if (OPEN73(1, folder, "jacket", ".ZUN") != ResultsFile::Results) return failed("FCSELR");
//   ResultRecord element;
//   if (GRES73("GELMNT1", {12}, element) != ResultStatus::Found) ...
//   const int type = element.integer(3);
//
// A file is read and checked whole when it is opened; nothing is read from it later. All routines
// work on the current superelement of the current file.
#pragma once

#include <initializer_list>
#include <span>
#include <string_view>
#include <vector>

namespace korvelt {

// What the routines below say. Messages show the numbers.
enum class ResultStatus {
  Found = 0,
  MoreFollow = 7351,  // with the same references: GREC73 gives the next one
  Last = 7352,        // of several
  Empty = 7306,
  NotFound = 7345,
  NoFile = -7346,
};
constexpr bool hasRecord(ResultStatus status) {
  return status == ResultStatus::Found || status == ResultStatus::MoreFollow ||
         status == ResultStatus::Last;
}

// What a status means.
std::string_view EMES73(ResultStatus status);

// The values of a record, counted from 1; 0 beyond its end. Good until its file is closed.
struct ResultRecord {
  std::span<const float> values{};

  int size() const { return static_cast<int>(values.size()); }
  float operator[](int k) const { return k >= 1 && k <= size() ? values[k - 1] : 0; }
  int integer(int k) const;  // rounded; numbers beyond 1e9 become that
};

// Reads a results file and makes it the current one, with its first superelement. `number` is the
// caller's, and replaces a file with the same one. Without results ("EMPTY") or when anything is
// wrong ("ERROR"), message lines tell why, and all stays as it was.
enum class ResultsFile { Results, Empty, Error };
[[nodiscard]] ResultsFile OPEN73(int number, std::string_view prefix, std::string_view name,
                                 std::string_view extension);

// Makes an open file the current one, with its first superelement.
[[nodiscard]] ResultStatus FSEL73(int number);

// Makes a superelement of the current file the current one.
[[nodiscard]] ResultStatus CSEL73(int superelement);

// The superelements of the current file, in its order.
struct SuperelementOfFile {
  int number = 0;
  bool hasResults = false;
};
std::vector<SuperelementOfFile> superelementsOfFile();

// A number that tells the values of the current file from those of others; 0 without a file.
int fingerprintOfFile();

// Forgets all files.
void closeResultsFiles();

// Finds a record by its name and references. Fewer references than the record has find the first
// that fits. To see them all:
//
//   for (auto status = GRES73("BELOAD1", {1}, load); hasRecord(status); status = GREC73(load)) ...
ResultStatus GRES73(std::string_view name, std::initializer_list<int> references,
                    ResultRecord& record);
ResultStatus GREC73(ResultRecord& record);

// How many records have this name.
int GNRC73(std::string_view name);

}  // namespace korvelt
