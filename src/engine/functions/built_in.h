// The five sub-libraries of the engine. Each is built at its first use and kept.
#pragma once

#include "engine/functions/function.h"

namespace korvelt {

const SubLibrary& miscellaneousLibrary();
const SubLibrary& mathematicalLibrary();
const SubLibrary& distributionLibrary();
const SubLibrary& logicalLibrary();
const SubLibrary& specialFunctionLibrary();

// Of the miscellaneous ones, those that are more than a few formulas: polynomials, surfaces and
// vectors.
LibraryFunction polynomialOfAnyDegree();
LibraryFunction polynomialOfDegree(int degree);
LibraryFunction linearSurface();
LibraryFunction quadraticSurface();
LibraryFunction sequenceFunction();
LibraryFunction vectorFunction();

}  // namespace korvelt
