#include "frame/elements/nodal_results.h"

#include <algorithm>
#include <complex>
#include <string>

#include "base/refusal.h"
#include "database/searches.h"
#include "database/settings.h"
#include "fefiles/results_file.h"
#include "frame/model/result_cases.h"
#include "frame/model/superelements.h"

namespace korvelt {
namespace {

constexpr int earthquake = 10, waveCombination = 106;  // RES.CAL

struct KindOfResult {
  std::string_view name, record, definition;
  std::string_view table;  // of earthquakes
  int shift;               // of all values behind the definition
};
constexpr KindOfResult kinds[] = {
    {"displacements", "RVNODDIS", "RDNODRES", "DIS", 0},
    {"velocities", "RVNODVEL", "RDNODRES", "VEL", 0},
    {"accelerations", "RVNODACC", "RDNODRES", "ACC", 0},
    {"support reactions", "RVNODREA", "RDNODREA", "", 1},
};
const KindOfResult& about(NodeResult kind) { return kinds[static_cast<int>(kind) - 1]; }

Status cannotRead(std::string_view what, ResultStatus status, int node, int file, int number) {
  line("Error reading", what);
  line(EMES73(status));
  fill("Node $$$$$$$ ", node);
  line("Result file", file);
  line("Result case", number);
  MSGUSE(Level::StrongWarning);
  return Status::Error;
}

// Earthquake results, which the model keeps in a directory of their own.
Status storedValues(int node, NodeResult kind, int file, int number, NodeValues& values) {
  const std::vector<int> all = resultCasesOfFrame();
  const auto found = std::ranges::find_if(all, [&](int each) {
    const ResultCase data = readResultCase(each);
    return data.number == number && data.file == file;
  });
  if (found == all.end()) {
    fill("Loadcase $$$$$$$$ not found.", number);
    MSGUSE(Level::Warning);
    return Status::Error;
  }
  const bool isComplex = readResultCase(*found).complexKind == 1;
  const DirectoryName directory{DASDIR().unit, -file};
  const InDirectory cache(directory);
  const std::string table(about(kind).table);
  if (DSCDIR() != directory || !Table(table).exists()) {
    say(Level::StrongWarning, "The model has no", about(kind).name, "of earthquakes in directory",
        -file);
    return Status::Error;
  }
  const std::array<int, 2> key = {number, node};
  const int record = DSKEYN(table + ".KEY", key);
  if (record == noRecord) return Status::Failed;
  std::array<float, 12> stored{};
  get(record, Field<float[]>(table + ".VEC"), stored);
  std::copy_n(stored.begin(), 6, isComplex ? values.real.begin() : values.fixed.begin());
  if (isComplex) std::copy_n(stored.begin() + 6, 6, values.imaginary.begin());
  return Status::Ok;
}

// Adds F e^(i phi) times a basic case to a combination. False when they don't fit.
bool add(const NodeValues& basic, const ResultCase& of, float factor, float phase,
         const ResultCase& combination, NodeValues& sum) {
  if (of.complexKind != 0 && of.complexKind != 1) return false;
  const std::complex<float> turned = std::polar(1.0f, phase) * factor;
  const bool toWave = combination.complexKind == 1 || combination.complexKind == 2;
  const bool toFixed = combination.complexKind == 0 || combination.complexKind == 3;
  for (int k = 0; k < 6; ++k) {
    if (of.complexKind == 1) {
      if (toFixed)
        sum.fixed[k] += (turned * std::complex(basic.real[k], basic.imaginary[k])).real();
      if (toWave) sum.real[k] += factor * basic.real[k];
      if (toWave) sum.imaginary[k] += factor * basic.imaginary[k];
    } else if (of.type == earthquake) {
      sum.real[k] += factor * basic.fixed[k];
    } else if (combination.type == waveCombination && combination.complexKind == 1) {
      sum.real[k] += turned.real() * basic.fixed[k];
      sum.imaginary[k] += turned.imag() * basic.fixed[k];
    } else {
      sum.fixed[k] += turned.real() * basic.fixed[k];
    }
  }
  return true;
}

Status refuseCombination(const ResultCase& combination, const ResultCase& basic) {
  line("Load combination:", combination.name);
  line("Basic loadcase:  ", basic.name);
  MSGUSE(Level::Warning);
  return Status::Error;
}

bool mayBeAbsent(NodeResult kind) {
  return kind == NodeResult::Displacements || kind == NodeResult::Reactions;
}

Status basicCase(int node, const ResultCase& of, NodeResult kind, NodeValues& values) {
  const Status status = NODVAL(node, kind, of.file, of.number, values);
  if (status == Status::Ok || (status == Status::Failed && mayBeAbsent(kind))) return status;
  if (of.type != earthquake) return Status::Error;
  say(Level::Warning, "No", about(kind).name, "found for earthquake loadcase", of.name);
  return Status::Error;
}

Status combinedCase(int node, const ResultCase& combination, NodeResult kind, NodeValues& result) {
  NodeValues sum;
  for (std::size_t k = 0; k < combination.basics.size(); ++k) {
    const ResultCase basic = readResultCase(combination.basics[k]);
    NodeValues values;
    const Status status = NODVAL(node, kind, basic.file, basic.number, values);
    if (status != Status::Ok && basic.type != earthquake) return status;
    if (status != Status::Ok) {
      if (kind == NodeResult::Reactions)
        line("Support reactions not available for earthquake loadcase");
      else
        line("No", about(kind).name, "calculated for earthquake loadcase");
      return refuseCombination(combination, basic);
    }
    if (!add(values, basic, combination.factors[k], combination.phases[k], combination, sum)) {
      line("Illegal load combination detected:");
      return refuseCombination(combination, basic);
    }
  }
  result = sum;
  return Status::Ok;
}

}  // namespace

Status NODRES(int node, int resultCase, NodeResult kind, NodeValues& values) {
  values = {};
  if (resultCase == noRecord) return Status::Error;
  const ResultCase data = readResultCase(resultCase);
  return data.basics.empty() ? basicCase(node, data, kind, values)
                             : combinedCase(node, data, kind, values);
}

Status NODVAL(int node, NodeResult kind, int file, int number, NodeValues& values) {
  values = {};
  if (file < 0 && kind != NodeResult::Reactions)
    return storedValues(node, kind, file, number, values);
  const auto unreadable = [&](std::string_view what, ResultStatus status) {
    return cannotRead(what, status, node, file, number);
  };
  const KindOfResult& result = about(kind);
  if (!selectResults(file)) return unreadable("the load set.", ResultStatus::NoFile);
  ResultRecord record, reference, definition;
  if (GRES73(result.record, {number, node}, record) != ResultStatus::Found) {
    if (mayBeAbsent(kind)) return Status::Failed;
    return refuseAt(Level::Note, "Node without", result.name, node);
  }
  if (const ResultStatus status = GRES73("RDRESREF", {number}, reference);
      status != ResultStatus::Found)
    return unreadable("Result case information.", status);
  if (const ResultStatus status = GRES73(result.definition, {record.integer(3)}, definition);
      status != ResultStatus::Found)
    return unreadable("Displacement component definition.", status);
  const bool isComplex = reference.integer(5) != 0;
  for (int place = 1; place <= std::min(definition.integer(2), 6); ++place) {
    const int code = definition.integer(2 + place);
    if (code < 1 || code > 6) continue;
    if (isComplex) {
      values.real[code - 1] = record[2 * place + 3 + result.shift];
      values.imaginary[code - 1] = record[2 * place + 4 + result.shift];
    } else {
      values.fixed[code - 1] = record[place + 4 + result.shift];
    }
  }
  if (record.integer(4 + result.shift) != 1) return Status::Ok;
  for (auto* part : {&values.fixed, &values.real, &values.imaginary})
    if (!TRNDIS(node, *part))
      return unreadable("the directions of a node.", ResultStatus::NotFound);
  return Status::Ok;
}

bool TRNDIS(int node, std::array<float, 6>& values) {
  ResultRecord freedom, cosines;
  if (GRES73("BNDOF", {node}, freedom) != ResultStatus::Found) return false;
  const int directions = freedom.integer(3);
  if (directions == 0) return true;
  if (GRES73("BNTRCOS", {directions}, cosines) != ResultStatus::Found) return false;
  const std::array<float, 6> own = values;
  for (const int first : {0, 3}) {
    for (int row = 0; row < 3; ++row) {
      values[first + row] = 0;
      for (int k = 0; k < 3; ++k) values[first + row] += cosines[3 + 3 * row + k] * own[first + k];
    }
  }
  return true;
}

}  // namespace korvelt
