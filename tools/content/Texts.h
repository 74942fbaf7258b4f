// What people write and the app reads as text: the words of every language, word lists, documents, layout files.
#pragma once

#include <map>

#include "Package.h"

// "term = text" lines; # begins a comment.
using NamedTexts = std::map<std::string, std::string>;
NamedTexts ReadTerms(const SourceFiles& files);  // a term that stands twice is refused

// LOCALE.txt and every file of the folder LOCALE.
SourceFiles FilesOfLocale(const std::string& locale);
// The lines of locales.txt whose language has texts: "es-ES: tables" is for that product alone.
std::vector<std::string> OfferedLocales();
inline std::string LocaleOf(const std::string& line) { return line.substr(0, line.find(':')); }

void PackTextTables(PackagePart& part);  // what a language lacks comes from en-GB
void PackDocuments(PackagePart& part);   // word lists, settings, tuning documents, themes, concept pages
SourceFiles DocumentFiles();
void PackLayouts(PackagePart& part);

// Lines parted by CR LF, whatever the editor saved.
std::string WordList(const std::string& text);
