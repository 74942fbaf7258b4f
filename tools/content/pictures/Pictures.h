// Packs drawings and photographs as they are, and emoji as pictures that are 192 pixels high.
#pragma once

#include <map>

#include "tools/content/Package.h"

// Throws if two pictures have the same name. Those in "questions" are found by their file name, without a path.
void AddPictures(PackagePart& part, const std::filesystem::path& folder);

// Draws the pictures whose name says how. `used` lists all pictures that are used, each with a place that uses it.
void PackDrawnPictures(PackagePart& part, const std::map<std::string, std::string>& used);

// Adds a picture of one or more emoji, for kinds of content such as badges.
void AddEmojiPicture(PackagePart& part, const std::string& key, const std::string& emoji);
