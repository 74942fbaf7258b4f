// content-builder OUT [--no-speech]
//
// Makes the packaged catalogue from content/ and the layout files in src/. Run it in the project's folder. What has not
// changed since the last time stays as it is.
#include <cstdio>
#include <exception>
#include <string_view>

#include "BuildContent.h"

int main(int count, char** arguments) {
  bool withSpeech = count < 3 || arguments[2] != std::string_view("--no-speech");
  if (count < 2 || count > 3 || (count == 3 && withSpeech)) {
    std::fprintf(stderr, "usage: content-builder OUT [--no-speech]\n");
    return 2;
  }
  try {
    BuildContent(arguments[1], withSpeech);
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "%s\n", problem.what());
    return 1;
  }
}
