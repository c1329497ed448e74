#include "platform/interrupt.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <pthread.h>
#include <signal.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <cstdio>
#include <string>
#include <thread>

using namespace korvelt;

// As in a pager that shows its first page while the user presses Ctrl-C.
TEST(Interrupt, LosesNoOutputThatWaitsForItsReader) {
  catchInterrupts();
  int ends[2];
  ASSERT_EQ(pipe(ends), 0);
  std::size_t got = 0;
  const pthread_t writer = pthread_self();
  const int room = fcntl(ends[0], F_GETPIPE_SZ);
  std::thread reader([&] {
    for (int waiting = 0; waiting < room; usleep(1000)) ioctl(ends[0], FIONREAD, &waiting);
    pthread_kill(writer, SIGINT);
    while (!interruptPending()) usleep(1000);
    char page[4096];
    for (ssize_t n; (n = read(ends[0], page, sizeof page)) > 0;) got += static_cast<std::size_t>(n);
  });
  const std::string line(100, 'x');
  constexpr std::size_t lines = 2000;  // more than a pipe holds
  std::FILE* output = fdopen(ends[1], "w");
  for (std::size_t i = 0; i < lines; ++i) EXPECT_GE(std::fputs(line.c_str(), output), 0);
  EXPECT_EQ(std::fclose(output), 0);
  reader.join();
  EXPECT_TRUE(interruptPending());
  EXPECT_EQ(got, lines * line.size());
}
