#include "database/sorted_entries.h"

#include <algorithm>

namespace korvelt {
namespace {

constexpr int mostInPiece = 512;

// Moves the upper half of some values to another vector.
template <class T>
void moveHalf(std::vector<T>& from, std::vector<T>& to) {
  const auto middle = from.begin() + from.size() / 2;
  to.assign(middle, from.end());
  from.erase(middle, from.end());
}

}  // namespace

int SortedEntries::findPiece(int place) const {
  return static_cast<int>(std::ranges::upper_bound(ends_, place) - ends_.begin());
}

int SortedEntries::find(int64_t leading) const {
  const auto behind = std::ranges::lower_bound(firstLeading_, leading);
  if (behind == firstLeading_.begin()) return 0;
  const int piece = static_cast<int>(behind - firstLeading_.begin()) - 1;
  const std::vector<int64_t>& values = pieces_[piece].leading;
  return startOf(piece) +
         static_cast<int>(std::ranges::lower_bound(values, leading) - values.begin());
}

void SortedEntries::addPiece(int piece, int end) {
  pieces_.emplace(pieces_.begin() + piece);
  ends_.insert(ends_.begin() + piece, end);
  firstLeading_.insert(firstLeading_.begin() + piece, 0);
}

// The piece that takes a new entry at this place. A full one is cut into halves, but for the last
// one when the entry comes behind it: entries that come in their order fill all pieces.
int SortedEntries::pieceWithRoom(int place) {
  const bool isLast = place == size();
  const int piece = isLast ? static_cast<int>(pieces_.size()) - 1 : pieceOf(place);
  if (piece >= 0 && pieces_[piece].records.size() < mostInPiece) return piece;
  if (isLast) {
    addPiece(piece + 1, place);
    return piece + 1;
  }
  addPiece(piece + 1, ends_[piece]);
  Piece &lower = pieces_[piece], &upper = pieces_[piece + 1];
  moveHalf(lower.leading, upper.leading);
  moveHalf(lower.records, upper.records);
  firstLeading_[piece + 1] = upper.leading.front();
  ends_[piece] = startOf(piece) + static_cast<int>(lower.records.size());
  return place < ends_[piece] ? piece : piece + 1;
}

void SortedEntries::insert(int place, int64_t leading, int32_t record) {
  const int number = pieceWithRoom(place);
  const int index = place - startOf(number);
  Piece& piece = pieces_[number];
  piece.leading.insert(piece.leading.begin() + index, leading);
  piece.records.insert(piece.records.begin() + index, record);
  firstLeading_[number] = piece.leading.front();
  for (auto end = ends_.begin() + number; end != ends_.end(); ++end) ++*end;
}

void SortedEntries::remove(int place) {
  const int number = pieceOf(place);
  const int index = place - startOf(number);
  Piece& piece = pieces_[number];
  piece.leading.erase(piece.leading.begin() + index);
  piece.records.erase(piece.records.begin() + index);
  for (auto end = ends_.begin() + number; end != ends_.end(); ++end) --*end;
  if (!piece.records.empty()) {
    firstLeading_[number] = piece.leading.front();
    return;
  }
  pieces_.erase(pieces_.begin() + number);
  ends_.erase(ends_.begin() + number);
  firstLeading_.erase(firstLeading_.begin() + number);
  lastUsed_ = 0;
}

int SortedEntries::copy(int place, std::span<int32_t> records) const {
  const int count = std::min(static_cast<int>(records.size()), size() - place);
  for (int copied = 0; copied < count;) {
    const int number = pieceOf(place + copied);
    const int index = place + copied - startOf(number);
    const std::vector<int32_t>& piece = pieces_[number].records;
    const int part = std::min(count - copied, static_cast<int>(piece.size()) - index);
    std::copy_n(piece.begin() + index, part, records.begin() + copied);
    copied += part;
  }
  return count;
}

}  // namespace korvelt
