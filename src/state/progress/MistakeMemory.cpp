#include "state/progress/MistakeMemory.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "data/QuestionDAO.h"
#include "data/records/MarkingParameters.h"
#include "engine/values/Log.h"
#include "state/ExerciseNames.h"
#include "state/document/CurrentStateManager.h"

// If the parameters can't be read, all of them are 0, so exercises don't change the number of mistakes.
static MarkingParameters LoadMarkingParameters() {
  try {
    return Util::LoadJson<MarkingParameters>("MarkingParameters", BuildSettings::Instance->productId);
  } catch (const JsonError& error) {
    Log::Error("The marking parameters can't be read: {}", error.what());
    return {};
  }
}

static int MistakeCountChange(const MarkingParameters& marking, int grade) {
  const int changes[] = {marking.correctFirst, marking.correctSecond, marking.correctThird, marking.incorrect};
  return changes[std::clamp(grade, 0, 3)];
}

static void RemoveFirst(std::vector<int64_t>& ids, int64_t id) {
  auto found = std::ranges::find(ids, id);
  if (found != ids.end()) ids.erase(found);
}

static bool RecordsMistakeIds(ExerciseKind exercise) {
  return exercise == ExerciseNames::xADay || exercise == ExerciseNames::newThisWeek ||
         exercise == ExerciseNames::revise || exercise.IsWords();
}

static bool AsksQuestionsInOrder(ExerciseKind exercise) {
  return exercise == ExerciseNames::xADay || exercise == ExerciseNames::revise;
}

// A response's grade is the number of wrong answers, or 3 if the question was skipped or marked as tricky.
static bool HasMistake(const QuestionResponse& response) { return response.grade > 0; }

// Doesn't bring back an ID that a right answer has removed, because we no longer know if there was one.
static void UndoResponse(ConceptMistakes& mistakes, const QuestionResponse& response, bool exerciseRecordsIds,
                         const MarkingParameters& marking) {
  if (HasMistake(response) && exerciseRecordsIds) RemoveFirst(mistakes.mistakeIds, response.question->id);
  mistakes.mistakeCount -= MistakeCountChange(marking, response.grade);
}

static void AddResponse(ConceptMistakes& mistakes, const QuestionResponse& response, bool exerciseRecordsIds,
                        const MarkingParameters& marking) {
  if (!HasMistake(response)) RemoveFirst(mistakes.mistakeIds, response.question->id);
  else if (exerciseRecordsIds) mistakes.mistakeIds.push_back(response.question->id);
  mistakes.mistakeCount += MistakeCountChange(marking, response.grade);
}

// Moves on to the next question. If only the last one is left, starts over where a new record does.
static void AdvanceQuestionNumber(ConceptMistakes& mistakes, int questionNumber, int lastNumber) {
  mistakes.questionNumber = std::max(mistakes.questionNumber, questionNumber + 1);
  const bool isAtEnd = lastNumber > 0 && mistakes.questionNumber >= lastNumber;
  if (isAtEnd) mistakes.questionNumber = ConceptMistakes().questionNumber;
}

// Returns the number of each concept's last question, so that AdvanceQuestionNumber knows when to start over.
static Task<std::map<int, int>> LastQuestionNumberByConcept(std::vector<QuestionResponse> responses) {
  std::vector<int> conceptIds;
  for (const QuestionResponse& response : responses) {
    if (!response.question) continue;
    const int conceptId = response.question->concept_id;
    if (!StateValues::Contains(conceptIds, conceptId)) conceptIds.push_back(conceptId);
  }
  if (!QuestionDAO::Instance) co_return std::map<int, int>();
  co_return co_await QuestionDAO::Instance->GetMaximumQuestionNumbersFromConceptIds(conceptIds);
}

bool MistakeMemory::RemembersMistakesOf(ExerciseKind exercise) {
  return !BuildSettings::IsCurrentProduct(Constants::TABLES) && !exercise.IsAssignment() &&
         exercise != ExerciseNames::sampleQuestions;
}

// Returns null if the question wasn't asked.
static const QuestionResponse* FindResponse(const std::vector<QuestionResponse>& responses, int64_t questionId) {
  for (const QuestionResponse& response : responses) {
    if (response.question && response.question->id == questionId) return &response;
  }
  return nullptr;
}

Task<void> MistakeMemory::Update(ExerciseKind exercise, std::vector<QuestionResponse> responses,
                                 std::vector<QuestionResponse> earlierResponses) {
  const MarkingParameters marking = LoadMarkingParameters();
  const bool asksInOrder = AsksQuestionsInOrder(exercise);
  const bool recordsIds = RecordsMistakeIds(exercise);
  std::map<int, int> lastNumbers;
  if (asksInOrder) lastNumbers = co_await LastQuestionNumberByConcept(responses);

  constexpr int noConcept = -1;
  auto mistakesByConcept = CurrentStateManager::GetConceptMistakes();
  for (const QuestionResponse& response : responses) {
    if (!response.question || response.question->concept_id == noConcept) continue;
    const Question& question = *response.question;
    const bool hasRecord = mistakesByConcept.contains(question.concept_id);
    ConceptMistakes& mistakes = mistakesByConcept[question.concept_id];

    // If the child has repeated the exercise, the new answer replaces the earlier one. Without a record, there's
    // nothing to undo.
    const QuestionResponse* earlierResponse = FindResponse(earlierResponses, question.id);
    if (earlierResponse && hasRecord) UndoResponse(mistakes, *earlierResponse, recordsIds, marking);
    AddResponse(mistakes, response, recordsIds, marking);
    if (asksInOrder) AdvanceQuestionNumber(mistakes, question.question_number, lastNumbers[question.concept_id]);
  }
  CurrentStateManager::SetJsonProperty(StateKeys::conceptMistakes, mistakesByConcept);
}
