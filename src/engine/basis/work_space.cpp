#include "engine/basis/work_space.h"

#include "base/messages.h"

namespace korvelt {
namespace {

template <class T>
Status resize(std::vector<T>& values, std::int64_t length, std::string_view purpose) {
  if (length >= 0 && length <= mostValues) {
    values.assign(static_cast<std::size_t>(length), T{});
    return Status::Ok;
  }
  say(Level::SevereError, "Not enough space for", length, purpose);
  return Status::Error;
}

}  // namespace

Status makeRoom(std::vector<double>& values, std::int64_t length, std::string_view purpose) {
  return resize(values, length, purpose);
}
Status makeRoom(std::vector<int>& values, std::int64_t length, std::string_view purpose) {
  return resize(values, length, purpose);
}

}  // namespace korvelt
