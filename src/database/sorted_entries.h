#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace korvelt {

// The entries of a sorted order in memory: records, and of each key its leading words as one number
// that sorts like them. They stand in pieces that grow and shrink by themselves, so that a change
// moves only the entries beside it, however many there are. Places count from 0.
class SortedEntries {
 public:
  int size() const { return ends_.empty() ? 0 : ends_.back(); }

  int32_t record(int place) const {
    const int piece = pieceOf(place);
    return pieces_[piece].records[place - startOf(piece)];
  }
  int64_t leading(int place) const {
    const int piece = pieceOf(place);
    return pieces_[piece].leading[place - startOf(piece)];
  }

  // The place of the first entry whose leading words are not smaller; size() when there is none.
  int find(int64_t leading) const;

  void insert(int place, int64_t leading, int32_t record);
  void remove(int place);

  // Copies the records from a place on, as many as there are and have room; tells how many.
  int copy(int place, std::span<int32_t> records) const;

 private:
  struct Piece {
    std::vector<int64_t> leading;
    std::vector<int32_t> records;
  };

  int startOf(int piece) const { return piece == 0 ? 0 : ends_[piece - 1]; }
  int pieceOf(int place) const {
    if (place < startOf(lastUsed_) || place >= ends_[lastUsed_]) lastUsed_ = findPiece(place);
    return lastUsed_;
  }
  int findPiece(int place) const;
  int pieceWithRoom(int place);
  void addPiece(int piece, int end);

  std::vector<Piece> pieces_;          // none is empty
  std::vector<int> ends_;              // the place behind each piece
  std::vector<int64_t> firstLeading_;  // of each piece
  mutable int lastUsed_ = 0;           // whoever walks along the order stays in a piece for long
};

}  // namespace korvelt
