// For tests: a process link over a socket.
#pragma once

#include <sys/socket.h>
#include <unistd.h>

#include "base/process_link.h"

namespace korvelt {

class Socket : public Transport {
 public:
  explicit Socket(int descriptor) : descriptor_(descriptor) {}
  int connect(const Partner&) override { return descriptor_; }
  std::size_t send(int, std::span<const char> bytes) override {
    return static_cast<std::size_t>(::send(descriptor_, bytes.data(), bytes.size(), MSG_NOSIGNAL));
  }
  std::size_t receive(int, std::span<char> bytes) override {
    const auto got = ::recv(descriptor_, bytes.data(), bytes.size(), MSG_WAITALL);
    return got > 0 ? static_cast<std::size_t>(got) : 0;
  }
  bool close(int) override { return ::close(descriptor_) == 0; }

 private:
  int descriptor_;
};

}  // namespace korvelt
