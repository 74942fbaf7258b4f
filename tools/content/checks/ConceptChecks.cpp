// Checks each concept on its own.
#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <optional>

#include "CurriculumChecks.h"
#include "RowCheck.h"
#include "engine/values/Pattern.h"
#include "tools/content/NumberWords.h"
#include "tools/content/curriculum/ContentDatabase.h"
#include "tools/content/curriculum/SpellingWords.h"
#include "tools/content/questions/RowPictures.h"

namespace {

// Returns the question without its numbers, pictures and quoted words. If the first sentence asks or says what to do,
// returns only that, because the rest changes from question to question. For "Type the missing word. The cat __ on the
// mat.", that's "Type the missing word."
std::string WordingOf(const CurriculumQuestion& question) {
  static const Pattern changing(R"(\{\{.*?\}\}|"[^"]*"|[£−]?\d[\d,]*(\.\d+)?)");
  static const Pattern questionBeforeMore(R"(^[^.?!]*\w\?(?= ))");
  static const Pattern instructionBeforeMore(R"(^(?:Type|Put|Tap|Write|Fill|Choose)\b[^.?!]*\.(?= ))");
  const std::string text = changing.Replace(ShownText(question), "_");
  if (const auto found = questionBeforeMore.Find(text)) return found->text;
  if (const auto found = instructionBeforeMore.Find(text)) return found->text;
  return text;
}

void CheckQuestionsOfLesson(const CurriculumConcept& learned, const std::vector<std::string>& wordings,
                            Problems& problems) {
  constexpr size_t minKinds = 3;
  std::set<std::string> kinds;
  std::set<std::string> firstWordings;
  for (size_t i = 0; i < questionsOfLesson; ++i) {
    kinds.insert(learned.questions[i].type);
    firstWordings.insert(wordings[i]);
  }
  if (kinds.size() < minKinds)
    problems.Add(learned.place, fmt::format("questions 1 to {} need {} kinds of question, not {}", questionsOfLesson,
                                            NumberInWords(minKinds), kinds.size()));
  if (firstWordings.size() < minWordings)
    problems.Add(learned.place, fmt::format("questions 1 to {} need {} wordings, not {}", questionsOfLesson,
                                            NumberInWords(minWordings), firstWordings.size()));
}

void CheckWordingsVary(const CurriculumConcept& learned, const std::vector<std::string>& wordings, Problems& problems) {
  for (const std::string& wording : std::set(wordings.begin(), wordings.end())) {
    const size_t count = std::ranges::count(wordings, wording);
    const bool isTooFrequent = count * 4 > wordings.size();
    if (isTooFrequent)
      problems.Add(learned.place, fmt::format("\"{}\" is the wording of more than a quarter of the questions: {} of {}",
                                              wording, count, wordings.size()));
  }
}

void CheckPictures(const CurriculumConcept& learned, Problems& problems) {
  constexpr int lastYearWithPictures = 2;
  if (SchoolYear(learned) > lastYearWithPictures) return;
  auto& questions = learned.questions;
  const size_t pictured =
      std::ranges::count_if(questions, [](auto& question) { return !PicturesOf(question).empty(); });
  if (pictured < questions.size() / 3)
    problems.Add(learned.place,
                 fmt::format("a third of the questions need a picture, not {} of {}", pictured, questions.size()));
}

void CheckMix(const CurriculumConcept& learned, Problems& problems) {
  const std::vector<std::string> wordings = Wordings(learned.questions);
  CheckQuestionsOfLesson(learned, wordings, problems);
  CheckWordingsVary(learned, wordings, problems);
  CheckPictures(learned, problems);
}

void CheckPlacement(const CurriculumQuestion& question, Problems& problems) {
  const bool offersOptions = question.type == "multiplechoice" || question.type == "ordering";
  const bool hasFewOptions = offersOptions && FilledFields(question).size() < minPlacementOptions;
  if (question.type == "tf" || hasFewOptions)
    problems.Add(question.place, "the placement test asks this question, but it is too easy to guess");
}

size_t MinQuestions(CurriculumProduct product, int conceptId) {
  const bool isInFirstRowOfMaths = product == CurriculumProduct::Maths && !IsInSecondRow(conceptId);
  return isInFirstRowOfMaths ? 40 : 30;
}

void CheckQuestions(CurriculumProduct product, const CurriculumConcept& learned, Problems& problems) {
  const size_t count = learned.questions.size();
  const std::optional<size_t> placementNumber = PlacementNumber(product);
  if (placementNumber && count >= *placementNumber) CheckPlacement(learned.questions[*placementNumber - 1], problems);

  const size_t fewest = MinQuestions(product, learned.id);
  if (count < fewest)
    problems.Add(learned.place, fmt::format("this concept needs {} questions, not {}", fewest, count));
  else CheckMix(learned, problems);
}

void CheckWrongSpellings(const CurriculumQuestion& question, const CurriculumDemands& demands, Problems& problems) {
  constexpr std::string_view wrongSpellingsMark = "mis|";  // as in "mis|kat|cet"
  if (!question.a.starts_with(wrongSpellingsMark)) return;
  for (const std::string& spelling : Pieces(question.a.substr(wrongSpellingsMark.size()), '|'))
    if (demands.dictionary.contains(spelling))
      problems.Add(question.place, "the wrong spelling \"" + spelling + "\" is a word");
}

// Checks that the child can understand a word that isn't shown.
void CheckHeardWord(const CurriculumQuestion& question, Problems& problems) {
  static const std::set<std::string> stylesWithoutWord = {"typete", "anat", "anatwe", "anapw", "anapwwe"};
  const bool isOnlyHeard = stylesWithoutWord.contains(question.type);
  if (isOnlyHeard && question.d.empty())
    problems.Add(question.place, "\"" + question.question + "\" is only heard, so it needs a sentence");
}

// Returns the first question about each word. The others repeat some words as a test.
std::vector<CurriculumQuestion> FirstQuestions(const CurriculumConcept& learned) {
  std::vector<CurriculumQuestion> firstQuestions;
  std::set<std::string> lines;
  for (const CurriculumQuestion& question : learned.questions) {
    const bool isNewLine = lines.insert(question.place).second;
    if (isNewLine) firstQuestions.push_back(question);
  }
  return firstQuestions;
}

void CheckWordsDiffer(const std::vector<CurriculumQuestion>& firstQuestions, Problems& problems) {
  std::set<std::string> words;
  for (const CurriculumQuestion& question : firstQuestions) {
    const bool isNewWord = words.insert(SpelledWord(question)).second;
    if (!isNewWord) problems.Add(question.place, "this word appears twice in its concept");
  }
}

bool HasGameWord(const std::vector<CurriculumQuestion>& firstQuestions) {
  static const Pattern gameWord("^[a-z]{5,8}$");
  return std::ranges::any_of(firstQuestions, [](auto& question) { return gameWord.IsFoundIn(question.question); });
}

void CheckWords(const CurriculumConcept& learned, const CurriculumDemands& demands, Problems& problems) {
  constexpr size_t wordsOfConcept = 15;
  constexpr int firstConceptOfGames = 5041;  // from here on, a game looks for its words in the concepts
  for (const CurriculumQuestion& question : learned.questions) CheckHeardWord(question, problems);

  const std::vector<CurriculumQuestion> firstQuestions = FirstQuestions(learned);
  CheckWordsDiffer(firstQuestions, problems);
  for (const CurriculumQuestion& question : firstQuestions) CheckWrongSpellings(question, demands, problems);
  if (firstQuestions.size() != wordsOfConcept)
    problems.Add(learned.place,
                 fmt::format("this concept needs {} words, not {}", wordsOfConcept, firstQuestions.size()));
  if (learned.id >= firstConceptOfGames && !HasGameWord(firstQuestions))
    problems.Add(learned.place, "the games need a word of 5 to 8 plain letters");
}

}  // namespace

std::vector<std::string> Wordings(const std::vector<CurriculumQuestion>& questions) {
  // A rule such as "Which is the smallest {shape}?" makes several questions from one line. They count as one wording,
  // that of the first question, although they can differ in a word.
  std::map<std::string, std::string> wordingOfLine;
  std::vector<std::string> wordings;
  for (auto& question : questions) {
    const auto line = wordingOfLine.emplace(question.place, WordingOf(question)).first;
    wordings.push_back(line->second);
  }
  return wordings;
}

void CheckConcept(CurriculumProduct product, const CurriculumConcept& learned, const CurriculumDemands& demands,
                  Problems& problems) {
  if (product == CurriculumProduct::Spelling) CheckWords(learned, demands, problems);
  else CheckQuestions(product, learned, problems);
  if (!demands.lessons.contains(learned.id))
    problems.Add(learned.place, fmt::format("this concept has no \"lesson {}\"", learned.id));
}
