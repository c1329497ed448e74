// What a results file tells of a node or element in one result case.
#pragma once

#include <array>
#include <complex>
#include <optional>
#include <string>
#include <vector>

#include "fefiles/results_file.h"

namespace korvelt {

enum class ResultKind { Displacement = 1, Velocity, Acceleration, Stress, Strain, Force };
constexpr bool isOfNode(ResultKind kind) { return kind <= ResultKind::Acceleration; }

class FileResult {
 public:
  // Components have codes from 1 to 6, which count the places here from 0: N, QY, QZ, MX, MY, MZ.
  int componentCount() const { return count_; }
  int component(int place) const { return codes_[place] - 1; }

  // Nodes have one point, elements one or several; those of a beam lie evenly from end to end.
  int pointCount() const { return points_; }
  bool isComplex() const { return isComplex_; }

  // By the place of the component in the file, from 0.
  std::complex<float> value(int point, int place) const;

 private:
  friend ResultStatus readResult(ResultKind, int, int, FileResult&);

  std::array<int, 6> codes_{};
  int count_ = 0, points_ = 0;
  bool isComplex_ = false;
  ResultRecord record_{};
};

// Reads the result of a node or element (by its internal number) in a case of the current
// superelement. `NotFound`, too, where its definition is wrong.
[[nodiscard]] ResultStatus readResult(ResultKind kind, int resultCase, int object,
                                      FileResult& result);

// The names of the components that it has, in the order of the file.
std::vector<std::string> CMPNAM(ResultKind kind, const FileResult& result);

// A case in the frequency domain: the response to a wave of 1 m amplitude.
struct WaveCase {
  int number = 0;
  double direction = 0, frequency = 0;  // radians, rad/s
};
std::vector<WaveCase> waveCases();
std::optional<WaveCase> waveCase(int number);  // nothing when the case is no such one

}  // namespace korvelt
