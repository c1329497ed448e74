#include "app/tables/detection_curves.h"

#include <string_view>

#include "engine/objects/life.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

constexpr struct {
  std::string_view name, description;
  double median, beta;
} curves[] = {{"PODL-MPI-UW", "POD curve, length in mm, MPI under water", 2.95, 0.905},
              {"PODL-MPI-AWg", "POD curve, length in mm, MPI above water, ground", 4.03, 1.297},
              {"PODL-MPI-AWn", "POD curve, length in mm, MPI above water, not gr.", 8.325, 0.785},
              {"PODL-Eddy-Cu", "POD curve, length in mm, Eddy current", 12.28, 1.79}};

}  // namespace

Status installDetectionCurves() {
  for (const auto& [name, description, median, beta] : curves) {
    if (PIEXOB(ModelObject::Variable, name)) continue;
    if (PICRDV(name, description, "POD-Distrib", "Med-Beta-Low", {median, beta, 0.0}) != Status::Ok)
      return Status::Failed;
    PISTWP(ModelObject::Variable, name);
  }
  return Status::Ok;
}

}  // namespace korvelt
