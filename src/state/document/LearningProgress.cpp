#include <algorithm>

#include "data/QuestionDAO.h"
#include "engine/values/Clock.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/WorkRecordManager.h"

Task<void> WorkRecordManager::AdvanceKelvraAge(int finishedConcept) {
  if (!QuestionDAO::Instance) co_return;
  auto concepts = co_await QuestionDAO::Instance->GetAllConceptIdsAndKelvraAgesWithColumns({}, -1, true, false);
  if (concepts.empty()) co_return;  // the query has failed

  auto age = CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge);
  // Lessons before the finished one were skipped because the child had done them recently. Don't go back to them.
  auto finished = std::ranges::find(concepts, finishedConcept, &Concept::id);
  const Decimal reached = finished == concepts.end() ? age : finished->kelvra_age.value_or(age);
  std::optional<Decimal> next;
  for (auto& each : concepts) {
    if (each.id == finishedConcept || !each.kelvra_age) continue;
    if (*each.kelvra_age <= age || *each.kelvra_age < reached) continue;
    if (!next || *each.kelvra_age < *next) next = each.kelvra_age;
  }
  if (next) {
    CurrentStateManager::SetJsonProperty(StateKeys::kelvraAge, *next);
    // Lessons may have been added since the child finished them all. Clear this flag, because it would stop the last
    // new lesson from being offered.
    CurrentStateManager::RemoveJsonProperty(StateKeys::appCompletionMessageShown);
  } else {
    // Set the top age, because the last lesson is offered until the child has reached that age.
    Decimal top = std::ranges::max(concepts, {}, &Concept::kelvra_age).kelvra_age.value_or(age);
    if (top > age) CurrentStateManager::SetJsonProperty(StateKeys::kelvraAge, top);
    SceneParameters::viewToShow = "AppCompletion";
    CurrentStateManager::SetJsonProperty(StateKeys::appCompletionMessageShown, true);
    CurrentStateManager::SetJsonProperty(StateKeys::appCompletionIsNews, true);
  }
}

Task<void> WorkRecordManager::RemoveAddedExtras(int finishedConcept) {
  if (!UserManager::student || !QuestionDAO::Instance) co_return;
  int studentId = UserManager::student->id;
  std::string apiToken = UserManager::student->api_token;
  std::optional<int> chosen = SceneParameters::assignmentId;  // the answers are uploaded for this assignment

  auto assignments = co_await QuestionDAO::Instance->GetAssignments(studentId);
  auto isOpen = [&](const AddedExtra& each) {
    return each.completed == 0 && each.concept_id == finishedConcept &&
           ParseUtcOrEarliest(each.date_to_show) <= Clock::Utc();
  };
  auto done =
      std::ranges::find_if(assignments, [&](const AddedExtra& each) { return each.id == chosen && isOpen(each); });
  if (done == assignments.end()) done = std::ranges::find_if(assignments, isOpen);
  if (done == assignments.end()) co_return;
  int id = done->id;
  done->completed = 1;
  QuestionDAO::Instance->InsertAssignments(assignments);

  if (!NetworkManager::Instance) co_return;
  auto reply = co_await NetworkManager::Instance->RemoveAssignment(studentId, apiToken, id);
  if (!reply.error && QuestionDAO::Instance) QuestionDAO::Instance->DeleteAssignment(id);
}
