#include "support/browser/Display.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>

int StartProgram(std::vector<std::string> words, int output) {
  words.insert(words.begin(), {"setpriv", "--pdeathsig", "KILL"});
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);

  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addopen(&files, 1, "/dev/null", O_WRONLY, 0);
  posix_spawn_file_actions_addopen(&files, 2, "/dev/null", O_WRONLY, 0);
  if (output >= 0) posix_spawn_file_actions_adddup2(&files, output, 1);

  int process = 0;
  posix_spawnp(&process, arguments[0], &files, nullptr, arguments.data(), environ);
  posix_spawn_file_actions_destroy(&files);
  return process;
}

void EndProgram(int process) {
  kill(process, SIGTERM);
  waitpid(process, nullptr, 0);
}

// Reads up to the end of the first line.
static std::string ReadLine(int pipe) {
  std::string line;
  char character;
  while (read(pipe, &character, 1) == 1 && character != '\n') line += character;
  return line;
}

// Xvfb chooses a free display, and writes its number to standard output.
Display::Display(std::vector<std::string> options) {
  int output[2];
  if (pipe2(output, O_CLOEXEC) != 0) throw std::runtime_error("no pipe to Xvfb");
  options.insert(options.begin(), {"Xvfb", "-displayfd", "1", "-nolisten", "tcp", "-noreset"});
  process = StartProgram(options, output[1]);
  close(output[1]);

  const std::string number = ReadLine(output[0]);
  close(output[0]);
  if (number.empty()) throw std::runtime_error("no display: is the package xvfb installed?");
  name = ":" + number;
}
