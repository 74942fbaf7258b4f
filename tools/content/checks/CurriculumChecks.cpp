// Checks that need several concepts.
#include "CurriculumChecks.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "RowText.h"
#include "engine/values/Pattern.h"
#include "tools/content/ContentKind.h"
#include "tools/content/curriculum/ContentDatabase.h"
#include "tools/content/curriculum/QuestionRule.h"
#include "tools/content/curriculum/SpellingWords.h"
#include "tools/content/questions/ProductNames.h"
#include "tools/content/questions/Samples.h"

namespace {

constexpr int conceptsOfAYear = 20, lastYear = 8;

int FirstId(CurriculumProduct product) {
  return product == CurriculumProduct::Spelling ? 5001 : int(product) * 1000 + 1;
}
int FileYear(const CurriculumConcept& learned) { return std::min(SchoolYear(learned), lastYear); }

// Returns the age that this concept must have, or "" if there's no such concept. Ages go up in steps of 0.05 years.
// Concepts in the second row (see Curriculum.h) are 0.02 years above those in the first.
std::string AgeOf(CurriculumProduct product, int id) {
  bool isSecond = IsInSecondRow(id);
  int place = id - FirstId(product) - (isSecond ? secondRow : 0), count = 9 * conceptsOfAYear + (isSecond ? 0 : 1);
  if (place < 0 || place >= count || (isSecond && product == CurriculumProduct::Spelling)) return "";
  return fmt::format("{:.2f}", (isSecond ? 4.02 : 4) + double(place) / conceptsOfAYear);
}

void CheckHead(CurriculumProduct product, const CurriculumConcept& learned, Problems& problems) {
  std::string age = AgeOf(product, learned.id);
  int year = FileYear(learned);
  std::string file = year ? fmt::format("year-{}.txt", year) : "reception.txt";
  if (age.empty()) problems.Add(learned.place, fmt::format("{} has no concept {}", ProductName(product), learned.id));
  else if (learned.age != age)
    problems.Add(learned.place, fmt::format("expected \"concept {}, age {}\"", learned.id, age));
  else if (!learned.place.contains("/" + file + ":")) problems.Add(learned.place, "this concept belongs in " + file);
  if (learned.about.empty() || learned.topic.empty())
    problems.Add(learned.place, R"(this concept needs "about:" and "topic:")");
}

// Checks that each row of concepts is complete and has no duplicates. Spelling has only one row.
void CheckYearIsWhole(CurriculumProduct product, int year, const std::vector<CurriculumConcept>& concepts,
                      Problems& problems) {
  for (int row : {0, secondRow}) {
    if (row != 0 && product == CurriculumProduct::Spelling) continue;
    int first = FirstId(product) + row + year * conceptsOfAYear;
    int last = first + conceptsOfAYear - (year == lastYear && row == 0 ? 0 : 1);  // the last year includes age 13.00
    std::map<int, std::string> places;
    for (const CurriculumConcept& learned : concepts) {
      if (learned.id < first || learned.id > last) continue;
      if (!places.emplace(learned.id, learned.place).second)
        problems.Add(learned.place, fmt::format("concept {} is already at {}", learned.id, places[learned.id]));
    }
    for (int id = first; id <= last; ++id)
      if (!places.contains(id))
        problems.Add(places.empty() ? ProductName(product) : places.begin()->second,
                     fmt::format("its year also needs \"concept {}, age {}\"", id, AgeOf(product, id)));
  }
}

void CheckComprehension(const std::vector<CurriculumConcept>& concepts, Problems& problems) {
  for (int year = 2; year <= lastYear; ++year) {
    std::vector<const CurriculumConcept*> ofYear;
    for (const CurriculumConcept& learned : concepts)
      if (FileYear(learned) == year) ofYear.push_back(&learned);
    auto isReading = [](auto* learned) { return learned->topic == "Reading comprehension"; };
    size_t fewest = ofYear.size() / conceptsOfAYear * 4;
    if (size_t(std::ranges::count_if(ofYear, isReading)) < fewest)
      problems.Add(ofYear.front()->place,
                   fmt::format("its year needs {} concepts of \"Reading comprehension\"", fewest));
  }
}

// Returns true if the concept teaches this statutory entry. In spelling, it must be one of the words to spell. In other
// products, a question, answer or hint must contain it or its plural.
bool Teaches(CurriculumProduct product, const CurriculumConcept& learned, const std::string& entry,
             const Pattern& term) {
  return std::ranges::any_of(learned.questions, [&](const CurriculumQuestion& row) {
    if (product == CurriculumProduct::Spelling) return SpelledWord(row) == entry;
    return term.IsFoundIn(row.question + "\n" + row.a + "\n" + row.hint);
  });
}

CurriculumDemands ReadDemands() {
  static const Pattern lessonHead(R"(^lesson (\d{1,8})\b)", Pattern::IgnoreCase);
  CurriculumDemands demands{.statutory = ReadStatutoryLists(LinesOf(FilesBelow("content/words/statutory")))};
  for (std::string& word : Pieces(ReadSource("/usr/share/dict/british-english"), '\n'))
    demands.dictionary.insert(std::move(word));
  for (const SourceLine& line : LinesOf(FilesBelow("content/lessons", ".txt")))
    if (auto head = lessonHead.Find(line.text); head && !line.indented) demands.lessons.insert(std::stoi((*head)[1]));
  return demands;
}

}  // namespace

std::vector<StatutoryList> ReadStatutoryLists(const SourceLines& lines) {
  static const Pattern form(R"(^([a-z]+) (\d): (.+)$)");
  std::vector<StatutoryList> lists;
  ReadLines(lines, [&](const SourceLine& line) {
    auto found = form.Find(line.text);
    if (!found) line.Refuse("expected \"PRODUCT YEAR: word, word\"");
    lists.push_back(
        {ProductsNamed((*found)[1]).at(0), std::stoi((*found)[2]), SplitOutside((*found)[3], ','), line.Place()});
  });
  return lists;
}

void CheckHeads(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts, Problems& problems) {
  for (const CurriculumConcept& learned : concepts) CheckHead(product, learned, problems);
  for (size_t i = 1; i < concepts.size(); ++i)
    if (std::stod(concepts[i].age) < std::stod(concepts[i - 1].age))
      problems.Add(concepts[i].place, "the concept before this one has a higher age");
  for (int year = 0; year <= lastYear; ++year) CheckYearIsWhole(product, year, concepts, problems);
  if (product == CurriculumProduct::English) CheckComprehension(concepts, problems);
}

void CheckStatutory(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts,
                    const CurriculumDemands& demands, Problems& problems) {
  for (const StatutoryList& list : demands.statutory) {
    auto isInTime = [&](const CurriculumConcept& learned) { return FileYear(learned) <= list.year; };
    if (list.product != product) continue;
    for (const std::string& entry : list.entries) {
      Pattern term("\\b" + entry + "(?:e?s)?\\b", Pattern::IgnoreCase);
      auto teaches = [&](auto& learned) { return isInTime(learned) && Teaches(product, learned, entry, term); };
      if (std::ranges::none_of(concepts, teaches))
        problems.Add(list.place, fmt::format("\"{}\" must be in a concept by the end of year {}", entry, list.year));
    }
  }
}

void CheckWordsComeTwiceAtMost(const std::vector<CurriculumConcept>& concepts, Problems& problems) {
  std::map<std::string, std::set<int>> conceptsOfWords;
  for (const CurriculumConcept& learned : concepts) {
    for (const CurriculumQuestion& question : learned.questions) {
      std::set<int>& ids = conceptsOfWords[SpelledWord(question)];
      if (ids.insert(learned.id).second && ids.size() > 2)
        problems.Add(question.place, fmt::format("\"{}\" is already in {} and {}", SpelledWord(question), *ids.begin(),
                                                 *std::next(ids.begin())));
    }
  }
}

void CheckStylesAreUsed(const std::vector<CurriculumConcept>& concepts, const std::vector<CurriculumQuestion>& samples,
                        Problems& problems) {
  std::map<std::string, std::multiset<int>> years;  // the school year of every use
  for (const CurriculumConcept& learned : concepts)
    for (size_t i = 0; i < std::min<size_t>(20, learned.questions.size()); ++i)
      years[learned.questions[i].type].insert(FileYear(learned));
  // Exceptions: styles that only samples use, second names for a style, and puzzles that seldom teach anything.
  std::set<std::string> passed = {"operationusa", "copy", "t/f", "ftrace", "jigsaw", "match"};
  for (const CurriculumQuestion& sample : samples) {
    const std::multiset<int>& uses = years[sample.type];
    size_t yearCount = std::set(uses.begin(), uses.end()).size();
    if (passed.insert(sample.type).second && (uses.size() < 12 || yearCount < 3))
      problems.Add(sample.place, fmt::format("\"{}\" must be used twelve times and in three years, not {} times in {}",
                                             sample.type, uses.size(), yearCount));
  }
}

static void CheckCurriculum(PackagePart&) {
  CurriculumDemands demands = ReadDemands();
  Problems problems;
  std::vector<CurriculumConcept> all;
  for (CurriculumProduct product : ProductsNamed("maths english spelling")) {
    std::vector<CurriculumConcept> concepts = ReadCurriculum("content/questions", product);
    CheckHeads(product, concepts, problems);
    for (const CurriculumConcept& learned : concepts) CheckConcept(product, learned, demands, problems);
    CheckAnswersCannotBeGuessed(product, concepts, problems);
    CheckStatutory(product, concepts, demands, problems);
    if (product == CurriculumProduct::Spelling) CheckWordsComeTwiceAtMost(concepts, problems);
    std::ranges::move(concepts, std::back_inserter(all));
  }
  std::vector<CurriculumQuestion> samples;
  for (auto& [product, rows] : ReadSamples(LinesOf(FilesBelow("content/questions/samples", ".txt"))))
    std::ranges::move(rows, std::back_inserter(samples));
  CheckStylesAreUsed(all, samples, problems);
  problems.ThrowIfAny();
}
CONTENT_CHECK(CheckCurriculum, "curriculum", "content/questions", "content/words/statutory", "content/lessons")
