// content-builder OUT [--no-speech | --speech-of PRODUCT]
//
// Makes the packaged catalogue from content/ and the layout files in src/. Run it in the project's folder. What has not
// changed since the last time stays as it is.
#include <cstdio>
#include <exception>
#include <string_view>

#include "BuildContent.h"

int main(int count, char** arguments) {
  std::string_view option = count > 2 ? arguments[2] : "";
  bool withSpeech = option != "--no-speech", ofOneProduct = option == "--speech-of";
  if (count != (ofOneProduct ? 4 : withSpeech ? 2 : 3)) {
    std::fprintf(stderr, "usage: content-builder OUT [--no-speech | --speech-of PRODUCT]\n");
    return 2;
  }
  try {
    BuildContent(arguments[1], withSpeech, ofOneProduct ? arguments[3] : "");
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "%s\n", problem.what());
    return 1;
  }
}
