#include "state/document/MistakeMemory.h"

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

static void UndoResponse(ConceptMistakes& mistakes, const QuestionResponse& response, bool exerciseRecordsIds,
                         const MarkingParameters& marking) {
  if (response.grade > 0 && exerciseRecordsIds) RemoveFirst(mistakes.mistakeIds, response.question->id);
  mistakes.mistakeCount -= MistakeCountChange(marking, response.grade);
}

static void AddResponse(ConceptMistakes& mistakes, const QuestionResponse& response, bool exerciseRecordsIds,
                        const MarkingParameters& marking) {
  if (response.grade > 0 && exerciseRecordsIds) mistakes.mistakeIds.push_back(response.question->id);
  if (response.grade == 0) RemoveFirst(mistakes.mistakeIds, response.question->id);
  mistakes.mistakeCount += MistakeCountChange(marking, response.grade);
}

// Moves on to the next question. At the end, starts over at question 11, the first one that is kept for practice.
static void AdvanceQuestionNumber(ConceptMistakes& mistakes, int questionNumber, int highest) {
  mistakes.questionNumber = std::max(mistakes.questionNumber, questionNumber + 1);
  if (highest > 0 && mistakes.questionNumber >= highest) mistakes.questionNumber = 11;
}

static Task<std::map<int, int>> HighestQuestionNumberByConcept(std::vector<QuestionResponse> responses) {
  std::vector<int> concepts;
  for (auto& response : responses) {
    if (response.question && !StateValues::Contains(concepts, response.question->concept_id)) {
      concepts.push_back(response.question->concept_id);
    }
  }
  if (!QuestionDAO::Instance) co_return std::map<int, int>();
  co_return co_await QuestionDAO::Instance->GetMaximumQuestionNumbersFromConceptIds(concepts);
}

bool MistakeMemory::RemembersMistakesOf(ExerciseKind exercise) {
  return !BuildSettings::IsCurrentProduct(Constants::TABLES) && !exercise.IsAssignment() &&
         exercise != ExerciseNames::sampleQuestions;
}

Task<void> MistakeMemory::Update(ExerciseKind exercise, std::vector<QuestionResponse> responses,
                                 std::vector<QuestionResponse> earlierResponses) {
  MarkingParameters marking = LoadMarkingParameters();
  std::map<int, int> highest;
  if (AsksQuestionsInOrder(exercise)) highest = co_await HighestQuestionNumberByConcept(responses);

  auto all = CurrentStateManager::GetConceptMistakes();
  bool keepsIds = RecordsMistakeIds(exercise);
  for (auto& response : responses) {
    if (!response.question || response.question->concept_id == -1) continue;
    const Question& question = *response.question;
    auto earlier = std::ranges::find_if(earlierResponses, [&](const QuestionResponse& each) {
      return each.question && each.question->id == question.id;
    });
    if (earlier != earlierResponses.end() && all.contains(question.concept_id)) {
      UndoResponse(all[question.concept_id], *earlier, keepsIds, marking);
    }
    ConceptMistakes& mistakes = all[question.concept_id];
    AddResponse(mistakes, response, keepsIds, marking);
    if (AsksQuestionsInOrder(exercise))
      AdvanceQuestionNumber(mistakes, question.question_number, highest[question.concept_id]);
  }
  CurrentStateManager::SetJsonProperty(StateKeys::conceptMistakes, all);
}
