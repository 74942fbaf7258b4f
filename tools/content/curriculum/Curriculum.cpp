#include "Curriculum.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <regex>
#include <set>
#include <span>

#include "QuestionRule.h"
#include "SpellingWords.h"
#include "tools/content/questions/ProductNames.h"
#include "tools/content/questions/QuestionLine.h"

namespace {

// A concept as written in the file, before its variables get their values.
struct ConceptDraft {
  std::string id, age, title, about, topic, countries = "eng", repeat;
  std::vector<std::vector<QuestionRule>> levels = {{}};  // from easy to hard
  std::vector<WordLine> words;
  std::string wordHint, place;
};

class CurriculumReader {
 public:
  explicit CurriculumReader(bool wordLists) : wordLists(wordLists) {}

  void ReadLine(const SourceLine& line) {
    place = line.Place();
    if (line.indented) ReadAddition(line.text);
    else if (line.text.starts_with("concept ")) BeginConcept(line.text);
    else if (drafts.empty()) throw std::runtime_error("a \"concept\" line must come first");
    else if (!ReadDetail(line.text)) ReadContent(line.text);
  }

  std::vector<ConceptDraft> drafts;

 private:
  bool wordLists;
  std::string place;  // file and line being read
  std::string hint;   // for all questions below this hint that have none of their own

  void BeginConcept(const std::string& line) {
    static const std::regex heading("concept (.+), age (.+?): (.+)");
    std::smatch found;
    if (!std::regex_match(line, found, heading)) throw std::runtime_error("expected \"concept ID, age AGE: TITLE\"");
    drafts.push_back({.id = found[1], .age = found[2], .title = found[3], .place = place});
    hint.clear();
  }

  bool ReadDetail(const std::string& line) {
    ConceptDraft& draft = drafts.back();
    if (wordLists && !draft.words.empty()) return false;  // "about" and "for" can be words to spell
    std::pair<const char*, std::string*> details[] = {{"about: ", &draft.about},
                                                      {"topic: ", &draft.topic},
                                                      {"countries: ", &draft.countries},
                                                      {"for ", &draft.repeat},
                                                      {"hint: ", &hint}};
    for (auto& [name, target] : details) {
      if (!line.starts_with(name)) continue;
      *target = Trimmed(line.substr(std::string(name).size()));
      return true;
    }
    return false;
  }

  void ReadContent(const std::string& line) {
    ConceptDraft& draft = drafts.back();
    auto& levels = draft.levels;
    if (wordLists) {
      draft.words.push_back({line, place});
      draft.wordHint = hint;
    } else if (line == "---") {
      levels.emplace_back();
    } else if (auto rule = ReadQuestionLine(line)) {
      rule->hint = hint;
      rule->place = place;
      levels.back().push_back(*rule);
    } else {
      throw std::runtime_error("cannot read this line");
    }
  }

  void ReadAddition(const std::string& line) {
    const bool isBelowWord = !drafts.empty() && !drafts.back().words.empty();
    if (isBelowWord) return ReadWordHint(drafts.back().words.back(), line);
    const bool isBelowQuestion = !drafts.empty() && !drafts.back().levels.back().empty();
    if (!isBelowQuestion) throw std::runtime_error("an indented line must come below a question");
    ReadRuleAddition(drafts.back().levels.back().back(), line);
  }

  static void ReadWordHint(WordLine& word, const std::string& line) {
    constexpr std::string_view hintWord = "hint: ";
    if (!line.starts_with(hintWord)) throw std::runtime_error(R"(expected "hint:")");
    word.hint = line.substr(hintWord.size());
  }
};

std::vector<CurriculumQuestion> QuestionsOfLine(const QuestionRule& rule, const Names& names,
                                                std::set<std::string>& made) {
  try {
    return MakeQuestions(rule, names, made);
  } catch (const std::exception& problem) {
    throw ContentError(rule.place + ": " + problem.what());
  }
}

// Mixes the questions of all rules in a level evenly, so that the kinds of question take turns.
std::vector<CurriculumQuestion> MixLevel(const std::vector<QuestionRule>& rules, const Names& names,
                                         std::set<std::string>& made) {
  std::multimap<double, CurriculumQuestion> placed;
  for (const QuestionRule& rule : rules) {
    const auto questions = QuestionsOfLine(rule, names, made);
    for (size_t i = 0; i < questions.size(); ++i) {
      const double position = (i + 0.5) / questions.size();  // from 0 to 1
      placed.emplace(position, questions[i]);
    }
  }
  std::vector<CurriculumQuestion> mixed;
  for (auto& [position, question] : placed) mixed.push_back(std::move(question));
  return mixed;
}

std::vector<CurriculumQuestion> PlacementQuestions(const ConceptDraft& draft, const Names& names,
                                                   std::set<std::string>& made) {
  std::vector<CurriculumQuestion> placement;
  for (const auto& level : draft.levels) {
    for (const QuestionRule& rule : level) {
      if (!rule.placement) continue;
      if (!placement.empty()) throw ContentError(rule.place + ": a concept can only have one \"placement\" line");
      placement = QuestionsOfLine(rule, names, made);
    }
  }
  return placement;
}

std::vector<CurriculumQuestion> ConceptQuestions(const ConceptDraft& draft, const Names& names,
                                                 CurriculumProduct product) {
  if (!draft.words.empty()) return MakeSpellingQuestions(draft.words, draft.wordHint);

  std::set<std::string> made;
  const std::vector<CurriculumQuestion> placement = PlacementQuestions(draft, names, made);
  std::vector<CurriculumQuestion> questions;
  for (auto level : draft.levels) {
    std::erase_if(level, [](const QuestionRule& rule) { return rule.placement; });
    std::ranges::move(MixLevel(level, names, made), std::back_inserter(questions));
  }

  const std::optional<size_t> placementNumber = PlacementNumber(product);
  size_t placementIndex = questions.size();
  if (placementNumber) placementIndex = std::min(*placementNumber - 1, placementIndex);
  questions.insert(questions.begin() + placementIndex, placement.begin(), placement.end());
  return questions;
}

void CheckStoryQuestions(const std::vector<CurriculumQuestion>& questions, CurriculumProduct product) {
  for (size_t number = 1; number <= questions.size(); ++number) {
    const CurriculumQuestion& question = questions[number - 1];
    if (!question.showsStory) continue;
    if (product != CurriculumProduct::English) throw ContentError(question.place + ": only english has stories");
    if (number == PlacementNumber(product))
      throw ContentError(
          fmt::format("{}: the placement test asks question {}, but can't show a story. Give the concept a line "
                      "such as: placement choice: Which is a verb? | run | red",
                      question.place, number));
  }
}

// Makes odd concepts begin with a true statement, and even ones with a false one, so that "first true, then false"
// isn't always right.
void AlternateTruth(int conceptId, std::span<CurriculumQuestion> questions) {
  std::vector<CurriculumQuestion*> trueOnes, falseOnes;
  for (CurriculumQuestion& question : questions) {
    if (question.type != "tf") continue;
    if (question.a == "true") trueOnes.push_back(&question);
    else falseOnes.push_back(&question);
  }
  if (trueOnes.empty() || falseOnes.empty()) return;

  const bool beginsWithTrue = trueOnes[0] < falseOnes[0];
  const bool shouldBeginWithTrue = conceptId % 2 == 1;
  if (beginsWithTrue == shouldBeginWithTrue) return;
  for (size_t i = 0; i < std::min(trueOnes.size(), falseOnes.size()); ++i) std::swap(*trueOnes[i], *falseOnes[i]);
}

// Swaps questions only within each group of ten, so that none leave the lesson, and the hard ones stay near the end.
void AlternateTruthInGroups(int conceptId, std::span<CurriculumQuestion> questions) {
  for (size_t first = 0; first < questions.size(); first += questionsOfLesson) {
    const size_t count = std::min(questionsOfLesson, questions.size() - first);
    AlternateTruth(conceptId, questions.subspan(first, count));
  }
}

int ReadConceptId(const std::string& id) {
  static const std::regex wholeNumber("[0-9]{1,6}");
  if (!std::regex_match(id, wholeNumber))
    throw std::runtime_error(fmt::format("the ID must be a number such as 1070, not \"{}\"", id));
  return std::stoi(id);
}

// Returns the age with a decimal point, because a calculated one can be whole, as for "(69+t)/10".
std::string ReadAge(const std::string& age) {
  static const std::regex years(R"([0-9]{1,2}(\.[0-9]{1,2})?)");
  if (!std::regex_match(age, years))
    throw std::runtime_error(fmt::format("the age must be a number such as 5.20, not \"{}\"", age));
  return age.contains('.') ? age : age + ".0";
}

CurriculumConcept FinishConcept(const ConceptDraft& draft, const Names& names, CurriculumProduct product) {
  const auto fill = [&](const std::string& text) { return Fill(text, names, Commas::Thousands); };
  CurriculumConcept finished;
  finished.id = ReadConceptId(Fill(draft.id, names, Commas::None));
  finished.age = ReadAge(fill(draft.age));
  finished.title = fill(draft.title);
  finished.about = fill(draft.about);
  finished.topic = fill(draft.topic);
  finished.countries = SplitOutsideBrackets(fill(draft.countries), ' ');
  finished.place = draft.place;

  finished.questions = ConceptQuestions(draft, names, product);
  AlternateTruthInGroups(finished.id, finished.questions);
  CheckStoryQuestions(finished.questions, product);
  return finished;
}

}  // namespace

std::optional<size_t> PlacementNumber(CurriculumProduct product) {
  switch (product) {
    case CurriculumProduct::Maths: return 10;
    case CurriculumProduct::English: return 11;
    case CurriculumProduct::Spelling: return 20;  // the last question
    case CurriculumProduct::Tables: return {};
  }
}

std::vector<CurriculumConcept> ReadConceptFile(const std::string& file, CurriculumProduct product) {
  CurriculumReader reader(product == CurriculumProduct::Spelling);
  Problems problems;
  for (const SourceLine& line : LinesOf({file})) problems.Try(line.Place(), [&] { reader.ReadLine(line); });

  std::vector<CurriculumConcept> concepts;
  for (const ConceptDraft& draft : reader.drafts) {
    problems.Try(draft.place, [&] {
      for (const Names& names : EveryValue(draft.repeat)) concepts.push_back(FinishConcept(draft, names, product));
    });
  }
  problems.ThrowIfAny();
  return concepts;
}

std::vector<CurriculumConcept> ReadCurriculum(const std::string& folder, CurriculumProduct product) {
  std::string path = folder + "/" + ProductName(product);
  SourceFiles files = FilesBelow(path, ".txt");
  if (std::filesystem::exists(path + ".txt")) files.push_back(path + ".txt");

  std::vector<CurriculumConcept> concepts;
  Problems problems;
  for (auto& file : files) {
    problems.Try(file.native(),
                 [&] { std::ranges::move(ReadConceptFile(file, product), std::back_inserter(concepts)); });
  }
  problems.ThrowIfAny();
  return concepts;
}
