// Shows all controls of the engine and of src/ui, for developers. Run it in the project's folder.
#include <cstdio>
#include <exception>

#include "app/App.h"

int main() try {
  StartApp({.dataFolder = Trials::MakeTemporaryDataFolder(),
            .layoutFolder = "src",
            .firstScene = "Gallery",
            .moreScenes = {{"Gallery", "gallery/Gallery"}}})
      ->Run();
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
