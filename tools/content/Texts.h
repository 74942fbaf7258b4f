// Packs the text files: the app's texts in every language, word lists, documents and layouts.
#pragma once

#include <map>

#include "Package.h"

// Texts by term, from lines such as "term = text". Lines that start with # are comments.
using NamedTexts = std::map<std::string, std::string>;
NamedTexts ReadTerms(const SourceFiles& files);  // throws if a term appears twice

// Returns LOCALE.txt and all files in the folder LOCALE.
SourceFiles FilesOfLocale(const std::string& locale);
// Returns the lines of locales.txt whose language has texts. "es-ES: tables" offers Spanish in that product only.
std::vector<std::string> OfferedLocales();
inline std::string LocaleOf(const std::string& line) { return line.substr(0, line.find(':')); }

void PackTextTables(PackagePart& part);  // missing translations come from en-GB
void PackDocuments(PackagePart& part);   // word lists, settings, tuning documents, themes
SourceFiles DocumentFiles();
void PackLayouts(PackagePart& part);

// Returns the lines that aren't empty. Each ends as the app expects, whatever the editor saved.
std::string WordList(const std::string& text);
