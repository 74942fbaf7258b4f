#include <algorithm>

#include "data/QuestionDAO.h"
#include "engine/values/Clock.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/WorkRecordManager.h"

// Returns the age of the next lesson, or nullopt if the child has finished them all.
static std::optional<Decimal> NextAge(const std::vector<Concept>& concepts, int finishedConcept, Decimal age) {
  // Lessons before the finished one were skipped because the child had done them recently. Don't go back to them.
  const auto finished = std::ranges::find(concepts, finishedConcept, &Concept::id);
  const Decimal reachedAge = finished == concepts.end() ? age : finished->kelvra_age.value_or(age);

  std::optional<Decimal> nextAge;
  for (const Concept& candidate : concepts) {
    if (candidate.id == finishedConcept || !candidate.kelvra_age) continue;
    const Decimal candidateAge = *candidate.kelvra_age;
    const bool isAhead = candidateAge > age && candidateAge >= reachedAge;
    if (isAhead && (!nextAge || candidateAge < *nextAge)) nextAge = candidateAge;
  }
  return nextAge;
}

// Congratulates the child, because there are no more lessons.
static void FinishLastLesson(const std::vector<Concept>& concepts, Decimal age) {
  // Raise the child's learning age to the top, or the last lesson would be offered again.
  const Decimal topAge = std::ranges::max(concepts, {}, &Concept::kelvra_age).kelvra_age.value_or(age);
  if (topAge > age) CurrentStateManager::SetJsonProperty(StateKeys::kelvraAge, topAge);
  SceneParameters::viewToShow = "AppCompletion";
  CurrentStateManager::SetJsonProperty(StateKeys::appCompletionMessageShown, true);
  CurrentStateManager::SetJsonProperty(StateKeys::appCompletionIsNews, true);
}

Task<void> WorkRecordManager::AdvanceKelvraAge(int finishedConcept) {
  if (!QuestionDAO::Instance) co_return;
  const auto concepts = co_await QuestionDAO::Instance->GetAllConceptIdsAndKelvraAgesWithColumns(
      /*columns=*/{}, /*countryId=*/-1, /*shouldReattempt=*/true, /*includeAssignmentOnly=*/false);
  if (concepts.empty()) co_return;  // the query has failed

  const Decimal age = CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge);
  const std::optional<Decimal> nextAge = NextAge(concepts, finishedConcept, age);
  if (!nextAge) co_return FinishLastLesson(concepts, age);

  CurrentStateManager::SetJsonProperty(StateKeys::kelvraAge, *nextAge);
  // Lessons may have been added since the child finished them all. Clear this flag, because it would stop the last new
  // lesson from being offered.
  CurrentStateManager::RemoveJsonProperty(StateKeys::appCompletionMessageShown);
}

// Returns the open assignment with this concept, or null. If there are several, prefers the one that the child has
// chosen, because the answers are uploaded for that one.
static AddedExtra* FindOpenAssignment(std::vector<AddedExtra>& assignments, int conceptId,
                                      std::optional<int> chosenId) {
  AddedExtra* firstOpen = nullptr;
  for (AddedExtra& assignment : assignments) {
    const bool isOpen = assignment.completed == 0 && assignment.concept_id == conceptId &&
                        ParseUtcOrEarliest(assignment.date_to_show) <= Clock::Utc();
    if (!isOpen) continue;
    if (assignment.id == chosenId) return &assignment;
    if (!firstOpen) firstOpen = &assignment;
  }
  return firstOpen;
}

Task<void> WorkRecordManager::RemoveAddedExtras(int finishedConcept) {
  if (!UserManager::student || !QuestionDAO::Instance) co_return;
  const int studentId = UserManager::student->id;
  const std::string apiToken = UserManager::student->api_token;
  const std::optional<int> chosenId = SceneParameters::assignmentId;

  auto assignments = co_await QuestionDAO::Instance->GetAssignments(studentId);
  AddedExtra* finished = FindOpenAssignment(assignments, finishedConcept, chosenId);
  if (!finished) co_return;
  const int finishedId = finished->id;
  finished->completed = 1;
  QuestionDAO::Instance->InsertAssignments(assignments);

  // Only delete the assignment once the backend knows that it's completed. Until then, it would send it again.
  if (!NetworkManager::Instance) co_return;
  const auto reply = co_await NetworkManager::Instance->RemoveAssignment(studentId, apiToken, finishedId);
  if (!reply.error && QuestionDAO::Instance) QuestionDAO::Instance->DeleteAssignment(finishedId);
}
