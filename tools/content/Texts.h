// What people write and the app reads as text: the words of every language, word lists, documents, layout files.
#pragma once

#include <map>

#include "Package.h"

// "term = text" lines; # begins a comment.
using TextTable = std::map<std::string, std::string>;
TextTable ReadTextTable(const std::string& text);

void PackTextTables(PackagePart& part);  // what a language lacks comes from en-GB
void PackDocuments(PackagePart& part);   // word lists, tuning documents, themes, concept pages
void PackLayouts(PackagePart& part);

// Lines parted by CR LF, whatever the editor saved.
std::string WordList(const std::string& text);
