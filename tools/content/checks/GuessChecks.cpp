// Checks that a child has to think: neither an answer's length nor the wording may give it away, and a question mustn't
// show the words that the child should read. Most checks skip years that have no second row of concepts yet.
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <map>
#include <ranges>

#include "CurriculumChecks.h"
#include "RowText.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "tools/content/curriculum/ContentDatabase.h"

namespace {

constexpr size_t nextOnes = 10, minWordings = 5;

std::set<std::string> WordsOf(const CurriculumQuestion& question) {
  static const Pattern word(R"([\p{L}'’]+|[=<>+×÷−])");
  std::set<std::string> words;
  for (const Pattern::Match& found : word.FindAll(ShownText(question))) words.insert(found.text);
  return words;
}

// Returns true if most words are the same, as in "Monday comes after Tuesday." and "Tuesday comes after Monday.", or in
// two sums that only differ in their numbers.
bool SaysTheSame(const CurriculumQuestion& first, const CurriculumQuestion& second) {
  std::set<std::string> words = WordsOf(first), others = WordsOf(second);
  size_t shared = std::ranges::count_if(words, [&](auto& word) { return others.contains(word); });
  return shared * 2 > std::max(words.size(), others.size());
}

// Checks that each true statement has a false one in nearly the same words, and the other way round, so that the
// wording doesn't give the answer away.
void CheckTrueOrFalse(const CurriculumConcept& learned, Problems& problems) {
  std::set<std::string> told;
  for (const CurriculumQuestion& question : learned.questions) {
    auto isTwin = [&](const CurriculumQuestion& other) {
      return other.type == "tf" && other.a != question.a && SaysTheSame(question, other);
    };
    if (question.type == "tf" && std::ranges::none_of(learned.questions, isTwin) && told.insert(question.place).second)
      problems.Add(question.place, fmt::format("\"{}\" also needs a question with nearly the same words that is {}",
                                               ShownText(question), question.a == "true" ? "false" : "true"));
  }
}

// If an exercise has true and false statements, the builder alternates which comes first. But if too many exercises
// only had true ones, "true" would be the better guess.
void CheckFirstAnswers(const std::vector<CurriculumConcept>& concepts, Problems& problems) {
  std::map<std::string, size_t> firsts;
  std::map<std::string, std::vector<std::string>> placesOfOnly;
  size_t all = 0;
  for (const CurriculumConcept& learned : concepts) {
    std::vector<std::string> answers;
    for (const CurriculumQuestion& question : learned.questions | std::views::take(questionsOfLesson))
      if (question.type == "tf") answers.push_back(question.a);
    if (answers.empty()) continue;
    ++all;
    ++firsts[answers[0]];
    if (std::ranges::count(answers, answers[0]) == std::ssize(answers))
      placesOfOnly[answers[0]].push_back(learned.place);
  }
  for (auto& [answer, count] : firsts) {
    if (count * 5 <= all * 3) continue;
    for (const std::string& place : placesOfOnly[answer])
      problems.Add(place,
                   fmt::format("questions 1 to 10 also need one that is {}, because {} of {} concepts begin with {}",
                               answer == "true" ? "false" : "true", count, all, answer));
  }
}

// Returns 1 if the right answer is the longest, -1 if it's the shortest, and 0 if it's neither.
int StandsOut(const CurriculumQuestion& question) {
  const int right = Chars::Length(question.a);
  auto areAll = [&](auto shorterOrLonger) {
    return std::ranges::all_of(std::vector{question.b, question.c, question.d}, [&](const std::string& wrong) {
      return wrong.empty() || shorterOrLonger(Chars::Length(wrong), right);
    });
  };
  return areAll(std::less()) - areAll(std::greater());
}

void CheckLengths(const CurriculumConcept& learned, Problems& problems) {
  size_t choices = 0, longest = 0, shortest = 0;
  for (const CurriculumQuestion& question : learned.questions) {
    if (question.type != "multiplechoice" || question.a.starts_with("#")) continue;
    ++choices;
    longest += StandsOut(question) > 0;
    shortest += StandsOut(question) < 0;
  }
  if (choices < 6) return;
  for (auto [count, name, cure] : {std::tuple{longest, "longest", "lengthen"}, {shortest, "shortest", "shorten"}})
    if (count * 3 > choices * 2)
      problems.Add(learned.place, fmt::format("the right answer is the {} in {} of {} questions: {} some wrong ones",
                                              name, count, choices, cure));
}

// Returns true if the question shows the right answer, so that a child can find it by its shape without reading. If the
// question shows all the answers, they still have to read.
bool ShowsItsAnswer(const CurriculumQuestion& question) {
  std::string shown = ShownText(question), answers = fmt::format("{}", fmt::join(FilledFields(question), "|"));
  if (question.type == "ordering" || question.type == "sectioning") {
    for (std::string* text : {&shown, &answers}) std::erase_if(*text, [](char c) { return c == ' ' || c == '|'; });
    return shown.contains(answers);
  }
  if (question.type != "multiplechoice" && question.type != "wpop") return false;
  auto isQuoted = [&](std::string answer) {
    if (answer.ends_with('.')) answer.pop_back();
    return shown.contains('"' + answer + '"');
  };
  return std::ranges::any_of(Pieces(question.a, '|'), isQuoted) && !std::ranges::all_of(Pieces(answers, '|'), isQuoted);
}

void CheckWordsAreReadOrHeard(const CurriculumConcept& learned, Problems& problems) {
  for (const CurriculumQuestion& question : learned.questions)
    if (ShowsItsAnswer(question))
      problems.Add(question.place, "below age 6, a question must not show its answer: put the answer in \"say:\"");
}

// Checks questions 11 to 20, because they are the first that daily practice asks.
void CheckPractice(const CurriculumConcept& learned, Problems& problems) {
  if (learned.questions.size() < questionsOfLesson + nextOnes) return;
  std::vector<std::string> wordings = Wordings(learned.questions);
  const auto first = wordings.begin() + questionsOfLesson;
  std::set<std::string> next(first, first + nextOnes);
  if (next.size() < minWordings)
    problems.Add(learned.place, fmt::format("questions 11 to 20 need five wordings, not {}", next.size()));
}

}  // namespace

void CheckAnswersCannotBeGuessed(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts,
                                 Problems& problems) {
  std::set<int> wholeYears;
  for (const CurriculumConcept& learned : concepts)
    if (IsInSecondRow(learned.id)) wholeYears.insert(std::stoi(learned.age));
  if (!wholeYears.empty()) CheckFirstAnswers(concepts, problems);
  for (const CurriculumConcept& learned : concepts) {
    if (!wholeYears.contains(std::stoi(learned.age))) continue;
    if (product == CurriculumProduct::Maths) CheckTrueOrFalse(learned, problems);
    if (product != CurriculumProduct::Spelling) CheckPractice(learned, problems);
    if (product == CurriculumProduct::English) CheckLengths(learned, problems);
    if (product == CurriculumProduct::English && SchoolYear(learned) < 2) CheckWordsAreReadOrHeard(learned, problems);
  }
}
