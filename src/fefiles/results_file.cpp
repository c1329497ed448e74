#include "fefiles/results_file.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "base/files.h"
#include "base/messages.h"
#include "base/text.h"

namespace korvelt {
namespace {

constexpr std::string_view signature = "KORVZUN1";
constexpr std::size_t nameLength = 8, wordLength = 4;

using References = std::array<int, 2>;

struct Entry {
  References references{};
  std::span<const float> values{};
};
using Entries = std::vector<Entry>;  // of one name, by their references

struct Superelement {
  int number = 0;
  std::map<std::string, Entries, std::less<>> records{};

  bool hasResults() const { return records.contains("RDRESREF"); }
};

struct LoadedFile {
  std::vector<float> values;  // of all records
  std::vector<Superelement> superelements;
  int fingerprint = 0;
};

// Which values of a record are its references; 0: none.
struct ReferencePlaces {
  std::string_view name;
  References places;
};
constexpr ReferencePlaces referencePlaces[] = {
    {"GELMNT1", {2, 0}},  {"GNODE", {2, 0}},   {"RVFORCES", {1, 2}}, {"RVSTRESS", {1, 2}},
    {"RVSTRAIN", {1, 2}}, {"BELOAD1", {1, 5}}, {"BELLO2", {1, 5}},
};

References placesOf(std::string_view name) {
  for (const ReferencePlaces& each : referencePlaces)
    if (each.name == name) return each.places;
  return name.starts_with("RVNOD") ? References{1, 2} : References{1, 0};
}

// Takes a file apart, step by step; every step fails when the bytes don't reach.
class FileWalk {
 public:
  explicit FileWalk(std::string_view bytes) : rest_(bytes) {}

  bool atEnd() const { return rest_.empty(); }

  bool readHead() {
    std::uint32_t order = 0;
    if (!rest_.starts_with(signature)) return false;
    rest_.remove_prefix(signature.size());
    if (!readWord(order)) return false;
    swapped_ = order == 0x01000000;
    return order == 1 || swapped_;
  }

  bool readName(std::string_view& name) {
    if (rest_.size() < nameLength) return false;
    name = trimEnd(rest_.substr(0, nameLength));
    rest_.remove_prefix(nameLength);
    return !name.empty() && std::ranges::all_of(name, [](char c) { return c >= ' ' && c <= '~'; });
  }

  // Appends the values of a record, which all must be finite.
  bool readValues(std::vector<float>& values) {
    std::uint32_t count = 0;
    if (!readWord(count) || count > rest_.size() / wordLength) return false;
    for (std::uint32_t k = 0; k < count; ++k) {
      std::uint32_t word = 0;
      if (!readWord(word)) return false;
      values.push_back(std::bit_cast<float>(word));
      if (!std::isfinite(values.back())) return false;
    }
    return true;
  }

 private:
  bool readWord(std::uint32_t& word) {
    if (rest_.size() < wordLength) return false;
    std::memcpy(&word, rest_.data(), wordLength);
    if (swapped_) word = __builtin_bswap32(word);
    rest_.remove_prefix(wordLength);
    return true;
  }

  std::string_view rest_;
  bool swapped_ = false;
};

bool byReferences(const Entry& a, const Entry& b) { return a.references < b.references; }

// FNV-1a. Its sum is longer than a word: else two changed signs would make up for each other.
int fingerprintOf(std::span<const float> values) {
  std::uint64_t sum = 14695981039346656037u;
  for (const float each : values) sum = (sum ^ std::bit_cast<std::uint32_t>(each)) * 1099511628211u;
  return static_cast<int>(sum >> 32);
}

// Nothing, after a message line, when something is wrong with the bytes.
std::unique_ptr<LoadedFile> load(std::string_view bytes) {
  const auto wrong = [&](const auto&... text) {
    line(text...);
    return nullptr;
  };
  auto file = std::make_unique<LoadedFile>();
  file->values.reserve(bytes.size() / wordLength);  // the records point into it

  FileWalk walk(bytes);
  if (!walk.readHead()) return wrong("This is not a results file");
  for (std::string_view name; name != "END";) {
    if (!walk.readName(name)) return wrong("The file is damaged or not complete");
    const std::size_t first = file->values.size();
    if (!walk.readValues(file->values)) return wrong("Damaged record", name);
    const ResultRecord record{std::span(file->values).subspan(first)};

    if (name == "SUPER") {
      const int number = record.integer(1);
      const bool known = std::ranges::count(file->superelements, number, &Superelement::number) > 0;
      if (record.size() == 0 || known) return wrong("Wrong number of a superelement");
      file->superelements.push_back({number});
    } else if (name != "END") {
      if (file->superelements.empty()) return wrong("Record", name, "belongs to no superelement");
      const auto [one, two] = placesOf(name);
      file->superelements.back().records[std::string(name)].push_back(
          {{record.integer(one), record.integer(two)}, record.values});
    }
  }
  if (!walk.atEnd()) return wrong("The file goes on behind its end");

  for (Superelement& each : file->superelements)
    for (auto& [name, entries] : each.records) std::ranges::stable_sort(entries, byReferences);
  file->fingerprint = fingerprintOf(file->values);
  return file;
}

std::optional<std::string> bytesOf(const std::string& path) {
  std::error_code error;
  if (!isFileName(path) || !std::filesystem::is_regular_file(path, error)) return {};
  const auto size = std::filesystem::file_size(path, error);
  std::ifstream stream(path, std::ios::binary);
  if (error || !stream) return {};
  std::string bytes(size, '\0');
  stream.read(bytes.data(), static_cast<std::streamsize>(size));
  if (!stream) return {};
  return bytes;
}

struct OpenFiles {
  std::map<int, std::unique_ptr<LoadedFile>> files;
  LoadedFile* file = nullptr;  // the current one
  const Superelement* superelement = nullptr;
  std::span<const Entry> following{};  // what GREC73 gives
};
OpenFiles open;

void select(LoadedFile* file) {
  open.file = file;
  open.superelement = file->superelements.empty() ? nullptr : &file->superelements.front();
  open.following = {};
}

const Entries* entriesOf(std::string_view name) {
  if (!open.superelement) return nullptr;
  const auto found = open.superelement->records.find(trimEnd(name));
  return found == open.superelement->records.end() ? nullptr : &found->second;
}

}  // namespace

std::string_view EMES73(ResultStatus status) {
  switch (status) {
    case ResultStatus::Found:
      return "";
    case ResultStatus::Empty:
      return "Record is empty or not established.";
    case ResultStatus::NotFound:
      return "Specified Reference not found.";
    case ResultStatus::MoreFollow:
      return "More records with same identification.";
    case ResultStatus::Last:
      return "Last record with this identification.";
    case ResultStatus::NoFile:
      break;
  }
  return "Result data not found.";
}

int ResultRecord::integer(int k) const {
  return static_cast<int>(std::lround(std::clamp((*this)[k], -1e9f, 1e9f)));
}

ResultsFile OPEN73(int number, std::string_view prefix, std::string_view name,
                   std::string_view extension) {
  const std::string path = UTFNAM(prefix, name, extension);
  const std::optional<std::string> bytes = bytesOf(path);
  if (!bytes) {
    line("Cannot read the results file", path);
    return ResultsFile::Error;
  }
  std::unique_ptr<LoadedFile> file = load(*bytes);
  if (!file) {
    line("Cannot use the results file", path);
    return ResultsFile::Error;
  }
  if (std::ranges::none_of(file->superelements, &Superelement::hasResults)) {
    line("There are no results in the file", path);
    return ResultsFile::Empty;
  }
  std::unique_ptr<LoadedFile>& place = open.files[number];
  place = std::move(file);
  select(place.get());
  return ResultsFile::Results;
}

ResultStatus FSEL73(int number) {
  const auto found = open.files.find(number);
  if (found == open.files.end()) return ResultStatus::NoFile;
  if (found->second.get() != open.file) select(found->second.get());
  return ResultStatus::Found;
}

ResultStatus CSEL73(int superelement) {
  if (!open.file) return ResultStatus::NoFile;
  const auto& all = open.file->superelements;
  const auto found = std::ranges::find(all, superelement, &Superelement::number);
  if (found == all.end()) return ResultStatus::NotFound;
  open.superelement = &*found;
  open.following = {};
  return ResultStatus::Found;
}

std::vector<SuperelementOfFile> superelementsOfFile() {
  std::vector<SuperelementOfFile> all;
  if (!open.file) return all;
  for (const Superelement& each : open.file->superelements)
    all.push_back({each.number, each.hasResults()});
  return all;
}

int fingerprintOfFile() { return open.file ? open.file->fingerprint : 0; }

void closeResultsFiles() { open = {}; }

ResultStatus GRES73(std::string_view name, std::initializer_list<int> references,
                    ResultRecord& record) {
  open.following = {};
  if (!open.file) return ResultStatus::NoFile;
  const Entries* entries = entriesOf(name);
  if (!entries || references.size() > References{}.size()) return ResultStatus::NotFound;

  // Those that begin with these references lie side by side.
  const auto compare = [&](const Entry& entry) {
    return std::lexicographical_compare_three_way(entry.references.begin(),
                                                  entry.references.begin() + references.size(),
                                                  references.begin(), references.end());
  };
  const auto first =
      std::ranges::partition_point(*entries, [&](const Entry& each) { return compare(each) < 0; });
  const auto last = std::partition_point(first, entries->end(),
                                         [&](const Entry& each) { return compare(each) == 0; });
  if (first == last) return ResultStatus::NotFound;
  if (first->values.empty()) return ResultStatus::Empty;
  record.values = first->values;
  open.following = std::span(first + 1, last);
  return open.following.empty() ? ResultStatus::Found : ResultStatus::MoreFollow;
}

ResultStatus GREC73(ResultRecord& record) {
  if (open.following.empty()) return ResultStatus::NotFound;
  record.values = open.following.front().values;
  open.following = open.following.subspan(1);
  return open.following.empty() ? ResultStatus::Last : ResultStatus::MoreFollow;
}

int GNRC73(std::string_view name) {
  const Entries* entries = entriesOf(name);
  return entries ? static_cast<int>(entries->size()) : 0;
}

}  // namespace korvelt
