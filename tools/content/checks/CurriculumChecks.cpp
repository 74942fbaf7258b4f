// Checks that need several concepts.
#include "CurriculumChecks.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <ranges>

#include "RowText.h"
#include "engine/values/Pattern.h"
#include "tools/content/ContentKind.h"
#include "tools/content/curriculum/ContentDatabase.h"
#include "tools/content/curriculum/QuestionRule.h"
#include "tools/content/curriculum/SpellingWords.h"
#include "tools/content/questions/ProductNames.h"
#include "tools/content/questions/Samples.h"

namespace {

constexpr int conceptsOfAYear = 20;
constexpr int lastYear = 8;
constexpr int yearCount = lastYear + 1;  // the first is year 0, the reception class

int FirstId(CurriculumProduct product) {
  return product == CurriculumProduct::Spelling ? 5001 : int(product) * 1000 + 1;
}
int FileYear(const CurriculumConcept& learned) { return std::min(SchoolYear(learned), lastYear); }

// Concepts for all years, with consecutive IDs. Their ages go up in steps of 0.05 years.
struct ConceptRow {
  int firstId = 0;
  int count = 0;
  double firstAge = 0;
};

// Returns the first row of concepts and, except in spelling, the second one, for the ages in between.
std::vector<ConceptRow> RowsOf(CurriculumProduct product) {
  constexpr int count = yearCount * conceptsOfAYear;
  const int firstId = FirstId(product);
  std::vector<ConceptRow> rows = {{.firstId = firstId, .count = count + 1, .firstAge = 4}};  // ends with age 13.00
  if (product != CurriculumProduct::Spelling)
    rows.push_back({.firstId = firstId + secondRow, .count = count, .firstAge = 4.02});
  return rows;
}

// Returns the age that this concept must have, or "" if there's no such concept.
std::string AgeOf(CurriculumProduct product, int id) {
  for (const ConceptRow& row : RowsOf(product)) {
    const int index = id - row.firstId;
    if (index >= 0 && index < row.count) return fmt::format("{:.2f}", row.firstAge + double(index) / conceptsOfAYear);
  }
  return "";
}

void CheckHead(CurriculumProduct product, const CurriculumConcept& learned, Problems& problems) {
  const std::string age = AgeOf(product, learned.id);
  const int year = FileYear(learned);
  const std::string file = year == 0 ? "reception.txt" : fmt::format("year-{}.txt", year);
  if (age.empty()) problems.Add(learned.place, fmt::format("{} has no concept {}", ProductName(product), learned.id));
  else if (learned.age != age)
    problems.Add(learned.place, fmt::format("expected \"concept {}, age {}\"", learned.id, age));
  else if (!learned.place.contains("/" + file + ":")) problems.Add(learned.place, "this concept belongs in " + file);
  if (learned.about.empty() || learned.topic.empty())
    problems.Add(learned.place, R"(this concept needs "about:" and "topic:")");
}

// Checks that the year's part of each row is complete and has no duplicates. Age 13.00 belongs to the last year.
void CheckYearIsWhole(CurriculumProduct product, int year, const std::vector<CurriculumConcept>& concepts,
                      Problems& problems) {
  for (const ConceptRow& row : RowsOf(product)) {
    const int firstId = row.firstId + year * conceptsOfAYear;
    const int lastId = year == lastYear ? row.firstId + row.count - 1 : firstId + conceptsOfAYear - 1;

    std::map<int, std::string> places;
    for (const CurriculumConcept& learned : concepts) {
      if (learned.id < firstId || learned.id > lastId) continue;
      const auto [first, isNew] = places.emplace(learned.id, learned.place);
      if (!isNew) problems.Add(learned.place, fmt::format("concept {} is already at {}", learned.id, first->second));
    }

    const std::string placeOfYear = places.empty() ? ProductName(product) : places.begin()->second;
    for (int id = firstId; id <= lastId; ++id) {
      if (places.contains(id)) continue;
      problems.Add(placeOfYear, fmt::format("its year also needs \"concept {}, age {}\"", id, AgeOf(product, id)));
    }
  }
}

void CheckComprehension(const std::vector<CurriculumConcept>& concepts, Problems& problems) {
  for (int year = 2; year <= lastYear; ++year) {
    std::vector<const CurriculumConcept*> ofYear;
    for (const CurriculumConcept& learned : concepts)
      if (FileYear(learned) == year) ofYear.push_back(&learned);

    const size_t rows = ofYear.size() / conceptsOfAYear;
    const size_t fewest = rows * 4;
    const size_t count = std::ranges::count(ofYear, "Reading comprehension", &CurriculumConcept::topic);
    if (count < fewest)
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
  for (const SourceLine& line : LinesOf(FilesBelow("content/lessons", ".txt"))) {
    if (line.indented) continue;
    const auto head = lessonHead.Find(line.text);
    if (head) demands.lessons.insert(std::stoi((*head)[1]));
  }
  return demands;
}

}  // namespace

std::vector<StatutoryList> ReadStatutoryLists(const SourceLines& lines) {
  static const Pattern form(R"(^([a-z]+) (\d): (.+)$)");
  std::vector<StatutoryList> lists;
  ReadLines(lines, [&](const SourceLine& line) {
    const auto found = form.Find(line.text);
    if (!found) line.Refuse("expected \"PRODUCT YEAR: word, word\"");
    const CurriculumProduct product = ProductNamed((*found)[1]);
    const int year = std::stoi((*found)[2]);
    lists.push_back({product, year, /*entries=*/SplitOutsideBrackets((*found)[3], ','), line.Place()});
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
    if (list.product != product) continue;
    for (const std::string& entry : list.entries) {
      const Pattern term("\\b" + Pattern::Escape(entry) + "(?:e?s)?\\b", Pattern::IgnoreCase);
      const bool isTaught = std::ranges::any_of(concepts, [&](const CurriculumConcept& learned) {
        return FileYear(learned) <= list.year && Teaches(product, learned, entry, term);
      });
      if (!isTaught)
        problems.Add(list.place, fmt::format("\"{}\" must be in a concept by the end of year {}", entry, list.year));
    }
  }
}

void CheckWordsComeTwiceAtMost(const std::vector<CurriculumConcept>& concepts, Problems& problems) {
  std::map<std::string, std::set<int>> conceptsOfWords;
  for (const CurriculumConcept& learned : concepts) {
    for (const CurriculumQuestion& question : learned.questions) {
      const std::string word = SpelledWord(question);
      std::set<int>& ids = conceptsOfWords[word];
      const bool isNewConcept = ids.insert(learned.id).second;
      if (isNewConcept && ids.size() > 2)
        problems.Add(question.place,
                     fmt::format("\"{}\" is already in {} and {}", word, *ids.begin(), *std::next(ids.begin())));
    }
  }
}

void CheckStylesAreUsed(const std::vector<CurriculumConcept>& concepts, const std::vector<CurriculumQuestion>& samples,
                        Problems& problems) {
  constexpr size_t countedQuestions = 20;        // the lesson's, and the first ones that daily practice asks
  std::map<std::string, std::vector<int>> uses;  // the school year of each use, by style
  for (const CurriculumConcept& learned : concepts) {
    for (const CurriculumQuestion& question : learned.questions | std::views::take(countedQuestions))
      uses[question.type].push_back(FileYear(learned));
  }

  // These are styles that only samples use, second names for a style, and puzzles that seldom teach anything.
  const std::set<std::string> exceptions = {"operationusa", "copy", "t/f", "ftrace", "jigsaw", "match"};
  std::set<std::string> checkedStyles;
  for (const CurriculumQuestion& sample : samples) {
    const bool isFirstSample = checkedStyles.insert(sample.type).second;
    if (!isFirstSample || exceptions.contains(sample.type)) continue;
    const std::vector<int>& years = uses[sample.type];
    const size_t differentYears = std::set(years.begin(), years.end()).size();
    if (years.size() < 12 || differentYears < 3)
      problems.Add(sample.place, fmt::format("\"{}\" must be used twelve times and in three years, not {} times in {}",
                                             sample.type, years.size(), differentYears));
  }
}

static std::vector<CurriculumQuestion> SamplesOfAllProducts() {
  std::vector<CurriculumQuestion> samples;
  for (auto& [product, rows] : ReadSamples(LinesOf(FilesBelow("content/questions/samples", ".txt"))))
    std::ranges::move(rows, std::back_inserter(samples));
  return samples;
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
  CheckStylesAreUsed(all, SamplesOfAllProducts(), problems);
  problems.ThrowIfAny();
}
CONTENT_CHECK(CheckCurriculum, "curriculum", "content/questions", "content/words/statutory", "content/lessons")
