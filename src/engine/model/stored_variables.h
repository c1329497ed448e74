// What the set-up of an analysis reads of variables. Each record is read once, for several steps
// ask for it.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/basis/schema.h"
#include "engine/objects/correlations.h"
#include "engine/objects/value_records.h"

namespace korvelt {

struct StoredVariable {
  enum class Type { Constant, Distributed, Generated, Function, Probability, Time };

  struct Value {
    int record = noRecord;  // noRecord: it is undefined
    StoredValue value;
    bool sensitive = false;  // the engineer asked for sensitivities by it
  };

  Type type = Type::Constant;
  std::string name, reference;  // its family, its function, or how a probability is expressed
  int dimension = 1, sequence = 0, extreme = 0;
  std::vector<Value> values;

  // A random variable with one coordinate.
  bool canBeCorrelated() const {
    return (type == Type::Distributed || type == Type::Generated) && dimension == 1;
  }
};

// A correlation, seen from one of its variables.
struct StoredCorrelation {
  int partner = noRecord;
  bool ofFractiles = false;  // else of the values
  StoredValue coefficient;
};

class StoredVariables {
 public:
  // The references stay good as long as this object lives.
  const StoredVariable& operator[](int record);

  // Only those that have an effect: both variables are random and have one coordinate. The limit is
  // for the caller to check.
  static constexpr std::size_t mostCorrelations = 500;
  const std::vector<StoredCorrelation>& correlations(int record);

 private:
  std::unordered_map<int, StoredVariable> read_;
  std::unordered_map<int, std::vector<StoredCorrelation>> correlations_;
};

// The name by which people know a variable or an event. Events that a run makes for itself are
// called DDUMMYNAME_1 and so on; their descriptions stand in place of these names.
std::string GTVRNM(int record);

}  // namespace korvelt
