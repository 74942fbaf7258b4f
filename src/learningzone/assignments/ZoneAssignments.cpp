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

// Returns the IDs of the assignments that were finished on this device, but are still open on the backend.
static std::vector<int> UnsyncedFinishedIds(const std::vector<AddedExtra>& assignments) {
  std::vector<int> openIds;
  for (const AddedExtra& assignment : assignments) {
    if (assignment.completed == 0) openIds.push_back(assignment.id);
  }
  std::vector<int> finishedIds;
  for (const AddedExtra& stored : QuestionDAO::Instance->GetAssignmentsFromIds(openIds)) {
    if (stored.completed == 1) finishedIds.push_back(stored.id);
  }
  return finishedIds;
}

// Makes assignments available if they're due by the backend's clock. On a tablet whose clock is behind, an assignment
// that a teacher has just set would still be in the future.
static void CorrectDueDates(std::vector<AddedExtra>& assignments, int64_t serverTime) {
  const UtcTime now = Clock::Utc();
  for (AddedExtra& assignment : assignments) {
    const UtcTime date = ParseUtcOrEarliest(assignment.date_to_show);
    const bool isDueHere = date <= now;
    const bool isDueOnServer = ToUnixSeconds(date) <= serverTime;
    if (!isDueHere && isDueOnServer) assignment.date_to_show = Culture::Invariant().FormatDate(now);
  }
}

// Deletes the stored assignments that the backend no longer has.
static void DeleteRemovedAssignments(const std::vector<AddedExtra>& storedAssignments,
                                     const std::vector<AddedExtra>& backendAssignments) {
  for (const AddedExtra& stored : storedAssignments) {
    if (!HasAssignment(backendAssignments, stored.id)) QuestionDAO::Instance->DeleteAssignment(stored.id);
  }
}

// Also stores the questions of assignments that a grown-up has written.
static void StoreAssignments(const std::vector<AddedExtra>& assignments) {
  QuestionDAO& storage = *QuestionDAO::Instance;
  storage.InsertAssignments(assignments);
  for (const AddedExtra& assignment : assignments) {
    if (assignment.concept_)
      storage.InsertOrUpdateQuestionsAndConcepts(assignment.concept_->questions, {*assignment.concept_});
  }
}

// Uploads the finished exercises, and removes their assignments from the backend. If that works, also removes them from
// this device.
Task<void> ZoneAssignments::ReportFinishedAssignments(int childId, std::string token, std::vector<int> finishedIds) {
  NetworkManager::Instance->UploadExerciseAttemptBacklog();
  for (int id : finishedIds) {
    const auto reply = co_await NetworkManager::Instance->RemoveAssignment(childId, token, id);
    if (!reply.error) QuestionDAO::Instance->DeleteAssignment(id);
  }
}

Task<void> ZoneAssignments::InsertAssignments(std::vector<AddedExtra> assignments) {
  if (!UserManager::HasAccount()) co_return;
  const int childId = UserManager::student->id;
  const std::string token = UserManager::student->api_token;
  QuestionDAO& storage = *QuestionDAO::Instance;

  const std::vector<int> finishedIds = UnsyncedFinishedIds(assignments);
  if (!finishedIds.empty()) co_await ReportFinishedAssignments(childId, token, finishedIds);

  const std::vector<AddedExtra> storedAssignments = co_await storage.GetAssignments(childId);
  DeleteRemovedAssignments(storedAssignments, assignments);
  // Don't store the finished ones, because in the backend's list, they are still open.
  std::erase_if(assignments, [&](const AddedExtra& given) { return std::ranges::count(finishedIds, given.id) > 0; });
  const auto& initialData = zone->load->initialDataSnapshot;
  if (initialData) CorrectDueDates(assignments, initialData->timestamp_unix);
  StoreAssignments(assignments);
  updatedAssignments = true;
}
