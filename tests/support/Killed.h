// Runs work in a process of its own and kills that process in the middle of it.
#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

// `work` should go on until it is killed.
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
