#include "PackQuestions.h"

#include "ProductNames.h"
#include "QuestionClips.h"
#include "RowPictures.h"
#include "engine/values/JsonRecords.h"
#include "tools/content/ContentKind.h"
#include "tools/content/checks/RowCheck.h"

namespace {

// Above the IDs of all other questions, which are the concept's ID × 1000 + the question's number.
constexpr int64_t firstSampleId = 90'000'000;
constexpr int64_t sampleIdsOfAProduct = 100'000;

std::vector<CheckedRow> RowsToCheck(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts,
                                    const std::vector<CurriculumQuestion>& samples) {
  std::vector<CheckedRow> rows;
  for (const CurriculumConcept& learned : concepts) {
    for (size_t i = 0; i < learned.questions.size(); i++) {
      const bool isInPlacement = i + 1 == PlacementNumber(product);
      rows.push_back({learned.questions[i], product, isInPlacement});
    }
  }
  for (const CurriculumQuestion& sample : samples) rows.push_back({sample, product});
  return rows;
}

std::vector<Question> SampleRecords(CurriculumProduct product, const std::vector<CurriculumQuestion>& samples) {
  std::vector<Question> records;
  for (const CurriculumQuestion& row : samples) {
    int32_t number = int32_t(records.size()) + 1;
    records.push_back({.id = firstSampleId + int(product) * sampleIdsOfAProduct + number,
                       .question_number = number,
                       .question = row.question,
                       .question_type = row.type,
                       .a = row.a,
                       .b = row.b,
                       .c = row.c,
                       .d = row.d,
                       .hint = row.hint});
  }
  return records;
}

void CheckRows(const std::vector<CheckedRow>& rows) {
  Problems problems;
  for (const CheckedRow& row : rows) {
    problems.Try(row.place, [&] {
      const std::string problem = RowProblem(row);
      if (!problem.empty()) problems.Add(row.place, problem + " (" + row.question + " | " + row.a + ")");
    });
  }
  problems.ThrowIfAny();
}

// Replaces the shown text with what is read aloud, if that's different.
void TakeSpoken(std::vector<CurriculumQuestion>& questions) {
  for (CurriculumQuestion& row : questions)
    if (!row.say.empty()) row.question = row.say;
}

// Takes copies, because their texts change.
void AddSpeech(PackagePart& part, CurriculumProduct product, std::vector<CurriculumConcept> concepts,
               std::vector<CurriculumQuestion> samples) {
  TakeSpoken(samples);
  for (CurriculumConcept& learned : concepts) TakeSpoken(learned.questions);
  std::vector<Question> spokenQuestions = SampleRecords(product, samples);
  std::ranges::move(MakeContentRows(concepts).questions, std::back_inserter(spokenQuestions));
  for (auto& [key, spoken] : QuestionClips(product, spokenQuestions)) part.AddSpokenClip(key, spoken);
}

}  // namespace

void PackQuestionsOf(PackagePart& part, CurriculumProduct product, const std::vector<CurriculumConcept>& concepts,
                     const std::vector<CurriculumQuestion>& samples) {
  const std::vector<CheckedRow> rows = RowsToCheck(product, concepts, samples);
  CheckRows(rows);
  for (const CheckedRow& row : rows)
    for (const std::string& picture : PicturesOf(row)) part.UsePicture(picture, row.place);
  part.Add("text", "SampleRows/" + ProductName(product), ".json", ToJson(SampleRecords(product, samples)).Write());
  AddSpeech(part, product, concepts, samples);
}

static void PackQuestions(PackagePart& part) {
  SamplesByProduct samples = ReadSamples(LinesOf(FilesBelow("content/questions/samples", ".txt")));
  Problems problems;
  for (CurriculumProduct product : ProductsNamed("maths english tables spelling")) {
    problems.Try(ProductName(product), [&] {
      PackQuestionsOf(part, product, ReadCurriculum("content/questions", product), samples[product]);
    });
  }
  problems.ThrowIfAny();
}
CONTENT_KIND(PackQuestions, "questions", "content/questions", "content/speech/pronunciation.list")
