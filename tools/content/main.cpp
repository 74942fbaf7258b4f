// content-builder OUT [--no-speech]
//
// Makes the packaged catalogue from content/ and the layout files in src/. Run it in the project's folder. What has not
// changed since the last time stays as it is.
#include <cstdio>
#include <string_view>

#include "Badges.h"
#include "Databases.h"
#include "DigitSamples.h"
#include "Fonts.h"
#include "Package.h"
#include "Pictures.h"
#include "Sounds.h"
#include "Speech.h"
#include "Texts.h"

static void BuildContent(const std::filesystem::path& folder, bool withSpeech) {
  Package package(folder);
  SourceFiles questions = FilesBelow("content/questions");
  package.Make("texts", FilesBelow("content/texts"), PackTextTables);
  package.Make("documents", DocumentFiles(), PackDocuments);
  package.Make("badges", {"content/badges.txt"}, PackBadges);
  package.Make("digits", {}, PackDigitSamples);
  package.Make("layouts", FilesBelow("src", ".xml"), PackLayouts);
  package.Make("fonts", {}, PackFonts);
  package.Make("sounds", FilesBelow("content/sounds"), PackSounds);
  package.Make("pictures", FilesBelow("content/pictures") + questions, PackPictures);
  package.Make("databases", questions, PackDatabases);
  if (withSpeech) package.Make("speech", FilesBelow("content/speech") + questions, PackSpeech);
  else package.LeaveAsItIs("speech");
  package.WriteIndex();
}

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
