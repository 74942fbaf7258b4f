#include "BuildContent.h"

#include "ContentKind.h"
#include "DigitSamples.h"
#include "Fonts.h"
#include "Texts.h"
#include "curriculum/Databases.h"
#include "pictures/Pictures.h"
#include "sound/Sounds.h"
#include "sound/Speech.h"

static void PackClipKeys(PackagePart& part, const SpeechClips& clips) {
  std::string keys;
  for (auto& [key, spoken] : clips) keys += key + "\n";
  part.Add("text", "ClipKeys", ".txt", keys);
}

void FinishPackage(Package& package, bool withSpeech) {
  const Wishes& wishes = package.AllWishes();
  SourceFiles wishFiles = package.WishFiles();
  package.Make("drawn", wishFiles, [&](PackagePart& part) { PackDrawnPictures(part, wishes.pictures); });
  package.Make("clipKeys", wishFiles, [&](PackagePart& part) { PackClipKeys(part, wishes.clips); });
  if (withSpeech) {
    package.Make("speech", wishFiles + FilesBelow("content/speech") + SourceFiles{"src/localisation/Voices.h"},
                 [&](PackagePart& part) { PackSpeech(part, wishes.clips); });
  } else {
    package.AddMadePart("speech");
  }
  package.WriteIndex();
}

std::string BuildContent(const std::filesystem::path& folder, bool withSpeech) {
  Package package(folder);
  package.Make("texts", FilesBelow("content/texts") + SourceFiles{"src/localisation/TextTable.h"}, PackTextTables);
  package.Make("documents", DocumentFiles() + SourceFiles{"src/core/content/Dictionaries.h"}, PackDocuments);
  package.Make("digits", {}, PackDigitSamples);
  package.Make("layouts", FilesBelow("src", ".xml"), PackLayouts);
  package.Make("fonts", {}, PackFonts);
  package.Make("sounds", FilesBelow("content/sounds"), PackSounds);
  package.Make("databases", FilesBelow("content/questions") + FilesBelow("src/data/records"), PackDatabases);

  std::string refused;
  for (const ContentKind& kind : ContentKinds()) {
    try {
      package.Make(kind.name, kind.Sources(), kind.pack);
    } catch (const std::exception& problem) {
      if (!kind.onlyChecks) throw;
      refused += problem.what() + std::string("\n");
    }
  }

  // If a check has refused something, ./run won't start, so nobody would hear new speech.
  const bool canBeHeard = refused.empty();
  FinishPackage(package, withSpeech && canBeHeard);
  return refused;
}
