// Everything that is read aloud, spoken by the machine.
//
// A text is spoken once, into a file named by what it says, however many clips say it. That takes minutes for a whole
// product, so a child's first days come first, and the app is opened meanwhile. A file stands there whole or not at
// all: whoever comes next goes on with what is missing.
#pragma once

#include <map>

#include "tools/content/Package.h"

using SpeechClips = std::map<std::string, std::string>;  // what each says, by its key

// Clips whose key begins with "CEA/" stand in that folder, which the app's data folder links. All others are in the
// catalogue. This lists them; none is spoken yet.
void PackSpeech(PackagePart& part, const SpeechClips& clips);

// What is missing in the folder of that part. These throw when a text can't be spoken, or the disk is full.
void SpeakFirstDays(const std::filesystem::path& folder, const std::string& product);  // "maths", "spell" …
void SpeakAll(const std::filesystem::path& folder, const std::string& firstProduct = "");
// For somebody who is waiting for it. By the last part of its key: "1001001_question".
void SpeakClip(const std::filesystem::path& folder, const std::string& name);
