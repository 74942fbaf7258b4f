#include "Curriculum.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "QuestionRule.h"
#include "SpellingWords.h"
#include "questions/QuestionLine.h"

namespace {

const char* const filePrefixes[] = {"", "maths", "english", "tables", "spelling"};

// New children are placed by each maths concept's question number 10.
constexpr size_t placementPosition = 9;

// A concept as it stands in the file, before its letters get values.
struct ConceptDraft {
  std::string id, age, title, about, topic, countries = "eng", repeat;
  std::vector<std::vector<QuestionRule>> levels = {{}};  // from easy to hard
  std::vector<WordLine> words;
  std::string wordHint;
};

class CurriculumReader {
 public:
  explicit CurriculumReader(bool wordLists) : wordLists(wordLists) {}

  void ReadLine(const std::string& line) {
    if (Trimmed(line).empty() || line.starts_with("#")) return;
    if (line.starts_with(" ")) ReadAddition(Trimmed(line));
    else if (line.starts_with("concept ")) BeginConcept(line);
    else if (drafts.empty()) throw std::runtime_error("a \"concept\" line must come first");
    else if (!ReadDetail(line)) ReadContent(line);
  }

  std::vector<ConceptDraft> drafts;
  std::string place;  // of the line that is read

 private:
  bool wordLists;
  std::string hint;  // for the questions below it that have none of their own

  void BeginConcept(const std::string& line) {
    static const std::regex heading("concept (.+), age (.+?): (.+)");
    std::smatch found;
    if (!std::regex_match(line, found, heading)) throw std::runtime_error("expected \"concept ID, age AGE: TITLE\"");
    drafts.push_back({.id = found[1], .age = found[2], .title = found[3]});
    hint.clear();
  }

  bool ReadDetail(const std::string& line) {
    ConceptDraft& draft = drafts.back();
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
    auto& levels = drafts.back().levels;
    if (wordLists) {
      drafts.back().words.push_back({Trimmed(line), place});
      drafts.back().wordHint = hint;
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
    if (drafts.empty() || drafts.back().levels.back().empty())
      throw std::runtime_error("an indented line belongs to a question");
    ReadRuleAddition(drafts.back().levels.back().back(), line);
  }
};

// Spreads the questions of all rules of a level evenly, so that the kinds of question take turns.
std::vector<CurriculumQuestion> MixLevel(const std::vector<QuestionRule>& rules, const Names& names,
                                         std::set<std::string>& made) {
  std::multimap<double, CurriculumQuestion> placed;
  for (const QuestionRule& rule : rules) {
    auto questions = MakeQuestions(rule, names, made);
    for (size_t i = 0; i < questions.size(); ++i) placed.emplace((i + 0.5) / questions.size(), questions[i]);
  }
  std::vector<CurriculumQuestion> mixed;
  for (auto& [position, question] : placed) mixed.push_back(std::move(question));
  return mixed;
}

std::vector<CurriculumQuestion> ConceptQuestions(const ConceptDraft& draft, const Names& names) {
  if (!draft.words.empty()) return MakeSpellingQuestions(draft.words, draft.wordHint);
  std::vector<CurriculumQuestion> questions, placement;
  std::set<std::string> made;
  for (const auto& level : draft.levels) {
    for (const QuestionRule& rule : level) {
      if (rule.placement) placement = MakeQuestions(rule, names, made);
    }
  }
  for (auto level : draft.levels) {
    std::erase_if(level, [](const QuestionRule& rule) { return rule.placement; });
    std::ranges::move(MixLevel(level, names, made), std::back_inserter(questions));
  }
  questions.insert(questions.begin() + std::min(placementPosition, questions.size()), placement.begin(),
                   placement.end());
  return questions;
}

CurriculumConcept FinishConcept(const ConceptDraft& draft, const Names& names) {
  auto fill = [&](const std::string& text) { return Fill(text, names, Commas::Thousands); };
  CurriculumConcept finished{std::stoi(fill(draft.id)), fill(draft.age), fill(draft.title), fill(draft.about),
                             fill(draft.topic)};
  if (!finished.age.contains('.')) finished.age += ".0";
  finished.countries = SplitOutside(fill(draft.countries), ' ');
  finished.questions = ConceptQuestions(draft, names);
  return finished;
}

void ReadFile(const std::filesystem::path& path, bool wordLists, std::vector<CurriculumConcept>& concepts) {
  CurriculumReader reader(wordLists);
  std::ifstream file(path);
  std::string line, problems;  // all of them, so that an author can mend them in one go
  for (int number = 1; std::getline(file, line); ++number) {
    try {
      reader.place = fmt::format("{}:{}", path.string(), number);
      reader.ReadLine(line);
    } catch (const std::exception& problem) {
      problems += fmt::format("{}:{}: {}\n", path.string(), number, problem.what());
    }
  }
  for (const ConceptDraft& draft : reader.drafts) {
    for (const Names& names : EveryValue(draft.repeat)) {
      try {
        concepts.push_back(FinishConcept(draft, names));
      } catch (const std::exception& problem) {
        problems += fmt::format("{}, concept {}: {}\n", path.string(), draft.id, problem.what());
      }
    }
  }
  if (!problems.empty()) throw std::runtime_error(problems);
}

}  // namespace

std::vector<CurriculumConcept> ReadCurriculum(const std::string& folder, CurriculumProduct product) {
  std::vector<std::filesystem::path> files;
  for (auto& entry : std::filesystem::directory_iterator(folder)) {
    std::string name = entry.path().filename();
    if (name.starts_with(filePrefixes[static_cast<int>(product)]) && name.ends_with(".txt"))
      files.push_back(entry.path());
  }
  std::ranges::sort(files);
  std::vector<CurriculumConcept> concepts;
  for (auto& file : files) ReadFile(file, product == CurriculumProduct::Spelling, concepts);
  return concepts;
}
