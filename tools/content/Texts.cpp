#include "Texts.h"

#include <sstream>

#include "LineReader.h"
#include "core/content/Dictionaries.h"
#include "engine/objects/LayoutNames.h"
#include "localisation/TextTable.h"

namespace {

std::vector<std::string> Lines(const std::string& text) {
  std::vector<std::string> lines;
  std::istringstream stream(text);
  for (std::string line; std::getline(stream, line);) lines.push_back(Trimmed(line));
  return lines;
}

std::string TableText(const NamedTexts& table) {
  std::string text;
  for (auto& [term, words] : table) text += term + " = " + words + "\n";
  return text;
}

}  // namespace

static const std::filesystem::path textsFolder = "content/texts";

SourceFiles FilesOfLocale(const std::string& locale) {
  SourceFiles files = FilesBelow(textsFolder / locale, ".txt");
  const auto common = textsFolder / (locale + ".txt");
  if (std::filesystem::exists(common)) files.insert(files.begin(), common);
  return files;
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

      const size_t equals = line.find('=');
      if (equals == line.npos) stop("expected \"term = text\"");
      const std::string term = Trimmed(line.substr(0, equals));
      const std::string text = Trimmed(line.substr(equals + 1));
      const bool isNew = table.emplace(term, text).second;
      if (!isNew) stop(term + " already has a text");
    }
  }
  return table;
}

// All English locales are offered. Another language is only offered once somebody has translated texts into it.
std::vector<std::string> OfferedLocales() {
  std::vector<std::string> locales;
  for (const std::string& line : Lines(ReadSource(textsFolder / "locales.txt"))) {
    const std::string locale = LocaleOf(line);
    if (locale.empty()) continue;
    const bool isOffered = locale.starts_with("en") || !FilesOfLocale(locale).empty();
    if (isOffered) locales.push_back(line);
  }
  return locales;
}

void PackTextTables(PackagePart& part) {
  const NamedTexts english = ReadTerms(FilesOfLocale("en-GB"));
  std::string offered;
  for (const std::string& line : OfferedLocales()) {
    const std::string locale = LocaleOf(line);
    NamedTexts table = ReadTerms(FilesOfLocale(locale));
    table.emplace(cultureOfTexts, table.empty() ? "en-GB" : locale);
    table.insert(english.begin(), english.end());
    part.Add("text", "Core Localizations/" + locale, ".txt", TableText(table));
    offered += line + "\n";
  }
  part.Add("text", "locales", ".txt", offered);
}

std::string WordList(const std::string& text) {
  std::string list;
  for (const std::string& word : Lines(text))
    if (!word.empty()) list += word + Dictionaries::delimiter;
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
  for (const auto& [name, file] : LayoutFilesByName("src")) {
    std::string layout = ReadSource(file);
    part.Add(IsSceneLayout(layout) ? "scene" : "template", name, ".xml", layout);
  }
}
