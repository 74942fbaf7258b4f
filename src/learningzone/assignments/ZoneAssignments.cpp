#include "learningzone/assignments/ZoneAssignments.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/helpers/StringExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/values/Clock.h"
#include "engine/values/culture/Culture.h"
#include "learningzone/ILearningZone.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"

COMPONENT(ZoneAssignments)

Task<void> ZoneAssignments::RefreshIfNeeded() {
  if (!updatedAssignments) co_await GetAssignments();
  updatedAssignments = false;
}

Task<void> ZoneAssignments::GetAssignments() {
  if (!UserManager::HasAccount()) co_return;
  auto reply = co_await NetworkManager::Instance->GetAssignments(
      UserManager::student->id, UserManager::student->api_token, BuildSettings::Instance->productId);
  if (!reply.error && reply.data) co_await InsertAssignments(*reply.data);
}

static bool HasAssignment(const std::vector<AddedExtra>& assignments, int id) {
  return std::ranges::find(assignments, id, &AddedExtra::id) != assignments.end();
}

// Returns the assignments that were finished on this device, but are still open on the backend.
static std::vector<int> UnsyncedFinishedIds(const std::vector<AddedExtra>& assignments) {
  std::vector<int> open, finished;
  for (const AddedExtra& assignment : assignments)
    if (assignment.completed == 0) open.push_back(assignment.id);
  for (const AddedExtra& stored : QuestionDAO::Instance->GetAssignmentsFromIds(open))
    if (stored.completed == 1) finished.push_back(stored.id);
  return finished;
}

// Makes assignments available if they're due by the backend's clock. On a tablet whose clock is behind, an assignment
// that a teacher has just set would still be in the future.
static void CorrectDueDates(std::vector<AddedExtra>& assignments, int64_t serverTime) {
  const UtcTime now = Clock::Utc();
  for (AddedExtra& assignment : assignments) {
    const UtcTime date = ParseUtcOrEarliest(assignment.date_to_show);
    if (date > now && ToUnixSeconds(date) <= serverTime) assignment.date_to_show = Culture::Invariant().FormatDate(now);
  }
}

Task<void> ZoneAssignments::InsertAssignments(std::vector<AddedExtra> assignments) {
  if (!UserManager::HasAccount()) co_return;
  const int child = UserManager::student->id;
  const std::string token = UserManager::student->api_token;
  QuestionDAO& storage = *QuestionDAO::Instance;

  const std::vector<int> finished = UnsyncedFinishedIds(assignments);
  if (!finished.empty()) NetworkManager::Instance->UploadExerciseAttemptBacklog();
  for (int id : finished) {
    auto reply = co_await NetworkManager::Instance->RemoveAssignment(child, token, id);
    if (!reply.error) storage.DeleteAssignment(id);
    std::erase_if(assignments, [=](const AddedExtra& assignment) { return assignment.id == id; });
  }

  const std::vector<AddedExtra> stored = co_await storage.GetAssignments(child);
  for (const AddedExtra& old : stored) {
    const bool isWaiting = std::ranges::find(finished, old.id) != finished.end();  // not yet removed on the backend
    if (!isWaiting && !HasAssignment(assignments, old.id)) storage.DeleteAssignment(old.id);
  }
  if (const auto& startData = zone->load->initialDataSnapshot) CorrectDueDates(assignments, startData->timestamp_unix);
  storage.InsertAssignments(assignments);
  for (const AddedExtra& assignment : assignments) {
    if (assignment.concept_)
      storage.InsertOrUpdateQuestionsAndConcepts(assignment.concept_->questions, {*assignment.concept_});
  }
  updatedAssignments = true;
}
