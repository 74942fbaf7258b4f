#include "Texts.h"

#include <sstream>
#include <utility>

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
  NamedTexts texts;
  for (const NamedLine& line : ReadNamedLines(LinesOf(files))) texts[line.name] = line.text;
  return texts;
}

// All English locales are offered. Another language is only offered once somebody has translated texts into it.
std::vector<OfferedLocale> OfferedLocales() {
  std::vector<OfferedLocale> locales;
  for (const std::string& line : Lines(ReadSource(textsFolder / "locales.txt"))) {
    const std::string locale = line.substr(0, line.find(':'));
    if (locale.empty()) continue;
    const bool isOffered = locale.starts_with("en") || !FilesOfLocale(locale).empty();
    if (isOffered) locales.push_back({locale, line});
  }
  return locales;
}

NamedTexts WithEnglishWhereMissing(NamedTexts translation, const NamedTexts& english) {
  std::erase_if(translation, [](const auto& entry) { return entry.second.empty(); });
  translation.insert(english.begin(), english.end());
  return translation;
}

void PackTextTables(PackagePart& part) {
  const NamedTexts english = ReadTerms(FilesOfLocale("en-GB"));
  std::string offered;
  for (const auto& [locale, line] : OfferedLocales()) {
    NamedTexts table = ReadTerms(FilesOfLocale(locale));
    table.emplace(cultureOfTexts, table.empty() ? "en-GB" : locale);
    const NamedTexts complete = WithEnglishWhereMissing(std::move(table), english);
    part.Add("text", "Core Localizations/" + locale, ".txt", TableText(complete));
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
