// Cross-sections of beams: their properties, the points at which stresses are assessed, and the
// stresses there. y and z are the section's local axes; "top" is the +z side.
#pragma once

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/status.h"

namespace korvelt {

// The dimensions of a section as results files have them; what they are depends on its type.
using SectionDimensions = std::array<double, 20>;

struct SectionPoint {  // relative to the centroid
  double y = 0, z = 0;
};

struct SectionProperties {
  double area = 0;
  double torsionConstant = 0;
  double inertiaY = 0, inertiaZ = 0, inertiaYZ = 0;
  double torsionModulus = 0, modulusY = 0, modulusZ = 0;
  double shearAreaY = 0, shearAreaZ = 0;      // for shear along y and z
  double shearCentreY = 0, shearCentreZ = 0;  // from the centroid
  double staticY = 0, staticZ = 0;            // first moments for shear along z and y
  double centroidY = 0, centroidZ = 0;        // from the lower edges of the section

  // In the order of the model's section table, whose first word is not used.
  static SectionProperties fromRecord(std::span<const double, 20> words);
  std::array<double, 20> record() const;
};

// Finds the properties from the dimensions; those of "GBEAMG", "GRINGT" and "GRINGF" are given and
// stay. Fails, with a message line, for another type or dimensions that no section has.
Status SCTPRO(std::string_view type, const SectionDimensions& dimensions,
              SectionProperties& properties);

// The stress points in the order of their numbers, which tells where on the section each one lies;
// none for a type without such points. Those of a box lie on the middle of its walls or on the
// outside.
std::vector<SectionPoint> stressPoints(std::string_view type, const SectionDimensions& dimensions,
                                       bool outside = false);

// The stress at a point for a unit axial force and for unit moments about y and z.
struct StressFactors {
  double axial = 0, momentY = 0, momentZ = 0;
};

// A section of the model at one position of a member.
struct StressSection {
  std::string type;
  SectionDimensions dimensions{};
  SectionProperties properties{};
  std::vector<SectionPoint> points{};  // as they are stored; pipes and bars don't use them
};

// The factors at stress point `point` (from 1) of the section at `position` (for messages). A point
// that lies on no wall has none: they are 0. Fails, with message lines, for a section type
// without factors.
Status FTSDRV(const StressSection& section, int position, int point, StressFactors& factors);

}  // namespace korvelt
