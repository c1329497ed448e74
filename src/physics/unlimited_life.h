#pragma once

namespace korvelt {

// In years: the life of a weld that no load cycle damages. A number, so that lives can be compared.
inline constexpr double unlimitedLife = 1e30;

}  // namespace korvelt
