// The record space of the current directory: blocks of words for records and index nodes, and the
// chain that links the records of a table from the oldest to the newest.
#pragma once

#include <cstdint>

#include "base/status.h"
#include "database/directory.h"

namespace korvelt {

// Gives a block of at least `length` words, head and tail included, which may turn out longer.
// Its address, length and tail are set, its other words hold anything.
Status DSIDAL(int length, int32_t& address);

// Gives a block back. A record must have left its chain (DSIRCD) before.
void DSIDLB(int32_t address);

// Makes a new block the newest record of a table.
void linkRecord(int table, int32_t address);

// Takes a record out of its table's chain.
void DSIRCD(int table, int32_t address);

// Says that words of the record at this address are about to be changed, for callers that have no
// directory at hand.
inline void DSPAGE(int32_t address) { (void)currentDirectory->change(address); }

}  // namespace korvelt
