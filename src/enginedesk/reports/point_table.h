// A design point, or another point of linearisation.
#pragma once

#include "base/status.h"
#include "engine/results/result_parts.h"

namespace korvelt {

struct PrintedPoint {
  PartKey part;                 // the point: its cut set and number stand there
  bool isOfUnion = false;       // the cut set is one of several
  bool isOneOfSeveral = false;  // of the points of an intersection
};

Status RPLINP(const StoredResult& result, const PrintedPoint& point);

}  // namespace korvelt
