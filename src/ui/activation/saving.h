// Saving the model between commands, and what a person must know when that fails.
// Code: saving.cpp
#pragma once

namespace korvelt {

// Saves the model unless a command is half entered. While more commands wait to be read, not after
// each.
void saveModel(bool moreIsComing);

// To be asked before a person leaves. What cannot be saved would be lost: the first time, this says
// so and is false.
bool mayLeave();

}  // namespace korvelt
