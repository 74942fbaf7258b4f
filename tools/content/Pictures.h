// Drawings and photographs go into the package as they are, and emoji as pictures of 192 pixels.
#pragma once

#include <map>

#include "Package.h"

void PackPictures(PackagePart& part);

// Those of the used pictures, each with the place that uses it, whose name says how to draw them.
void PackDrawnPictures(PackagePart& part, const std::map<std::string, std::string>& used);

// For a kind of content that has pictures of its own.
void AddEmojiPicture(PackagePart& part, const std::string& key, const std::string& emoji);
