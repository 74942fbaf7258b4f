#include "SpellingWords.h"

#include <regex>

#include "tools/content/questions/QuestionLine.h"

namespace {

const std::string dictation = "typete";

// How plain words are asked: building them from their letters first, writing them alone later.
const char* const plainTypes[] = {"anat", "lcwc", "anat",   "anatwe", "lcwc", "typete", "anatwe", "anat",
                                  "type", "lcwc", "typete", "anatwe", "type", "lcwc",   "lcwc"};

// How the repeated words are asked. The last one also finds the level of a new child, so it must not be one to copy.
const char* const testTypes[] = {"lcwc", "type", "typete", "type", "typete"};

CurriculumQuestion StyleQuestion(const std::string& line) {
  auto rule = ReadQuestionLine(line);
  if (!rule) throw std::runtime_error(R"(expected "style CODE: word | a | b | c | d")");
  std::set<std::string> made;
  return MakeQuestions(*rule, {}, made).front();
}

// A word as it is first asked, and the sentence in which it is heard.
struct Word {
  CurriculumQuestion question;
  std::string sentence;
};

Word ReadWord(const std::string& line, size_t index) {
  static const std::regex change("(.+) \\+ ([a-z]+) = (.+)"), choice("(.+) \\((.+), (.+)\\)");
  static const std::regex built(R"(([^ :]+) \[(.+)\])");
  if (line.starts_with("style ")) return {StyleQuestion(line)};
  const char* plainType = plainTypes[index % std::size(plainTypes)];
  std::smatch found;
  // A sentence in brackets leaves the word its plain style; one behind a colon has it dictated.
  if (std::regex_match(line, found, built)) return {{.type = plainType, .question = found[1], .d = found[2]}, found[2]};
  size_t colon = line.find(": ");
  std::string word = line.substr(0, colon), sentence = colon == line.npos ? "" : line.substr(colon + 2);
  if (std::regex_match(word, found, change))
    return {{.type = "add", .question = found[1], .a = found[2].str() + "|" + found[3].str()}, sentence};
  if (std::regex_match(word, found, choice)) {
    std::string type = index % 2 == 0 ? "mc" : "mcpw";
    return {{.type = type, .question = found[1], .a = "mis|" + found[2].str() + "|" + found[3].str()}, sentence};
  }
  // Words that the test dictates are seen first.
  bool isDictatedLater = index % 3 == 2 && index / 3 < std::size(testTypes) && testTypes[index / 3] == dictation;
  if (!sentence.empty() && !isDictatedLater) return {{.type = dictation, .question = word, .d = sentence}, sentence};
  return {{.type = plainType, .question = word}, sentence};
}

// The same word once more, asked in another way.
CurriculumQuestion RepeatedQuestion(const Word& word, std::string type) {
  const CurriculumQuestion& first = word.question;
  if (type == first.type && type != dictation) type = type == "lcwc" ? "type" : "lcwc";
  return {.type = type,
          .question = SpelledWord(first),
          .d = type == dictation ? word.sentence : "",
          .hint = first.hint,
          .place = first.place};
}

}  // namespace

std::string SpelledWord(const CurriculumQuestion& question) {
  return question.type == "add" ? question.a.substr(question.a.find('|') + 1) : question.question;
}

std::vector<CurriculumQuestion> MakeSpellingQuestions(const std::vector<WordLine>& lines, const std::string& hint) {
  std::vector<Word> words;
  Problems problems;
  for (const WordLine& line : lines)
    problems.Try(line.place, [&] {
      CurriculumQuestion& question = words.emplace_back(ReadWord(line.text, words.size())).question;
      question.place = line.place;
      question.hint = line.hint.empty() ? hint : line.hint;
    });
  problems.ThrowIfAny();

  std::vector<CurriculumQuestion> questions;
  for (const Word& word : words) questions.push_back(word.question);
  for (size_t i = 2, test = 0; i < words.size() && test < std::size(testTypes); i += 3, ++test)
    questions.push_back(RepeatedQuestion(words[i], testTypes[test]));
  return questions;
}
