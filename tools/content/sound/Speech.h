// Speaks everything that the app reads aloud.
//
// The same text is only spoken once, into a file named after its content, even if several clips say it. This takes
// minutes for a whole product, so the clips for a child's first days come first, and the app can be opened in the
// meantime. Files only appear once they're complete. After an interruption, the next run adds what is missing.
#pragma once

#include <map>

#include "tools/content/Package.h"

using SpeechClips = std::map<std::string, std::string>;  // what each clip says, by its key

// Lists the clips, but doesn't speak them yet. Clips whose key begins with "CEA/" go into that folder, which the app's
// data folder links to. All others go into the catalogue.
void PackSpeech(PackagePart& part, const SpeechClips& clips);

// Speak the missing clips in the speech part's folder. Throw if a clip can't be spoken, or if the disk is full.
void SpeakFirstDays(const std::filesystem::path& folder, const std::string& product);  // "maths", "spell" …
void SpeakAll(const std::filesystem::path& folder, const std::string& firstProduct = "");
// Speaks a clip that somebody is waiting for. The name is the last part of its key, such as "1001001_question".
void SpeakClip(const std::filesystem::path& folder, const std::string& name);
