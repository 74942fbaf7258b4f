// The sounds of letters: in a text, /s/, /sh/ or /igh/ is shown as its letters and said as their sound.
#pragma once

#include <string>

// With each mark replaced; "$1" stands for its letters. Throws for a sound that the voice doesn't have.
std::string ReplaceSoundMarks(const std::string& text, const std::string& replacement);
bool HasSoundMark(const std::string& text);
