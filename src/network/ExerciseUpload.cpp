#include <algorithm>
#include <set>

#include "engine/tasks/ScopedFlag.h"
#include "engine/tasks/Waits.h"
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
// earlier attempts, too, because another child may have signed in since. Attempts without an ID count as the signed-in
// child's.
void NetworkManager::MergeIntoBacklog(std::vector<ExerciseAttempt> attempts) {
  std::vector<ExerciseAttempt> allAttempts = std::exchange(cachedAttempts, {});
  std::ranges::move(std::exchange(nonUserCachedAttempts, {}), std::back_inserter(allAttempts));
  std::ranges::move(attempts, std::back_inserter(allAttempts));

  std::set<decltype(IdentityOf(allAttempts[0]))> knownIdentities;
  for (ExerciseAttempt& attempt : allAttempts) {
    const bool isNew = knownIdentities.insert(IdentityOf(attempt)).second;
    if (!isNew) continue;
    const bool isOwn = UserManager::student && (!attempt.user_id || attempt.user_id == UserManager::student->id);
    std::vector<ExerciseAttempt>& backlog = isOwn ? cachedAttempts : nonUserCachedAttempts;
    backlog.push_back(std::move(attempt));
  }
}

void NetworkManager::Forget(const ExerciseAttempt& sent) {
  auto isSent = [&](const ExerciseAttempt& attempt) { return IdentityOf(attempt) == IdentityOf(sent); };
  std::erase_if(cachedAttempts, isSent);
  std::erase_if(nonUserCachedAttempts, isSent);
}

void NetworkManager::StoreBacklog() {
  std::vector<ExerciseAttempt> allAttempts = cachedAttempts;
  allAttempts.insert(allAttempts.end(), nonUserCachedAttempts.begin(), nonUserCachedAttempts.end());
  const bool isRetrying = !backlogIsStored;  // RetryStoringBacklog runs until this is true
  backlogIsStored = AttemptBacklog::Write(allAttempts);
  if (!backlogIsStored && !isRetrying) RetryStoringBacklog();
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
  MergeIntoBacklog(AttemptBacklog::Read());
  if (attempts) {
    MergeIntoBacklog(std::move(*attempts));
    // Store them even if the child has signed out in the meantime, so that they're uploaded when the child is back.
    StoreBacklog();
  }
  if (cachedAttempts.empty()) return;

  // If a run for this child is still uploading, only extend it, and keep its callback unless there's a new one.
  const bool joinsRun = uploadingQuestions && IsSignedIn(run.studentId);
  if (!joinsRun || responseErrorCallback) run.onFailure = std::move(responseErrorCallback);
  run.studentId = UserManager::student->id;
  run.budget = int(cachedAttempts.size());
  if (!uploadingQuestions) UploadAttempts();
}

bool NetworkManager::IsSignedIn(int studentId) { return UserManager::student && UserManager::student->id == studentId; }

Task<void> NetworkManager::UploadAttempts() {
  constexpr double secondsBetweenUploads = 3;
  ScopedFlag busy(this, uploadingQuestions);
  while (run.budget > 0 && !cachedAttempts.empty() && IsSignedIn(run.studentId)) {
    co_await UploadNewestAttempt();
    co_await Seconds(secondsBetweenUploads);
  }
}

Task<void> NetworkManager::UploadNewestAttempt() {
  const int studentId = run.studentId;
  const ExerciseAttempt attempt = cachedAttempts.back();
  auto reply = co_await RecordExerciseAttempt(studentId, UserManager::student->api_token, attempt);
  if (reply.error && reply.message.empty()) reply.message = "Connection error";

  const bool wasAnswered = internetIsAvailable && reply.wasAnswered;
  // Forget it even after an error. As the newest one is always sent first, an attempt that the backend can't handle
  // would hold up all the others.
  if (wasAnswered) Forget(attempt);
  StoreBacklog();
  if (run.studentId != studentId || !IsSignedIn(studentId)) co_return;  // the child has signed out in the meantime

  if (!wasAnswered) {
    run.budget = 0;  // the other attempts wait for the next run, too
    co_return;
  }
  --run.budget;
  if (reply.error && run.onFailure) run.onFailure(attempt, reply.message);
}
