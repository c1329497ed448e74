// Named buffers of keyed, typed values: the exchange between computing code, dialogs and a partner
// process.
//
//   BfSelBuf("SDPAR");
//   BfPutTxt("Name", name);
//   if (!BfGetInt("Count", count)) ...
//
// All routines work on the selected buffer; "DEFAULT" is selected from the start. Buffer names
// ignore case, and so do keys unless BfSetCase says otherwise. Elements count from 0.
//
// Puts and gets return whether they could. A failure is explained in the message buffer and
// recorded as status of module "DATABUF", with a code from below. It changes neither the buffer nor
// the caller's variable.
#pragma once

#include <array>
#include <list>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace korvelt {

constexpr int noSuchKey = -1;
constexpr int otherType = -2;  // the entry holds values of another type
constexpr int noSuchElement = -3;
constexpr int cannotWriteFile = -11;

// The order gives the type codes 1 to 8.
using BufferValue = std::variant<int, std::vector<int>, float, std::vector<float>, double,
                                 std::vector<double>, std::string, std::vector<std::string>>;

constexpr std::array<std::string_view, 8> bufferTypeNames = {"INT", "IVC", "REA", "RVC",
                                                             "DBL", "DVC", "TXT", "TVC"};

struct BufferEntry {
  std::string key;
  BufferValue value;

  int typeCode() const { return static_cast<int>(value.index()) + 1; }
  std::string_view typeName() const { return bufferTypeNames[value.index()]; }
  int count() const;  // number of values: 1 unless it is a vector
};

// Selects the buffer of that name, which is made when there is none.
void BfSelBuf(std::string_view name);

// Selects a buffer while it lives.
class SelectedBuffer {
 public:
  explicit SelectedBuffer(std::string_view name);
  ~SelectedBuffer();
  SelectedBuffer(const SelectedBuffer&) = delete;
  SelectedBuffer& operator=(const SelectedBuffer&) = delete;

 private:
  void* before_;  // not its name: dialogs select a buffer for every value
};

// Deletes all entries of the buffer.
void BfClrBuf();

// Whether letter case matters in the keys of the buffer.
void BfSetCase(bool exact);

// All entries in the order in which they were made.
const std::list<BufferEntry>& BfEntries();

// The entry with that key, or nullptr. Reports nothing.
const BufferEntry* BfFindKey(std::string_view key);

// Puts make an entry or replace the values of an entry of the same type. A vector without values
// makes no new entry, but empties an old one.
[[nodiscard]] bool BfPutInt(std::string_view key, int value);
[[nodiscard]] bool BfPutRea(std::string_view key, float value);
[[nodiscard]] bool BfPutDbl(std::string_view key, double value);
[[nodiscard]] bool BfPutTxt(std::string_view key, std::string_view text);
[[nodiscard]] bool BfPutIvc(std::string_view key, std::span<const int> values);
[[nodiscard]] bool BfPutRvc(std::string_view key, std::span<const float> values);
[[nodiscard]] bool BfPutDvc(std::string_view key, std::span<const double> values);
[[nodiscard]] bool BfPutTvc(std::string_view key, std::span<const std::string> texts);

// Appends integers to a vector, which is made when there is none.
[[nodiscard]] bool BfAppIvc(std::string_view key, std::span<const int> values);

// Single values.
[[nodiscard]] bool BfGetInt(std::string_view key, int& value);
[[nodiscard]] bool BfGetRea(std::string_view key, float& value);
[[nodiscard]] bool BfGetDbl(std::string_view key, double& value);
[[nodiscard]] bool BfGetTxt(std::string_view key, std::string& text);

// The values from element `first` on, at most `most` of them (0: all). A single value counts as a
// vector of one.
[[nodiscard]] bool BfGetIvc(std::string_view key, std::vector<int>& values, int first = 0,
                            int most = 0);
[[nodiscard]] bool BfGetRvc(std::string_view key, std::vector<float>& values, int first = 0,
                            int most = 0);
[[nodiscard]] bool BfGetDvc(std::string_view key, std::vector<double>& values, int first = 0,
                            int most = 0);
[[nodiscard]] bool BfGetTvc(std::string_view key, std::vector<std::string>& texts, int first = 0,
                            int most = 0);

// One element of a vector.
[[nodiscard]] bool BfGetIv1(std::string_view key, int element, int& value);
[[nodiscard]] bool BfGetTv1(std::string_view key, int element, std::string& text);

// Deletes the entry, if there is one.
void BfDelVal(std::string_view key);

// Number of values, 0 without the entry; length of the text or of the longest text, 0 for numbers;
// name of the type, empty without the entry.
int BfGetNvl(std::string_view key);
int BfGetTln(std::string_view key);
std::string_view BfGetType(std::string_view key);

// Writes the buffer as a data file that names the type of every entry, or as a plain listing, to a
// file or, without a path, to the standard output. The listing may be appended to the file.
[[nodiscard]] bool BfBufWrite(std::string_view path = "");
[[nodiscard]] bool BfBufDump(std::string_view path = "", bool append = false);

}  // namespace korvelt
