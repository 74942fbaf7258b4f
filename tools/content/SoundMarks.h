// Marks for the sounds of letters: /sh/ in a text is shown as "sh", but the voice says the sound, not the two letters.
#pragma once

#include <string>

// Replaces each mark. "$1" in `replacement` stands for its letters. Throws if the voice doesn't have the sound.
std::string ReplaceSoundMarks(const std::string& text, const std::string& replacement);
bool HasSoundMark(const std::string& text);
