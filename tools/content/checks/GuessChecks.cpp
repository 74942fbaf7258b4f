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
#include "tools/content/NumberWords.h"
#include "tools/content/curriculum/ContentDatabase.h"

namespace {

// Signs count as words, so that sums can be compared, too.
std::set<std::string> WordsOf(const CurriculumQuestion& question) {
  static const Pattern wordOrSign(R"([\p{L}'’]+|[=<>+×÷−])");
  std::set<std::string> words;
  for (const Pattern::Match& found : wordOrSign.FindAll(ShownText(question))) words.insert(found.text);
  return words;
}

// Returns true if most words are the same, as in "Monday comes after Tuesday." and "Tuesday comes after Monday.", or in
// two sums that only differ in their numbers.
bool SaysTheSame(const CurriculumQuestion& first, const CurriculumQuestion& second) {
  const std::set<std::string> firstWords = WordsOf(first);
  const std::set<std::string> secondWords = WordsOf(second);
  const size_t shared = std::ranges::count_if(firstWords, [&](auto& word) { return secondWords.contains(word); });
  return shared * 2 > std::max(firstWords.size(), secondWords.size());
}

const char* OppositeOf(const std::string& answer) { return answer == "true" ? "false" : "true"; }

// Checks that each true statement has a false one in nearly the same words, and the other way round, so that the
// wording doesn't give the answer away.
void CheckTrueOrFalse(const CurriculumConcept& learned, Problems& problems) {
  std::set<std::string> reportedPlaces;
  for (const CurriculumQuestion& question : learned.questions) {
    if (question.type != "tf") continue;
    const bool hasTwin = std::ranges::any_of(learned.questions, [&](const CurriculumQuestion& other) {
      return other.type == "tf" && other.a != question.a && SaysTheSame(question, other);
    });
    if (hasTwin) continue;

    const bool isNewPlace = reportedPlaces.insert(question.place).second;
    if (!isNewPlace) continue;
    problems.Add(question.place, fmt::format("\"{}\" also needs a question with nearly the same words that is {}",
                                             ShownText(question), OppositeOf(question.a)));
  }
}

// If an exercise has true and false statements, the builder alternates which comes first. But if too many exercises
// only had true ones, "true" would be the better guess.
void CheckFirstAnswers(const std::vector<CurriculumConcept>& concepts, Problems& problems) {
  std::map<std::string, size_t> countByFirstAnswer;
  std::map<std::string, std::vector<std::string>> placesWithOneAnswer;  // by that answer
  size_t conceptCount = 0;
  for (const CurriculumConcept& learned : concepts) {
    std::vector<std::string> answers;
    for (const CurriculumQuestion& question : learned.questions | std::views::take(questionsOfLesson))
      if (question.type == "tf") answers.push_back(question.a);
    if (answers.empty()) continue;

    const std::string& firstAnswer = answers[0];
    ++conceptCount;
    ++countByFirstAnswer[firstAnswer];
    const bool areAllTheSame = std::ranges::count(answers, firstAnswer) == std::ssize(answers);
    if (areAllTheSame) placesWithOneAnswer[firstAnswer].push_back(learned.place);
  }

  for (auto& [answer, count] : countByFirstAnswer) {
    const bool isTooFrequent = count * 5 > conceptCount * 3;
    if (!isTooFrequent) continue;
    for (const std::string& place : placesWithOneAnswer[answer])
      problems.Add(place,
                   fmt::format("questions 1 to {} also need one that is {}, because {} of {} concepts begin with {}",
                               questionsOfLesson, OppositeOf(answer), count, conceptCount, answer));
  }
}

enum class AnswerLength { Longest, Shortest, Between };

AnswerLength CompareAnswerLength(const CurriculumQuestion& question) {
  std::vector<int> wrongLengths;
  for (const std::string& wrong : {question.b, question.c, question.d})
    if (!wrong.empty()) wrongLengths.push_back(Chars::Length(wrong));
  if (wrongLengths.empty()) return AnswerLength::Between;

  const int length = Chars::Length(question.a);
  if (length > std::ranges::max(wrongLengths)) return AnswerLength::Longest;
  if (length < std::ranges::min(wrongLengths)) return AnswerLength::Shortest;
  return AnswerLength::Between;
}

void CheckLengths(const CurriculumConcept& learned, Problems& problems) {
  size_t choices = 0;
  size_t longest = 0;
  size_t shortest = 0;
  for (const CurriculumQuestion& question : learned.questions) {
    if (question.type != "multiplechoice" || question.a.starts_with("#")) continue;
    const AnswerLength length = CompareAnswerLength(question);
    ++choices;
    if (length == AnswerLength::Longest) ++longest;
    if (length == AnswerLength::Shortest) ++shortest;
  }
  constexpr size_t minChoices = 6;  // with fewer, it can be chance
  if (choices < minChoices) return;
  for (auto [count, name, cure] : {std::tuple{longest, "longest", "lengthen"}, {shortest, "shortest", "shorten"}})
    if (count * 3 > choices * 2)
      problems.Add(learned.place, fmt::format("the right answer is the {} in {} of {} questions: {} some wrong ones",
                                              name, count, choices, cure));
}

// Returns true if the question shows the right answer, so that a child can find it by its shape without reading. If the
// question shows all the answers, they still have to read.
bool ShowsItsAnswer(const CurriculumQuestion& question) {
  std::string shown = ShownText(question);
  std::string answers = fmt::format("{}", fmt::join(FilledFields(question), "|"));
  const bool hasTilesInOrder = question.type == "ordering" || question.type == "sectioning";
  if (hasTilesInOrder) {
    const auto isBetweenTiles = [](char letter) { return letter == ' ' || letter == '|'; };
    std::erase_if(shown, isBetweenTiles);
    std::erase_if(answers, isBetweenTiles);
    return shown.contains(answers);
  }

  const bool hasOptions = question.type == "multiplechoice" || question.type == "wpop";
  if (!hasOptions) return false;
  const auto isQuoted = [&](std::string answer) {
    if (answer.ends_with('.')) answer.pop_back();
    return shown.contains('"' + answer + '"');
  };
  const bool showsRightOne = std::ranges::any_of(Pieces(question.a, '|'), isQuoted);
  const bool showsAll = std::ranges::all_of(Pieces(answers, '|'), isQuoted);
  return showsRightOne && !showsAll;
}

void CheckAnswersAreNotShown(const CurriculumConcept& learned, Problems& problems) {
  for (const CurriculumQuestion& question : learned.questions)
    if (ShowsItsAnswer(question))
      problems.Add(question.place, "below age 6, a question must not show its answer: put the answer in \"say:\"");
}

// Checks the ten questions after the lesson's, because they are the first that daily practice asks.
void CheckPractice(const CurriculumConcept& learned, Problems& problems) {
  constexpr size_t firstNumber = questionsOfLesson + 1;
  constexpr size_t lastNumber = questionsOfLesson + 10;
  if (learned.questions.size() < lastNumber) return;
  const std::vector<std::string> wordings = Wordings(learned.questions);
  const std::set<std::string> practiceWordings(wordings.begin() + firstNumber - 1, wordings.begin() + lastNumber);
  if (practiceWordings.size() < minWordings)
    problems.Add(learned.place, fmt::format("questions {} to {} need {} wordings, not {}", firstNumber, lastNumber,
                                            NumberInWords(minWordings), practiceWordings.size()));
}

// Returns the ages, in whole years, that have both rows of concepts: see Curriculum.h. The second row is written last,
// a whole year at a time.
std::set<int> AgesWithBothRows(const std::vector<CurriculumConcept>& concepts) {
  std::set<int> ages;
  for (const CurriculumConcept& learned : concepts)
    if (IsInSecondRow(learned.id)) ages.insert(std::stoi(learned.age));
  return ages;
}

}  // namespace

void CheckAnswersCannotBeGuessed(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts,
                                 Problems& problems) {
  const std::set<int> finishedAges = AgesWithBothRows(concepts);
  if (!finishedAges.empty()) CheckFirstAnswers(concepts, problems);

  for (const CurriculumConcept& learned : concepts) {
    const bool isFinished = finishedAges.contains(std::stoi(learned.age));
    if (!isFinished) continue;

    if (product == CurriculumProduct::Maths) CheckTrueOrFalse(learned, problems);
    if (product != CurriculumProduct::Spelling) CheckPractice(learned, problems);
    if (product == CurriculumProduct::English) CheckLengths(learned, problems);
    const bool isLearningToRead = product == CurriculumProduct::English && SchoolYear(learned) < 2;
    if (isLearningToRead) CheckAnswersAreNotShown(learned, problems);
  }
}
