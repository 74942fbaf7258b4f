// Checks how complete the translations are.
#pragma once

#include <string>
#include <vector>

#include "Texts.h"

// Returns the texts that every language needs. Leaves out each block whose heading ends with "(English only)", because
// only apps without other languages show its texts. Empty lines separate the blocks.
NamedTexts TextsForAllLanguages(const SourceFiles& english);

// Returns what the app shows in English because it isn't translated: terms, and hints of the times tables.
std::vector<std::string> UntranslatedTexts(const std::string& locale);

// Returns the terms whose translation has other markers (%s, %d2, <b>) than the English text.
std::vector<std::string> WrongMarkers(const NamedTexts& english, const NamedTexts& translation);
