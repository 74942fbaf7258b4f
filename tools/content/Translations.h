// Checks how complete the translations are.
#pragma once

#include <string>
#include <vector>

#include "Texts.h"

// Returns the texts that every language needs. Leaves out those below a heading that ends with "(English only)", up to
// the next empty line, because only apps without other languages show them.
NamedTexts TextsForAllLanguages(const SourceFiles& english);

// Returns what the app shows in English because it isn't translated: terms, and hints of the times tables.
std::vector<std::string> UntranslatedTexts(const std::string& locale);

// Returns the terms whose translation has other markers (%s, %d2, <b>) than the English text.
std::vector<std::string> WrongMarkers(const NamedTexts& english, const NamedTexts& translation);
