// Direct-access files by unit number: records of one length, read and written by their number
// (from 1), without marks between them.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "platform/disc_file.h"

namespace korvelt {

enum class RecordFileStatus { Old, New, Scratch, Unknown };
enum class CloseFile { Keep, Delete };
enum class Transfer { Read, Write };

inline constexpr int recordMissing = -3;  // UTRWDA: the file ends before this record

// Opens a file with records of this many 4-byte words. New keeps an existing file as NAME.bak.
[[nodiscard]] int UTOPDA(int unit, std::string_view prefix, std::string_view name,
                         std::string_view extension, RecordFileStatus status, int recordWords);

// Reads or writes one record from or into `words`, which may be shorter than the record.
[[nodiscard]] int UTRWDA(Transfer transfer, int unit, int record, std::span<std::int32_t> words);

[[nodiscard]] int UTCLDA(int unit, CloseFile close = CloseFile::Keep);

// The file behind an open unit, to lock or sync it; nullptr when the unit isn't open.
DiscFile* recordFile(int unit);

}  // namespace korvelt
