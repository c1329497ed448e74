// The random numbers of expressions, which a seed repeats. Code: random_numbers.cpp
#pragma once

namespace korvelt {

// Begins the numbers that belong to this seed; 0 takes the clock, as the start of the program does.
void seedRandomNumbers(unsigned seed);

// The next number from 0, included, to 1, not included.
double nextRandomNumber();

}  // namespace korvelt
