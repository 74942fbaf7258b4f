#include <algorithm>
#include <set>

#include "engine/tasks/ScopedFlag.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "network/AttemptBacklog.h"
#include "network/operations/BackendCall.h"
#include "state/UserManager.h"

Task<RecordExerciseAttemptResponse> NetworkManager::RecordExerciseAttempt(int userId, std::string apiToken,
                                                                          ExerciseAttempt exerciseAttempt) {
  return BackendCall::Ask<RecordExerciseAttemptResponse>(*this, BuildSettings::Instance->recordExerciseAttempt,
                                                         {{"exercise", ToJson(exerciseAttempt)},
                                                          {"product_id", BuildSettings::Instance->productId},
                                                          {"user_id", userId},
                                                          {"api_token", apiToken}});
}

// --- The backlog

// A child can't finish two exercises in the same second, so the child's ID and the time identify an attempt.
static auto IdentityOf(const ExerciseAttempt& attempt) { return std::pair(attempt.user_id, attempt.attempt_date); }

// Adds the attempts to the backlog, and separates those of the signed-in child from other children's. Does this for
// earlier attempts, too, because another child may have signed in since.
void NetworkManager::MergeIntoBacklog(std::vector<ExerciseAttempt> attempts) {
  std::vector<ExerciseAttempt> all = std::exchange(cachedAttempts, {});
  std::ranges::move(std::exchange(nonUserCachedAttempts, {}), std::back_inserter(all));
  std::ranges::move(attempts, std::back_inserter(all));

  std::set<decltype(IdentityOf(all[0]))> known;
  for (ExerciseAttempt& attempt : all) {
    if (!known.insert(IdentityOf(attempt)).second) continue;
    bool isOwn = UserManager::student && attempt.user_id.value_or(UserManager::student->id) == UserManager::student->id;
    (isOwn ? cachedAttempts : nonUserCachedAttempts).push_back(std::move(attempt));
  }
}

void NetworkManager::Forget(const ExerciseAttempt& sent) {
  auto isSent = [&](const ExerciseAttempt& attempt) { return IdentityOf(attempt) == IdentityOf(sent); };
  std::erase_if(cachedAttempts, isSent);
  std::erase_if(nonUserCachedAttempts, isSent);
}

void NetworkManager::StoreBacklog() {
  std::vector<ExerciseAttempt> all = cachedAttempts;
  all.insert(all.end(), nonUserCachedAttempts.begin(), nonUserCachedAttempts.end());
  const bool wasStored = std::exchange(backlogIsStored, AttemptBacklog::Write(all));
  if (wasStored && !backlogIsStored) RetryStoringBacklog();
}

Task<void> NetworkManager::RetryStoringBacklog() {
  while (!backlogIsStored) {
    co_await Seconds(30);
    if (!backlogIsStored) StoreBacklog();
  }
}

// --- Uploading

void NetworkManager::UploadExerciseAttemptBacklog(std::optional<std::vector<ExerciseAttempt>> attempts,
                                                  UploadFailure responseErrorCallback) {
  if (UserManager::LearnsWithoutAccount()) return;
  MergeIntoBacklog(attempts ? std::move(*attempts) : AttemptBacklog::Read());
  // Store them even if the child has signed out in the meantime, so that they're uploaded when the child is back.
  if (attempts) StoreBacklog();
  if (cachedAttempts.empty()) return;

  const bool joinsRun = uploadingQuestions && IsSignedIn(run.studentId);
  if (!joinsRun || responseErrorCallback) run.onFailure = std::move(responseErrorCallback);
  run.studentId = UserManager::student->id;
  run.budget = int(cachedAttempts.size());
  if (!uploadingQuestions) UploadAttempts();
}

bool NetworkManager::IsSignedIn(int studentId) { return UserManager::student && UserManager::student->id == studentId; }

Task<void> NetworkManager::UploadAttempts() {
  ScopedFlag busy(this, uploadingQuestions);
  while (run.budget > 0 && !cachedAttempts.empty() && IsSignedIn(run.studentId)) {
    co_await UploadNewestAttempt();
    co_await Seconds(3);
  }
}

Task<void> NetworkManager::UploadNewestAttempt() {
  const int studentId = run.studentId;
  const ExerciseAttempt attempt = cachedAttempts.back();
  auto reply = co_await RecordExerciseAttempt(studentId, UserManager::student->api_token, attempt);
  if (reply.error && reply.message.empty()) reply.message = "Connection error";

  const bool wasAnswered = internetIsAvailable && reply.wasAnswered;
  if (wasAnswered) Forget(attempt);
  StoreBacklog();
  if (run.studentId != studentId || !IsSignedIn(studentId)) co_return;  // the child has signed out in the meantime
  run.budget = wasAnswered ? run.budget - 1 : 0;
  if (wasAnswered && reply.error && run.onFailure) run.onFailure(attempt, reply.message);
}
