// To add a kind of content, add a file like this to the builder:
//
//   static void PackRiddles(PackagePart& part) {
//     part.Add("text", "Riddles", ".json", document);
//     part.AddClip("CEA/Riddles/12", "What has 4 legs?");
//     part.UsePicture("clock_7_20", line.Place());
//     part.AddSecondKey("picture", "Scrolling/clock_7_20", "clock_7_20");
//   }
//   CONTENT_KIND(PackRiddles, "riddles", "content/riddles")
//
// "riddles" is its folder in the package. It's rebuilt when a file below one of the listed paths changes. So also list
// the headers in src that decide what is packed, such as those with the names of clips or the sizes of pages.
#pragma once

#include "Package.h"

struct ContentKind {
  void (*pack)(PackagePart&);
  std::string name;
  SourceFiles paths;  // folders or single files
  bool onlyChecks = false;

  SourceFiles Sources() const;
};

bool AddContentKind(ContentKind kind);
const std::vector<ContentKind>& ContentKinds();  // sorted by name

#define CONTENT_KIND(pack, name, ...) \
  [[maybe_unused]] static const bool pack##IsAKind = AddContentKind({pack, name, {__VA_ARGS__}});
// Registers a function that only checks content. Whatever fails the check is packaged all the same, so that writers can
// try out unfinished work.
#define CONTENT_CHECK(check, name, ...) \
  [[maybe_unused]] static const bool check##IsAKind = AddContentKind({check, name, {__VA_ARGS__}, true});
