// What people write and the app reads as text: the words of every language, word lists, documents, layout files.
#pragma once

#include <map>

#include "Package.h"

// "term = text" lines; # begins a comment.
using NamedTexts = std::map<std::string, std::string>;
NamedTexts ReadTerms(const SourceFiles& files);  // a term that stands twice is refused

void PackTextTables(PackagePart& part);  // what a language lacks comes from en-GB
void PackDocuments(PackagePart& part);   // word lists, settings, tuning documents, themes, concept pages
SourceFiles DocumentFiles();
void PackLayouts(PackagePart& part);

// Lines parted by CR LF, whatever the editor saved.
std::string WordList(const std::string& text);
