#include "Texts.h"

#include <sstream>

#include "engine/objects/LayoutNames.h"
#include "localisation/TextTable.h"

namespace {

std::string WithoutBlanks(std::string text) {
  text.erase(0, std::min(text.find_first_not_of(" \t\r"), text.size()));
  return text.erase(text.find_last_not_of(" \t\r") + 1);
}

std::vector<std::string> Lines(const std::string& text) {
  std::vector<std::string> lines;
  std::istringstream stream(text);
  for (std::string line; std::getline(stream, line);) lines.push_back(WithoutBlanks(line));
  return lines;
}

std::string TableText(const NamedTexts& table) {
  std::string text;
  for (auto& [term, words] : table) text += term + " = " + words + "\n";
  return text;
}

}  // namespace

// LOCALE.txt and every file of the folder LOCALE.
static NamedTexts ReadLocale(const std::filesystem::path& locale) {
  SourceFiles files = FilesBelow(locale, ".txt");
  if (auto common = locale.string() + ".txt"; std::filesystem::exists(common)) files.insert(files.begin(), common);
  return ReadTerms(files);
}

NamedTexts ReadTerms(const SourceFiles& files) {
  NamedTexts table;
  for (const std::filesystem::path& file : files) {
    int number = 0;
    for (const std::string& line : Lines(ReadSource(file))) {
      ++number;
      if (line.empty() || line.starts_with('#')) continue;
      auto stop = [&](const std::string& problem) {
        throw std::runtime_error(file.string() + ":" + std::to_string(number) + ": " + problem);
      };
      size_t equals = line.find('=');
      if (equals == line.npos) stop("a line reads: term = text");
      std::string term = WithoutBlanks(line.substr(0, equals));
      if (!table.emplace(term, WithoutBlanks(line.substr(equals + 1))).second) stop(term + " has a text already");
    }
  }
  return table;
}

void PackTextTables(PackagePart& part) {
  const std::filesystem::path folder = "content/texts";
  NamedTexts english = ReadLocale(folder / "en-GB");
  for (const std::string& locale : Lines(ReadSource(folder / "locales.txt"))) {
    if (locale.empty()) continue;
    NamedTexts table = ReadLocale(folder / locale);
    table.emplace(cultureOfTexts, table.empty() ? "en-GB" : locale);
    table.insert(english.begin(), english.end());
    part.Add("text", "Core Localizations/" + locale, ".txt", TableText(table));
  }
  part.Add("text", "locales", ".txt", ReadSource(folder / "locales.txt"));
}

std::string WordList(const std::string& text) {
  std::string list;
  for (const std::string& word : Lines(text))
    if (!word.empty()) list += word + "\r\n";
  return list;
}

SourceFiles DocumentFiles() {
  SourceFiles files;
  for (const char* folder : {"words", "settings", "tuning", "themes"})
    files = std::move(files) + FilesBelow(std::string("content/") + folder);
  return files;
}

void PackDocuments(PackagePart& part) {
  for (auto& file : DocumentFiles()) {
    bool isWordList = file.parent_path().filename() == "words";
    std::string text = ReadSource(file);
    part.Add("text", file.stem(), file.extension(), isWordList ? WordList(text) : text);
  }
}

void PackLayouts(PackagePart& part) {
  for (const auto& [name, file] : NameLayoutFiles("src")) {
    std::string layout = ReadSource(file);
    part.Add(IsSceneLayout(layout) ? "scene" : "template", name, ".xml", layout);
  }
}
