#pragma once

#include "Package.h"

// Finishes a package after all kinds of content have been added: draws the pictures that they use, and writes the
// index. The text "ClipKeys" lists the keys of all clips, one per line. With speech, also lists the clips to speak.
void FinishPackage(Package& package, bool withSpeech);

// Builds the whole catalogue from content/, the layout files in src/ and the installed fonts. Returns the problems that
// the checks found. In spite of them, the catalogue is complete, but no new speech is added.
std::string BuildContent(const std::filesystem::path& folder, bool withSpeech);
