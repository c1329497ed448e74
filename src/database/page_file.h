// A file of numbered pages that is never half written.
//
// What the file holds changes only in commit(). Before it overwrites anything, it writes the old
// contents of the pages and the old length to an undo file beside the model, ends it with a
// checksum and waits until it stands on the disc; then it writes the pages, waits again, and
// removes the undo file. Whoever opens the file later finds an undo file that is whole, and puts
// the old state back, or one that isn't: then the pages were not touched yet. In between, pages
// may only be reserved behind the last one in use.
//
// An undo file belongs to a file that was opened as often as it says and wasn't closed. So the
// count of openings must stand on the disc before the first commit, and that of closings comes
// after the last one.
//
// Nothing is written over what another program has put into the file, such as a copied backup.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "platform/disc_file.h"

namespace korvelt {

// All routines that return an int give an I/O status: 0, this one, or a number that UTIOER has a
// text for.
inline constexpr int changedByOthers = -4;

class PageFile {
 public:
  explicit PageFile(int unit) : unit_(unit) {}

  // Opens and locks a file, and undoes a commit that was broken off.
  [[nodiscard]] int open(const std::string& name);
  // Creates and locks a file. An existing one, which no other program may have open, is kept as
  // NAME.bak, and gets its name back if this one is removed.
  [[nodiscard]] int create(const std::string& name);
  // Creates a file that vanishes when it is closed.
  [[nodiscard]] int createScratch();
  // Writes the first pages of a new file.
  [[nodiscard]] int begin(std::span<const int32_t> words);

  // Whole pages that the file has.
  int pages() const;

  // recordMissing (base/record_files.h) where the file ends before.
  [[nodiscard]] int read(int firstPage, int count, int32_t* words);

  // Writes empty pages, so that a full disc stops whoever needs the room, and not a commit.
  [[nodiscard]] int reserve(int firstPage, int count);

  struct Change {
    int page;
    const int32_t* words;
  };
  // Makes the file hold these pages, all of them or, when it fails, none.
  [[nodiscard]] int commit(std::span<const Change> changes);

  // Overwrites one word of page 1 at once; a single word is never half written. When it returns,
  // the word stands on the disc.
  [[nodiscard]] int writeWord(int index, int32_t word);

  [[nodiscard]] int close();
  [[nodiscard]] int remove();

 private:
  template <class Work>
  int change(Work work);
  void noteWritten(std::span<const Change> changes);
  void noteFirstPage();
  bool holdsWhatWasWritten();
  [[nodiscard]] int commitPages(std::span<const Change> changes);
  [[nodiscard]] int lock(const std::string& name);
  void restoreReplaced();
  [[nodiscard]] int writeUndo(std::span<const Change> changes);
  [[nodiscard]] int writeOldPages(std::span<const Change> changes, DiscFile& file);
  [[nodiscard]] int writePages(std::span<const Change> changes);
  enum class Length { Keep, Restore };
  [[nodiscard]] int undo(Length length);
  [[nodiscard]] int putBack(std::span<const int32_t> undo, Length length);

  int unit_;
  std::string undoName_;    // empty for a scratch file
  std::string replaced_;    // the name of the file that had to give way, without its ".bak"
  int committedPages_ = 0;  // the file's length at the last commit
  DiscFile::Version left_;  // the file as this object has left it
  // The pages that were written last with their first words. These tell the time of a save.
  struct Beginning {
    int page;
    std::array<int32_t, 32> words;
  };
  std::vector<Beginning> written_;
  bool brokenOff_ = false;  // the last commit failed, and so did undoing it
};

}  // namespace korvelt
