#include "TuningDocuments.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <sstream>

#include "ContentDatabase.h"
#include "tools/content/LineReader.h"
#include "tools/content/questions/ProductNames.h"

namespace {

// Returns how an average child does in each concept. The placement test compares every answer with it. We assume the
// same time and number of attempts for all concepts.
std::string AverageResponses(const std::vector<CurriculumConcept>& concepts) {
  constexpr int seconds = 20;
  constexpr double attempts = 1.5;
  std::vector<std::string> entries;
  for (auto& learned : concepts) {
    entries.push_back(fmt::format(R"(  {{"conceptId":{},"kelvraAge":{},"timeTaken":{},"attempts":{}}})", learned.id,
                                  learned.age, seconds, attempts));
  }
  return fmt::format("{{\"data\":[\n{}\n]}}\n", fmt::join(entries, ",\n"));
}

bool HasQuestion(const std::vector<CurriculumConcept>& concepts, int id) {
  return std::ranges::any_of(concepts, [&](const CurriculumConcept& learned) {
    const int64_t firstId = QuestionId(learned.id, 1);
    return id >= firstId && id < firstId + std::ssize(learned.questions);
  });
}

std::vector<int> ReadIds(const NamedLine& year, const std::vector<CurriculumConcept>& concepts) {
  std::vector<int> ids;
  std::istringstream words(year.text);
  for (int id = 0; words >> id;) {
    if (!HasQuestion(concepts, id)) year.line.Refuse(fmt::format("there is no question {}", id));
    ids.push_back(id);
  }
  if (!words.eof()) year.line.Refuse("expected question numbers");
  return ids;
}

// Returns the sample questions by level, which is the school year: 3 in "maths 3 = 1067031 …".
std::string SampleQuestions(const SourceLines& visitors, CurriculumProduct product,
                            const std::vector<CurriculumConcept>& concepts) {
  const std::string begin = ProductName(product) + " ";
  std::string levels;
  for (const NamedLine& year : ReadNamedLines(visitors)) {
    if (!year.name.starts_with(begin)) continue;
    const std::string level = year.name.substr(begin.size());
    const std::vector<int> ids = ReadIds(year, concepts);
    levels += fmt::format(",\n  \"{}\":[{}]", level, fmt::join(ids, ","));
  }
  return fmt::format("{{\"eng\":{{\n  \"fallback\":3{}\n}}}}\n", levels);
}

}  // namespace

std::map<std::string, std::string> MakeTuningDocuments(const std::filesystem::path& questions,
                                                       CurriculumProduct product,
                                                       const std::vector<CurriculumConcept>& concepts) {
  const std::string suffix = DocumentSuffix(product);
  std::map<std::string, std::string> documents;

  // Visitors can try a few questions without an account.
  const SourceLines questionsForVisitors = LinesOf({questions / "visitors.txt"});
  documents["SampleQuestions" + suffix + ".json"] = SampleQuestions(questionsForVisitors, product, concepts);

  // Only the placement test compares a child with the average.
  const bool hasPlacementTest = product != CurriculumProduct::Tables;
  if (hasPlacementTest) documents["AverageResponses" + suffix + ".json"] = AverageResponses(concepts);
  return documents;
}
