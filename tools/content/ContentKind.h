// A new kind of content is one new file of the builder:
//
//   static void PackRiddles(PackagePart& part) {
//     part.Add("text", "Riddles", ".json", document);
//     part.AddClip("CEA/Riddles/12", "What has 4 legs?");
//     part.UsePicture("clock_7_20", line.Place());
//     part.AddSecondKey("picture", "Scrolling/clock_7_20", "clock_7_20");
//   }
//   CONTENT_KIND(PackRiddles, "riddles", "content/riddles")
//
// The name is that of its folder in the package. It is made again when a file below one of the listed paths changes.
#pragma once

#include "Package.h"

struct ContentKind {
  void (*pack)(PackagePart&);
  std::string name;
  SourceFiles paths;  // of folders or single files
  bool onlyChecks = false;

  SourceFiles Sources() const;
};

bool AddContentKind(ContentKind kind);
const std::vector<ContentKind>& ContentKinds();  // by name

#define CONTENT_KIND(pack, name, ...) \
  [[maybe_unused]] static const bool pack##IsAKind = AddContentKind({pack, name, {__VA_ARGS__}});
// It packs nothing. What it refuses is packaged all the same, so that a writer can play unfinished work.
#define CONTENT_CHECK(check, name, ...) \
  [[maybe_unused]] static const bool check##IsAKind = AddContentKind({check, name, {__VA_ARGS__}, true});
