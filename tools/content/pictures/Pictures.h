// Drawings and photographs go into the package as they are, and emoji as pictures of 192 pixels.
#pragma once

#include <map>

#include "tools/content/Package.h"

// Throws for a name that stands twice. What stands below "questions" is found by its bare name.
void AddPictures(PackagePart& part, const std::filesystem::path& folder);

// Those of the used pictures, each with the place that uses it, whose name says how to draw them.
void PackDrawnPictures(PackagePart& part, const std::map<std::string, std::string>& used);

// For a kind of content that has pictures of its own.
void AddEmojiPicture(PackagePart& part, const std::string& key, const std::string& emoji);
