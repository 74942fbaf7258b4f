#include "TuningDocuments.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

#include "ContentDatabase.h"

namespace {

// How an average child does in each concept: the placement compares every answer with it.
std::string AverageResponses(const std::vector<CurriculumConcept>& concepts) {
  std::vector<std::string> entries;
  for (auto& learned : concepts) {
    entries.push_back(
        fmt::format(R"(  {{"conceptId":{},"kelvraAge":{},"timeTaken":20,"attempts":1.5}})", learned.id, learned.age));
  }
  return fmt::format("{{\"data\":[\n{}\n]}}\n", fmt::join(entries, ",\n"));
}

// Six questions from different concepts of a level, each a little further on.
std::vector<int> SampleIds(const std::vector<int>& concepts) {
  std::vector<int> ids;
  for (size_t i = 0; i < 6; ++i) ids.push_back(concepts[i * concepts.size() / 6] * 1000 + 1 + static_cast<int>(i) * 2);
  return ids;
}

// A level is a school year; the reception class is part of the first.
std::string SampleQuestions(const std::vector<CurriculumConcept>& concepts) {
  std::map<int, std::vector<int>> levels;
  for (auto& learned : concepts) {
    if (!learned.topic.empty()) levels[std::max(1, SchoolYear(learned))].push_back(learned.id);
  }
  std::string lines;
  for (auto& [level, ids] : levels) lines += fmt::format(",\n  \"{}\":[{}]", level, fmt::join(SampleIds(ids), ","));
  return fmt::format("{{\"eng\":{{\n  \"fallback\":1{}\n}}}}\n", lines);
}

}  // namespace

std::map<std::string, std::string> MakeTuningDocuments(CurriculumProduct product,
                                                       const std::vector<CurriculumConcept>& concepts) {
  const char* const suffixes[] = {"", "Maths", "English", "Tables", "Spell"};
  std::string suffix = suffixes[static_cast<int>(product)];
  std::map<std::string, std::string> documents = {{"SampleQuestions" + suffix + ".json", SampleQuestions(concepts)}};
  if (product != CurriculumProduct::Tables) {
    documents["AverageResponses" + suffix + ".json"] = AverageResponses(concepts);
  }
  return documents;
}
