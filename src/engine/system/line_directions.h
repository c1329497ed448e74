// Directions of parallel lines that cross several surfaces.
#pragma once

#include <vector>

#include "engine/system/limit_surface.h"

namespace korvelt {

// In which direction vectors are longest; 0 where all are short.
std::vector<double> mainDirection(const std::vector<std::vector<double>>& vectors);

void takeOut(const std::vector<double>& direction, std::vector<std::vector<double>>& vectors);

// The directions in which surfaces with these normals differ most. False: no lines cross them all.
bool findLines(std::vector<std::vector<double>> normals, ParallelLines& lines);

// Of a vector, how much has none of these directions.
double distanceFrom(const ParallelLines& lines, std::vector<double> vector);

}  // namespace korvelt
