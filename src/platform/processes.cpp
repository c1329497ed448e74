#include "platform/processes.h"

#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <vector>

namespace korvelt {
namespace {

// What the caller does not wait for must still be taken off the system's list when it has ended.
std::vector<pid_t> unattended;

void collectEnded() {
  std::erase_if(unattended, [](pid_t process) { return waitpid(process, nullptr, WNOHANG) != 0; });
}

// Ctrl-C at the terminal goes to the waiting program too; it is meant for the one that runs.
class IgnoreInterrupts {
 public:
  IgnoreInterrupts() {
    struct sigaction ignore = {};
    ignore.sa_handler = SIG_IGN;
    sigaction(SIGINT, &ignore, &interrupt_);
    sigaction(SIGQUIT, &ignore, &quit_);
  }
  ~IgnoreInterrupts() {
    sigaction(SIGINT, &interrupt_, nullptr);
    sigaction(SIGQUIT, &quit_, nullptr);
  }

 private:
  struct sigaction interrupt_, quit_;
};

bool start(std::span<const std::string> arguments, Wait wait, pid_t& process) {
  std::vector<char*> argv;
  for (const std::string& argument : arguments) argv.push_back(const_cast<char*>(argument.c_str()));
  argv.push_back(nullptr);

  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  sigset_t signals;
  sigemptyset(&signals);
  posix_spawnattr_setsigmask(&attributes, &signals);
  for (int signal : {SIGINT, SIGQUIT, SIGPIPE, SIGXFSZ}) sigaddset(&signals, signal);
  posix_spawnattr_setsigdefault(&attributes, &signals);
  short flags = POSIX_SPAWN_SETSIGDEF | POSIX_SPAWN_SETSIGMASK;
  // A group of its own: a later Ctrl-C in this program does not end it.
  if (wait == Wait::No) flags |= POSIX_SPAWN_SETPGROUP;
  posix_spawnattr_setflags(&attributes, flags);

  int error = posix_spawnp(&process, argv[0], nullptr, &attributes, argv.data(), environ);
  posix_spawnattr_destroy(&attributes);
  return error == 0;
}

}  // namespace

RunResult run(std::span<const std::string> arguments, Wait wait) {
  collectEnded();
  if (arguments.empty()) return {};
  std::fflush(stdout);  // what was printed before comes before what the program prints
  pid_t process = 0;
  if (wait == Wait::No) {
    if (!start(arguments, wait, process)) return {};
    unattended.push_back(process);
    return {.started = true};
  }
  IgnoreInterrupts whileItRuns;
  if (!start(arguments, wait, process)) return {};
  int status = 0;
  while (waitpid(process, &status, 0) < 0 && errno == EINTR) {
  }
  return {.started = true,
          .exitCode = WIFSIGNALED(status) ? 128 + WTERMSIG(status) : WEXITSTATUS(status)};
}

}  // namespace korvelt
