#include "LessonWords.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/values/Pattern.h"

namespace lessons {

namespace {

// Returns the example whose word has the most first letters in common with the unknown one.
std::string NearestExample(const std::map<std::string, std::string>& examples, const std::string& word) {
  if (examples.empty()) return "";
  const auto commonLetters = [&](const auto& example) {
    return std::ranges::mismatch(example.first, word).in2 - word.begin();
  };
  return std::ranges::max_element(examples, {}, commonLetters)->second;
}

}  // namespace

void WordLine::NeedFields(size_t least, size_t most) const {
  if (fields.size() < least || fields.size() > most) {
    std::string wanted = least == most ? std::to_string(least) : fmt::format("{} to {}", least, most);
    throw std::runtime_error(
        fmt::format("\"{}\" needs {} parts separated by bars, not {}", word, wanted, fields.size()));
  }
  if (std::ranges::count(fields, "")) throw std::runtime_error("a part is empty");
}

std::string WordExamples::Add(const std::string& example) {
  std::string word = example.substr(0, example.find(':'));
  byWord[word] = example;
  return word;
}

WordLine WordExamples::Cut(const LessonLine& line) const {
  static const Pattern task(R"(^([A-Za-z]+(?: [A-Za-z]+){0,2}) ?: ?(.*)$)");
  const auto isKnown = [&](const std::string& word, bool withColon) {
    return byWord.contains(word) && byWord.at(word).contains(':') == withColon;
  };
  const std::string wholeInSmallLetters = SmallLetters(line.whole);
  if (isKnown(wholeInSmallLetters, /*withColon=*/false)) return {line, wholeInSmallLetters};

  const WordLine textLine{line, "", line.whole, {line.whole}};
  const auto found = task.Find(line.whole);
  if (!found) return textLine;
  const std::string written = (*found)[1];
  const std::string text = (*found)[2];
  const std::string word = SmallLetters(written);
  if (isKnown(word, /*withColon=*/true)) return {line, word, text, SplitAt(text)};

  // If it begins with a capital and has no bars, it's a sentence, such as "Remember: ten ones make a ten."
  const bool isSentence = word != written && !line.whole.contains('|');
  if (isSentence) return textLine;
  line.place.Fail(fmt::format("a line can't begin with \"{}:\"", word), NearestExample(byWord, word));
}

void WordExamples::At(const WordLine& line, const std::function<void()>& work) const {
  try {
    work();
  } catch (const ContentError&) {
    throw;
  } catch (const std::exception& problem) {
    const std::string example = line.word.empty() ? "An *array* is a set of equal rows." : byWord.at(line.word);
    line.place.Fail(problem.what(), example);
  }
}

}  // namespace lessons
