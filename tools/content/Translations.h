// How far the texts of another language than English go.
#pragma once

#include <string>
#include <vector>

#include "Texts.h"

// Those that every language needs: all but the texts below a heading that ends with "(English only)", up to the next
// empty line. Those are shown by the apps that speak English alone.
NamedTexts TextsForAllLanguages(const SourceFiles& english);

// What the app shows in English, since this language has no words for it: terms, and hints of the times tables.
std::vector<std::string> UntranslatedTexts(const std::string& locale);

// The terms whose markers (%s, %d2, <b>) are not those of the English text.
std::vector<std::string> WrongMarkers(const NamedTexts& english, const NamedTexts& translation);
