// Checks each concept on its own.
#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "CurriculumChecks.h"
#include "RowText.h"
#include "engine/values/Pattern.h"
#include "tools/content/curriculum/ContentDatabase.h"
#include "tools/content/curriculum/SpellingWords.h"
#include "tools/content/questions/RowPictures.h"

namespace {

constexpr size_t spellingWords = 15;
constexpr int firstConceptOfGames = 5041;

// Returns the question without its numbers, pictures and quoted words. If the first sentence asks or says what to do,
// returns only that, because the rest changes from question to question.
std::string WordingOf(const CurriculumQuestion& question) {
  static const Pattern changing(R"(\{\{.*?\}\}|"[^"]*"|[£−]?\d[\d,]*(\.\d+)?)");
  static const Pattern asking(R"(^(?:[^.?!]*\w\?|(?:Type|Put|Tap|Write|Fill|Choose)\b[^.?!]*\.)(?= ))");
  std::string text = changing.Replace(ShownText(question), "_");
  auto found = asking.Find(text);
  return found ? found->text : text;
}

void CheckQuestionsOfLesson(const CurriculumConcept& learned, const std::vector<std::string>& wordings,
                            Problems& problems) {
  std::set<std::string> kinds;
  std::set<std::string> firstWordings;
  for (size_t i = 0; i < questionsOfLesson; ++i) {
    kinds.insert(learned.questions[i].type);
    firstWordings.insert(wordings[i]);
  }
  if (kinds.size() < 3)
    problems.Add(learned.place, fmt::format("questions 1 to 10 need three kinds of question, not {}", kinds.size()));
  if (firstWordings.size() < 5)
    problems.Add(learned.place, fmt::format("questions 1 to 10 need five wordings, not {}", firstWordings.size()));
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
  const bool hasFewOptions = offersOptions && FilledFields(question).size() < 3;
  if (question.type == "tf" || hasFewOptions)
    problems.Add(question.place, "the placement test asks this question, but it is too easy to guess");
}

void CheckQuestions(CurriculumProduct product, const CurriculumConcept& learned, Problems& problems) {
  const size_t count = learned.questions.size();
  const size_t placementNumber = PlacementNumber(product);
  if (count >= placementNumber) CheckPlacement(learned.questions[placementNumber - 1], problems);

  const bool needsMore = product == CurriculumProduct::Maths && !IsInSecondRow(learned.id);
  const size_t fewest = needsMore ? 40 : 30;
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

void CheckWords(const CurriculumConcept& learned, const CurriculumDemands& demands, Problems& problems) {
  static const Pattern forGames("^[a-z]{5,8}$");
  static const std::set<std::string> onlyHeard = {"typete", "anat", "anatwe", "anapw", "anapwwe"};
  std::set<std::string> lines;
  std::set<std::string> words;
  bool hasGameWord = false;
  for (const CurriculumQuestion& question : learned.questions) {
    if (onlyHeard.contains(question.type) && question.d.empty())
      problems.Add(question.place, "\"" + question.question + "\" is only heard, so it needs a sentence");

    const bool isNewLine = lines.insert(question.place).second;
    if (!isNewLine) continue;  // the word comes again in the test at the end
    const bool isNewWord = words.insert(SpelledWord(question)).second;
    if (!isNewWord) problems.Add(question.place, "this word appears twice in its concept");
    CheckWrongSpellings(question, demands, problems);
    hasGameWord |= forGames.IsFoundIn(question.question);
  }
  if (lines.size() != spellingWords)
    problems.Add(learned.place, fmt::format("this concept needs 15 words, not {}", lines.size()));
  if (!hasGameWord && learned.id >= firstConceptOfGames)
    problems.Add(learned.place, "the games need a word of 5 to 8 plain letters");
}

}  // namespace

std::vector<std::string> Wordings(const std::vector<CurriculumQuestion>& questions) {
  std::map<std::string, std::string> wordingOfLine;  // that of the line's first question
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
