#include "SpellingWords.h"

#include <regex>
#include <string_view>

#include "tools/content/questions/QuestionLine.h"

namespace {

// Question styles for writing a word.
const std::string dictation = "typete";          // the child only hears the word
const std::string lookCoverWriteCheck = "lcwc";  // the word is covered before the child types it

// Question styles for plain words. Children first build words from their letters, and later write them on their own.
const char* const plainTypes[] = {"anat", "lcwc", "anat",   "anatwe", "lcwc", "anat", "anatwe", "anat",
                                  "type", "lcwc", "typete", "anatwe", "type", "lcwc", "lcwc"};

// Every third word is asked again at the end, as the test.
bool IsInTest(size_t wordIndex) {
  constexpr size_t wordsPerConcept = 15;
  return wordIndex % 3 == 2 && wordIndex < wordsPerConcept;
}

// The test shows its first two words before the child writes them. Two right words are enough to go on, so nobody gets
// stuck at a test.
bool IsDictatedInTest(size_t wordIndex) { return wordIndex >= 6; }

CurriculumQuestion StyleQuestion(const std::string& line) {
  auto rule = ReadQuestionLine(line);
  if (!rule) throw std::runtime_error(R"(expected "style CODE: word | a | b | c | d")");
  std::set<std::string> made;
  return MakeQuestions(*rule, {}, made).front();
}

// The first question about a word, and a sentence that contains the word.
struct Word {
  CurriculumQuestion question;
  std::string sentence;
};

// Reads the forms that are listed in the header.
Word ReadWord(const std::string& line, size_t index) {
  static const std::regex inBrackets(R"(([^ :]+) \[(.+)\])");    // hat [I wear a hat.]
  static const std::regex change(R"((.+) \+ ([a-z]+) = (.+))");  // jump + ed = jumped
  static const std::regex choice(R"((.+) \((.+), (.+)\))");      // cat (kat, cet)
  if (line.starts_with("style ")) return {StyleQuestion(line)};

  const char* const plainType = plainTypes[index % std::size(plainTypes)];
  std::smatch found;
  if (std::regex_match(line, found, inBrackets))
    return {{.type = plainType, .question = found[1], .d = found[2]}, found[2]};

  // All other forms can have a sentence after a colon. A plain word is then dictated.
  const size_t colon = line.find(": ");
  const std::string word = line.substr(0, colon);
  const std::string sentence = colon == line.npos ? "" : line.substr(colon + 2);
  if (std::regex_match(word, found, change))
    return {{.type = "add", .question = found[1], .a = found[2].str() + "|" + found[3].str()}, sentence};  // ed|jumped
  if (std::regex_match(word, found, choice)) {
    std::string type = index % 2 == 0 ? "mc" : "mcpw";
    return {{.type = type, .question = found[1], .a = "mis|" + found[2].str() + "|" + found[3].str()}, sentence};
  }

  // The child should see the word before the test dictates it.
  const bool isBuilt = std::string_view(plainType).starts_with("anat");
  if (IsInTest(index)) return {{.type = isBuilt ? lookCoverWriteCheck : plainType, .question = word}, sentence};
  if (!sentence.empty()) return {{.type = dictation, .question = word, .d = sentence}, sentence};
  return {{.type = plainType, .question = word}, sentence};
}

CurriculumQuestion TestQuestion(const Word& word, bool isDictated) {
  const CurriculumQuestion& first = word.question;
  return {.type = isDictated ? dictation : lookCoverWriteCheck,
          .question = SpelledWord(first),
          .d = isDictated ? word.sentence : "",  // otherwise, the child could copy the word from its sentence
          .hint = first.hint,
          .place = first.place};
}

}  // namespace

std::string SpelledWord(const CurriculumQuestion& question) {
  const bool isChanged = question.type == "add";  // `a` is then "ed|jumped"
  return isChanged ? question.a.substr(question.a.find('|') + 1) : question.question;
}

std::vector<CurriculumQuestion> MakeSpellingQuestions(const std::vector<WordLine>& lines, const std::string& hint) {
  std::vector<Word> words;
  Problems problems;
  for (const WordLine& line : lines) {
    problems.Try(line.place, [&] {
      Word word = ReadWord(line.text, words.size());
      word.question.place = line.place;
      word.question.hint = line.hint.empty() ? hint : line.hint;
      words.push_back(word);
    });
  }
  problems.ThrowIfAny();

  std::vector<CurriculumQuestion> questions;
  for (const Word& word : words) questions.push_back(word.question);
  for (size_t i = 0; i < words.size(); ++i) {
    if (IsInTest(i)) questions.push_back(TestQuestion(words[i], IsDictatedInTest(i)));
  }
  return questions;
}
