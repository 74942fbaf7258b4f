// Everything that is read aloud, spoken by the machine.
#pragma once

#include <map>

#include "tools/content/Package.h"

using SpeechClips = std::map<std::string, std::string>;  // what each says, by its key

// Clips whose key begins with "CEA/" stand in that folder, which the app's data folder links. All others are in the
// catalogue. This lists them; none is spoken yet.
void PackSpeech(PackagePart& part, const SpeechClips& clips);

// Into the folder of that part. With a product, such as "spell", the clips of the other products are left for later.
void SpeakMissingClips(const std::filesystem::path& folder, const SpeechClips& clips, const std::string& product);
