// A sound mark is one or more letters between slashes, such as /sh/. The app shows the letters, but the voice says
// their sound instead of spelling them out.
#pragma once

#include <string>

// Replaces each sound mark. "$1" in `replacement` stands for the letters between the slashes. Throws if the voice
// doesn't have the sound.
std::string ReplaceSoundMarks(const std::string& text, const std::string& replacement);
bool HasSoundMark(const std::string& text);
