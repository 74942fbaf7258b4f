// Packs the text files: the app's texts in every language, word lists, documents and layouts.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "Package.h"

// Texts by term, from lines such as "term = text". Comments start with "# ", as in all content files.
using NamedTexts = std::map<std::string, std::string>;
NamedTexts ReadTerms(const SourceFiles& files);  // throws if a term appears twice

// Returns LOCALE.txt and all files in the folder LOCALE.
SourceFiles FilesOfLocale(const std::string& locale);

struct OfferedLocale {
  std::string locale;
  std::string line;  // in locales.txt: "es-ES: tables" offers Spanish in that product only
};
// Returns the locales whose language has texts.
std::vector<OfferedLocale> OfferedLocales();

// Returns the translation, with the English text for each term that has none, or an empty one.
NamedTexts WithEnglishWhereMissing(NamedTexts translation, const NamedTexts& english);
void PackTextTables(PackagePart& part);  // missing translations come from en-GB
void PackDocuments(PackagePart& part);   // word lists, settings, tuning documents, themes
SourceFiles DocumentFiles();
void PackLayouts(PackagePart& part);

// Returns the lines that aren't empty. Each ends as the app expects, whatever the editor saved.
std::string WordList(const std::string& text);
