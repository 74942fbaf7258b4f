// Runs work in a separate process and kills that process while it's still working.
#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

// `work` should run until it's killed.
template <class Work>
void RunAndKill(int afterMicroseconds, Work work) {
  pid_t child = fork();
  if (child == 0) {
    work();
    _exit(0);
  }
  usleep(afterMicroseconds);
  kill(child, SIGKILL);
  waitpid(child, nullptr, 0);
}
