#pragma once

#include <span>
#include <vector>

#include "database/records.h"

namespace korvelt {

// Ordered trees that a model keeps: each entry leads from a key, a few integers that compare from
// the first to the last, to a record or any other integer. A tree is known by its root, a record.
//
//   int tree;
//   if (D1BNEW(TreeKeys::Unique, 2, tree) != Status::Ok) return Status::Failed;
//   if (D1BPUT(tree, std::array{3, 7}, member) != Status::Ok) return Status::Failed;
//   for (TreeEntry entry{{INT_MIN, INT_MIN}}; D1BNXT(tree, entry);) use(entry.address);
//   D1BDLT(tree);

// Defines the table of all trees.
void D1BDTB();

enum class TreeKeys { Unique, Repeated };

// Creates an empty tree.
Status D1BNEW(TreeKeys keys, int keyLength, int& root);

// Deletes a tree.
void D1BDLT(int root);

// Adds an entry; among equal keys it is the last. A key that a tree of unique keys has already
// stays as it is. `inserted`, when it is given, tells which it was.
Status D1BPUT(int root, std::span<const int> key, int address, bool* inserted = nullptr);

// Equal keys are told apart by their ties, the numbers 1, 2, ... in the order of insertion. The tie
// 0 stands for the last one of them.
struct TreeEntry {
  std::vector<int> key;
  int tie = 0;
  int address = noRecord;
};

// Moves on to the first entry behind this one, which need not exist. False at the end.
bool D1BNXT(int root, TreeEntry& entry);

// Whether there is such an entry.
bool D1BFND(int root, std::span<const int> key, int tie = 0);

// Removes an entry. False when there is none.
bool D1BREM(int root, std::span<const int> key, int tie = 0);

}  // namespace korvelt
