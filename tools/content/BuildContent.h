#pragma once

#include "Package.h"

// Ends a package whose kinds of content are made: draws and lists what they have asked for, and writes the index. The
// text "ClipKeys" names every clip, one a line. With speech, the clips are listed too, for Speech.h to speak them.
void FinishPackage(Package& package, bool withSpeech);

// The whole catalogue, from content/ and the layout files in src/. Gives what the checks refuse: then it is there all
// the same, but without new speech.
std::string BuildContent(const std::filesystem::path& folder, bool withSpeech);
