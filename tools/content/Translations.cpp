#include "Translations.h"

#include <fmt/ranges.h>

#include <algorithm>

#include "ContentKind.h"
#include "LineReader.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"

static constexpr char timesTables[] = "content/questions/tables.txt";

NamedTexts TextsForAllLanguages(const SourceFiles& english) {
  NamedTexts texts = ReadTerms(english);
  for (const auto& file : english) {
    for (const std::string& block : Chars::Split(ReadSource(file), "\n\n")) {
      const bool isEnglishOnly = block.contains("(English only)\n");
      if (!isEnglishOnly) continue;
      for (const NamedLine& line : ReadNamedLines(LinesOfText(block, file))) texts.erase(line.name);
    }
  }
  return texts;
}

// Times tables questions have no words, but their hints do. The app looks up a hint's translation by its English text.
static void AddHintsOfTimesTables(NamedTexts& texts) {
  constexpr std::string_view hintWord = "hint:";
  for (const std::string& line : Chars::Split(ReadSource(timesTables), "\n")) {
    const std::string text = Chars::Trim(line);
    if (text.starts_with(hintWord)) texts.emplace(Chars::Trim(text.substr(hintWord.size())), text);
  }
}

std::vector<std::string> UntranslatedTexts(const std::string& locale) {
  NamedTexts wanted = TextsForAllLanguages(FilesOfLocale("en-GB"));
  AddHintsOfTimesTables(wanted);
  const NamedTexts translation = ReadTerms(FilesOfLocale(locale));
  std::vector<std::string> missing;
  for (const auto& [term, text] : wanted) {
    const auto found = translation.find(term);
    const bool isTranslated = found != translation.end() && !found->second.empty();
    if (!isTranslated) missing.push_back(term);
  }
  return missing;
}

// Returns the sorted markers. If the text has several lines, the app shows one of them. Each marker then counts once,
// because a language can have any number of lines.
static std::vector<std::string> MarkersOf(const std::string& text) {
  static const Pattern marker("%(?:[1-9][sd]?|[a-z][1-9]?)|</?[a-z]+[^>]*>");
  std::vector<std::string> markers;
  for (const Pattern::Match& match : marker.FindAll(text)) markers.push_back(match.text);
  std::ranges::sort(markers);
  if (text.contains("\\n")) markers.erase(std::ranges::unique(markers).begin(), markers.end());
  return markers;
}

std::vector<std::string> WrongMarkers(const NamedTexts& english, const NamedTexts& translation) {
  std::vector<std::string> wrong;
  for (const auto& [term, text] : translation) {
    const auto original = english.find(term);
    if (original == english.end()) continue;
    if (MarkersOf(original->second) != MarkersOf(text)) wrong.push_back(term);
  }
  return wrong;
}

// Missing translations only give a warning, so that anyone can add English texts. The tests insist on all of them.
static void WarnOfUntranslatedTexts(const std::string& locale) {
  if (locale.starts_with("en")) return;
  const std::vector<std::string> missing = UntranslatedTexts(locale);
  if (!missing.empty()) fmt::print(stderr, "Not translated into {} yet: {}\n", locale, fmt::join(missing, ", "));
}

static void CheckTranslations(PackagePart&) {
  const NamedTexts english = ReadTerms(FilesOfLocale("en-GB"));
  std::string problems;
  for (const auto& [locale, line] : OfferedLocales()) {
    for (const std::string& term : WrongMarkers(english, ReadTerms(FilesOfLocale(locale))))
      problems += fmt::format("\n{}: {} must have the same markers as its English text", locale, term);
    WarnOfUntranslatedTexts(locale);
  }
  if (!problems.empty()) throw std::runtime_error(problems.substr(1));
}
CONTENT_CHECK(CheckTranslations, "translations", "content/texts", timesTables)
