// How events and value buffers travel over a connection of the process link.
//
// Everything stands behind a header of 40 bytes: a code, a number (32 bits each, little end first)
// and a text of at most 31 characters with zeros behind it. The receiver answers every header, and
// every block of data after it, with a header of its own: code 0 and the number of values that came
// (0 for a header), or code 1 when some are missing.
//
//   code       number   text   what follows
//   101..108   values   key    the values of a buffer entry of type code - 100; for texts a header
//                              109 and the characters of each
//   109        bytes           a text with its final zero
//   others     0               nothing: an event
#pragma once

#include <optional>
#include <ostream>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/process_link.h"
#include "base/value_buffers.h"

namespace korvelt {

struct PartnerHeader {
  int code = 0;
  int number = 0;
  std::string text;

  bool announcesEntry() const { return code > 100 && code <= 108; }
  int typeCode() const { return code - 100; }  // of the buffer entry that it announces
};

class PartnerChannel {
 public:
  // Everything that goes over the connection is noted on `trace`.
  PartnerChannel(Transport& transport, int connection, std::ostream& trace)
      : transport_(transport), connection_(connection), trace_(trace) {}

  // Both include the answer. False or nothing when the partner refuses or is gone.
  bool sendHeader(int code, int number = 0, std::string_view text = "");
  std::optional<PartnerHeader> receiveHeader();

  bool sendEntry(const BufferEntry& entry);

  // Receives the entry that the header announces into the selected value buffer.
  bool receiveEntry(const PartnerHeader& header);

 private:
  bool write(const PartnerHeader& header);
  bool read(PartnerHeader& header);
  bool isAnswered(std::size_t count);
  bool answer(bool complete, std::size_t count);
  void note(std::string_view direction, const std::string& what);

  template <typename T>
  bool sendValues(std::span<const T> values);
  template <typename T>
  bool receiveValues(int count, std::vector<T>& values);
  bool receiveText(std::string& text);

  Transport& transport_;
  int connection_;
  std::ostream& trace_;
};

}  // namespace korvelt
