// An invisible X display, for programs that need one. It ends with this object, or with the tests.
//
//   const Display display({"-screen", "0", "880x500x24"});  // options of Xvfb
//   setenv("DISPLAY", display.name.c_str(), 1);
#pragma once

#include <string>
#include <vector>

// `output` is a file descriptor; -1 discards the output.
int StartProgram(std::vector<std::string> words, int output = -1);
void EndProgram(int process);

class Display {
 public:
  explicit Display(std::vector<std::string> options);
  ~Display() { EndProgram(process); }
  Display(const Display&) = delete;

  std::string name;

 private:
  int process;
};
