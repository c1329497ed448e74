#include "fefiles/result_definitions.h"

#include <string_view>

namespace korvelt {
namespace {

struct KindRecords {
  std::string_view values, definitions;
  int definition;  // which value names it
  std::array<std::string_view, 6> components;
};
constexpr std::array<std::string_view, 6> ofNodes = {"X", "Y", "Z", "RX", "RY", "RZ"};
constexpr KindRecords records[] = {
    {"RVNODDIS", "RDNODRES", 3, ofNodes},
    {"RVNODVEL", "RDNODRES", 3, ofNodes},
    {"RVNODACC", "RDNODRES", 3, ofNodes},
    {"RVSTRESS", "RDSTRESS", 4, {"SXX", "SYY", "SZZ", "SXY", "SXZ", "SYZ"}},
    {"RVSTRAIN", "RDSTRAIN", 4, {"EXX", "EYY", "EZZ", "EXY", "EXZ", "EYZ"}},
    {"RVFORCES", "RDFORCES", 4, {"N", "QY", "QZ", "MX", "MY", "MZ"}}};

const KindRecords& about(ResultKind kind) { return records[static_cast<int>(kind) - 1]; }

constexpr int firstValue = 5;  // behind the head of a record

bool isInFrequencyDomain(const ResultRecord& reference) {
  const int kind = reference.integer(4);
  return kind == 2 || kind == 6;
}

// Nothing when the record doesn't tell both its direction and its frequency.
std::optional<WaveCase> waveCaseOf(const ResultRecord& reference) {
  constexpr int frequencyCodes[] = {1, 7}, directionCode = 5;
  WaveCase found{.number = reference.integer(1)};
  bool hasDirection = false, hasFrequency = false;
  if (!isInFrequencyDomain(reference)) return {};
  for (int k = 0; k < reference.integer(6) && 9 + 3 * k <= reference.size(); ++k) {
    const int code = reference.integer(7 + 3 * k);
    const double value = reference[9 + 3 * k];
    if (code == directionCode) {
      found.direction = value;
      hasDirection = true;
    } else if (code == frequencyCodes[0] || code == frequencyCodes[1]) {
      found.frequency = value;
      hasFrequency = true;
    }
  }
  if (!hasDirection || !hasFrequency) return {};
  return found;
}

}  // namespace

std::complex<float> FileResult::value(int point, int place) const {
  const int parts = isComplex_ ? 2 : 1;
  const int at = firstValue + (point * count_ + place) * parts;
  return {record_[at], isComplex_ ? record_[at + 1] : 0};
}

ResultStatus readResult(ResultKind kind, int resultCase, int object, FileResult& result) {
  const KindRecords& names = about(kind);
  FileResult read;
  ResultRecord reference, definition;
  if (const ResultStatus status = GRES73("RDRESREF", {resultCase}, reference); !hasRecord(status))
    return status;
  if (const ResultStatus status = GRES73(names.values, {resultCase, object}, read.record_);
      !hasRecord(status))
    return status;
  const int number = read.record_.integer(names.definition);
  if (const ResultStatus status = GRES73(names.definitions, {number}, definition);
      !hasRecord(status))
    return status;

  read.count_ = definition.integer(2);
  read.isComplex_ = reference.integer(5) != 0;
  if (read.count_ < 1 || read.count_ > 6) return ResultStatus::NotFound;
  for (int k = 0; k < read.count_; ++k) {
    read.codes_[k] = definition.integer(3 + k);
    if (read.codes_[k] < 1 || read.codes_[k] > 6) return ResultStatus::NotFound;
  }
  const int perPoint = read.count_ * (read.isComplex_ ? 2 : 1);
  read.points_ = (read.record_.size() + 1 - firstValue) / perPoint;
  if (read.points_ < 1) return ResultStatus::Empty;
  if (isOfNode(kind)) read.points_ = 1;
  result = read;
  return ResultStatus::Found;
}

std::vector<std::string> CMPNAM(ResultKind kind, const FileResult& result) {
  std::vector<std::string> names;
  for (int k = 0; k < result.componentCount(); ++k)
    names.emplace_back(about(kind).components[result.component(k)]);
  return names;
}

std::optional<WaveCase> waveCase(int number) {
  ResultRecord reference;
  if (!hasRecord(GRES73("RDRESREF", {number}, reference))) return {};
  return waveCaseOf(reference);
}

std::vector<WaveCase> waveCases() {
  std::vector<WaveCase> cases;
  ResultRecord reference;
  for (auto status = GRES73("RDRESREF", {}, reference); hasRecord(status);
       status = GREC73(reference))
    if (const std::optional<WaveCase> found = waveCaseOf(reference)) cases.push_back(*found);
  return cases;
}

}  // namespace korvelt
