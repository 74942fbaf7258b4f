#include "SpellingWords.h"

#include <regex>

#include "questions/QuestionLine.h"

namespace {

// How plain words are asked: building them from their letters first, writing them alone later.
const char* const plainTypes[] = {"anat", "lcwc", "anat",   "anatwe", "lcwc", "typete", "anatwe", "anat",
                                  "type", "lcwc", "typete", "anatwe", "type", "lcwc",   "typete"};

// How the repeated words are asked. The last one also finds the level of a new child.
const char* const testTypes[] = {"lcwc", "type", "typete", "type", "lcwc"};

CurriculumQuestion StyleQuestion(const std::string& line) {
  auto rule = ReadQuestionLine(line);
  if (!rule) throw std::runtime_error(R"(expected "style CODE: word | a | b | c | d")");
  std::set<std::string> made;
  return MakeQuestions(*rule, {}, made).front();
}

CurriculumQuestion SpellingQuestion(const std::string& line, size_t index) {
  static const std::regex change("(.+) \\+ ([a-z]+) = (.+)"), choice("(.+) \\((.+), (.+)\\)"), sentence("(.+?): (.+)");
  if (line.starts_with("style ")) return StyleQuestion(line);
  std::smatch found;
  if (std::regex_match(line, found, change)) {
    return {.type = "add", .question = found[1], .a = found[2].str() + "|" + found[3].str()};
  }
  if (std::regex_match(line, found, choice)) {
    std::string type = index % 2 == 0 ? "mc" : "mcpw";
    return {.type = type, .question = found[1], .a = "mis|" + found[2].str() + "|" + found[3].str()};
  }
  if (std::regex_match(line, found, sentence)) return {.type = "typete", .question = found[1], .d = found[2]};
  return {.type = plainTypes[index % std::size(plainTypes)], .question = line};
}

// The same word once more, asked in another way.
CurriculumQuestion RepeatedQuestion(const CurriculumQuestion& first, std::string type) {
  std::string word = first.type == "add" ? first.a.substr(first.a.find('|') + 1) : first.question;
  if (type == first.type) type = type == "lcwc" ? "type" : "lcwc";
  return {.type = type, .question = word, .place = first.place};
}

}  // namespace

std::vector<CurriculumQuestion> MakeSpellingQuestions(const std::vector<WordLine>& lines, const std::string& hint) {
  std::vector<CurriculumQuestion> questions;
  Problems problems;
  for (const WordLine& line : lines) {
    problems.Try(line.place, [&] {
      questions.push_back(SpellingQuestion(line.text, questions.size()));
      questions.back().place = line.place;
    });
  }
  problems.ThrowIfAny();
  size_t words = questions.size();
  for (size_t i = 2, test = 0; i < words && test < std::size(testTypes); i += 3, ++test) {
    questions.push_back(RepeatedQuestion(questions[i], testTypes[test]));
  }
  for (CurriculumQuestion& question : questions) question.hint = hint;
  return questions;
}
