// For tests: a process link over a socket, and a partner at its other end.
#pragma once

#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>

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

inline void openLink(Transport& transport, std::string_view partner) {
  HlvUseTransport(&transport);
  HlvSet(partner);
  HlvSetInt("NET-ADDRESS", 1);
  HlvOpen();
}

struct PartnerProcess {
  pid_t process;
  Socket socket;

  // Waits for its end.
  int exitStatus() const {
    int status = -1;
    ::waitpid(process, &status, 0);
    return status;
  }
};

// Runs `partner` in a process of its own; the two sockets are connected.
inline PartnerProcess startPartner(void (*partner)(Socket&)) {
  int ends[2];
  if (::socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0) throw std::runtime_error("no socket");
  const pid_t process = ::fork();
  if (process == 0) {
    ::close(ends[0]);
    Socket socket(ends[1]);
    partner(socket);
    ::_exit(0);
  }
  ::close(ends[1]);
  return {process, Socket(ends[0])};
}

}  // namespace korvelt
