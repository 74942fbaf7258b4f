// The stand-in backend as a program, for trying the app out: ./backend [PORT]. It runs until it is ended.
#include <unistd.h>

#include <cstdio>
#include <cstdlib>

#include "support/StandInBackend.h"

int main(int argc, char** argv) {
  const int port = argc > 1 ? std::atoi(argv[1]) : 0;
  StandInBackend backend([](const std::string& fault) { std::fprintf(stderr, "Wrong request: %s\n", fault.c_str()); },
                         port);
  std::printf("%s\n", backend.Address().c_str());
  std::fflush(stdout);
  while (true) pause();
}
