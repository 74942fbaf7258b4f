// kelvra [--product maths] [--dev] [--data DIR] [--layouts DIR] [--scene NAME] [--size 1280x727]
#include <cstdio>
#include <exception>

#include "app/App.h"
#include "driver/Arguments.h"

int main(int count, char** words) {
  try {
    AppOptions options = ReadAppOptions(Arguments(count, words));
    StartApp(options)->Run();
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
