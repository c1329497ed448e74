// The run and the machine it runs on. What the system is asked for is asked once and stays the same
// for the whole run.
#pragma once

#include <string>
#include <string_view>

namespace korvelt {

// The login name, empty when the system gives none.
std::string UTUSER();

struct Installation {
  std::string name;       // a blank and the computer's name
  std::string processor;  // type number of the processor
  std::string system;     // operating system, such as "Linux 6.1 [0]"
  int cpuId = 0;          // positive, from a network adapter; without one the date as CCYYMMDD
};
const Installation& UTINST();

// True when the program runs as a batch job (/RUN-MODE=BATCH).
bool UTBTCH();

// The start of every scratch file's name in this run: folder, user and process. Callers add an
// extension.
std::string UTTMPN();

// The value of an environment variable, empty when it isn't set.
std::string UTGENV(std::string_view name);

int UTPID();

}  // namespace korvelt
