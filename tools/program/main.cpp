// kelvra [--product maths] [--dev] [--data DIR] [--layouts DIR] [--scene NAME] [--size 1280x727]
#include <cstdio>
#include <exception>

#include "app/App.h"
#include "driver/Arguments.h"

// Every product is a program of its own: "kelvraenglish" opens english.
static std::string ProductOfProgram(const std::string& file) {
  const std::string name = file.substr(file.rfind('/') + 1);
  return name.starts_with("kelvra") && name != "kelvra" ? name.substr(6) : "maths";
}

int main(int count, char** words) {
  try {
    Arguments arguments(count, words);
    AppOptions options = ReadAppOptions(arguments);
    options.product = arguments.Get("product", ProductOfProgram(words[0]));
    // Any other scene would be opened as the first child of this device, who has not signed in.
    if (!options.development && options.firstScene != "Splash" && options.firstScene != "Gallery")
      throw std::runtime_error("--scene is for development builds only.");
    StartApp(options)->Run();
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
