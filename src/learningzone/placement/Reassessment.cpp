// Repeats the placement if the backend asks for it, or if the child hasn't worked for two months.

#include "core/BuildSettings.h"
#include "engine/values/Chars.h"
#include "engine/values/Random.h"
#include "flow/overlays/LoadingIndicator.h"
#include "learningzone/ILearningZone.h"
#include "localisation/Terms.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
#include "state/progress/WorkRecordManager.h"

static constexpr int64_t longAbsence = 60 * Days::length;

using State = CurrentStateManager;

static std::string StoredAge(const char* property) { return State::GetJsonProperty(property, productSection, ""); }

// Keeps the placement that has determined the child's level, because it counts again if the backend calls off the new
// one.
static void ArchivePlacement() {
  const Json placement = State::GetJsonProperty(StateKeys::assessmentData);
  const bool hasResult = !Chars::IsBlank(StoredAge("kelvraAge"));
  if (placement.IsObject() && hasResult) State::SetJsonProperty("previousAssessmentData", placement, productSection);
  State::RemoveJsonProperty(StateKeys::assessmentData);
}

static std::string NewUuid() {
  std::string uuid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
  for (char& letter : uuid) {
    if (letter == 'x') letter = "0123456789abcdef"[Random::Whole(0, 16)];
    if (letter == 'y') letter = "89ab"[Random::Whole(0, 4)];
  }
  return uuid;
}

// --- Telling the backend

static Task<bool> SetReassessment(bool enter, std::optional<Decimal> kelvraAge, std::optional<std::string> uuid) {
  if (!UserManager::HasAccount()) co_return false;  // the backend doesn't know guests
  const Student child = *UserManager::student;
  const auto reply = co_await NetworkManager::Instance->SetReassessment(
      child.id, child.api_token, BuildSettings::Instance->productId, enter, kelvraAge, uuid);
  co_return !reply.error;
}

Task<bool> ZonePlacement::CheckReassessment(std::shared_ptr<const InitialData::Data> initialData) {
  if (!UserManager::student || BuildSettings::IsCurrentProduct(Constants::TABLES)) co_return false;
  const bool inReassessment = initialData && initialData->reassessment.in_reassessment;
  const bool hasUnreportedPlacement = State::GetJsonProperty("uploadAssessmentToServer", productSection, false);
  if (hasUnreportedPlacement) co_return co_await ReportFinishedPlacement(inReassessment);
  if (inReassessment) co_return false;

  const int64_t serverTime = initialData ? initialData->timestamp_unix : 0;
  co_return co_await EnterPlacementAfterLongAbsence(serverTime);
}

Task<bool> ZonePlacement::ReportFinishedPlacement(bool inReassessment) {
  const std::vector<ExerciseAttempt> backlog = WorkRecordManager::GetExercisesInBacklog();
  const int placementType = WorkRecordManager::GetExerciseId("assessment");
  const bool hasRoundInBacklog = std::ranges::count(backlog, placementType, &ExerciseAttempt::exercise_type_id) > 0;
  if (hasRoundInBacklog) NetworkManager::Instance->UploadExerciseAttemptBacklog();

  const bool isRepeated = !Chars::IsBlank(StoredAge("previousAge"));  // stored when a repeated placement begins
  if (isRepeated && !inReassessment) co_return false;                 // the backend has called it off, or we're offline

  const std::optional<AssessmentData> placement = State::GetAssessmentData();
  const std::optional<std::string> uuid = placement ? placement->uuid : std::nullopt;
  const auto age = State::GetJsonPropertyAs<std::optional<Decimal>>(StateKeys::kelvraAge);
  const bool isReported = co_await SetReassessment(/*enter=*/false, age, uuid);
  if (isReported) State::RemoveJsonProperty("uploadAssessmentToServer", productSection);
  co_return isReported;
}

Task<bool> ZonePlacement::EnterPlacementAfterLongAbsence(int64_t serverTime) {
  const int64_t lastWork = State::GetJsonProperty(StateKeys::lastExerciseCompletedTimestamp);
  // Use the backend's time if we have it, because the device's clock may be months ahead.
  const int64_t now = serverTime > 0 ? serverTime : Clock::UnixSeconds();
  const bool wasLongAbsent = lastWork != 0 && now - longAbsence > lastWork;
  if (!wasLongAbsent) co_return false;

  const std::string uuid = NewUuid();
  {
    ScopedLoadingOverlay cover({}, /*isModal=*/true, LoadingIndicator::GetDefaultQuestionLoadingMessages());
    const bool isAccepted = co_await SetReassessment(/*enter=*/true, {}, uuid);
    if (!isAccepted) co_return false;
  }
  AssessmentUuid = uuid;  // if the backend didn't know this ID, it would ask for the placement again
  ArchivePlacement();
  zone->ShowMessageWhenPossible(Terms::labelWelcomeBack(), Terms::messageCompleteABaseline());
  co_return true;
}

// --- Placements that the backend asks for

static void BeginForcedPlacement() {
  ArchivePlacement();
  const std::string age = StoredAge("kelvraAge");
  if (!Chars::IsBlank(age)) State::SetJsonProperty(StateKeys::previousAge, age);
  State::RemoveJsonProperty("kelvraAge", productSection);
  State::RemoveJsonProperty("uploadAssessmentToServer", productSection);
  State::SetJsonProperty(StateKeys::assessmentDone, false);
  State::SetJsonProperty("assessmentRestarted", false, productSection);
  State::SetJsonProperty(StateKeys::trickyQuestions, Json::List());
  State::SetJsonProperty("forcedReassessment", true, productSection);
}

// If the child hasn't finished the forced placement, the result of the previous one counts again. `latest` is the
// stored placement, finished or not.
static void EndForcedPlacement(const std::optional<AssessmentData>& latest) {
  const bool isForced = State::GetJsonProperty("forcedReassessment", productSection, false);
  if (!isForced) return;

  const bool isFinished = !Chars::IsBlank(StoredAge("kelvraAge"));
  if (!isFinished) {
    const std::string previousAge = StoredAge("previousAge");
    if (Chars::IsBlank(previousAge)) return;  // there's no earlier result, so the child still has to finish this one
    const Json previousPlacement = State::GetJsonProperty("previousAssessmentData", productSection, Json());
    State::SetJsonProperty(StateKeys::kelvraAge, previousAge);
    State::SetJsonProperty(StateKeys::assessmentData, previousPlacement);
  }
  State::SetJsonProperty(StateKeys::assessmentDone, true);
  State::SetJsonProperty("forcedReassessment", false, productSection);
  if (!latest) return;
  // The app itself doesn't read these two.
  State::SetJsonProperty("previousAssessmentChronAge", latest->chronologicalAge.ToString(), productSection);
  State::SetJsonProperty("previousAssessmentConfidence", latest->confidence, productSection);
}

// Returns true if the backend is asking for another placement than the stored one.
static bool IsOtherPlacement(const std::string& requestedId, const std::string& storedId) {
  const bool hasId = !Chars::IsBlank(storedId);
  if (hasId) return storedId != requestedId;

  // The first placement has no ID. If its result has already been reported, the backend must be asking for another one.
  const bool isReported =
      State::IsAssessmentDone() && !State::GetJsonProperty("uploadAssessmentToServer", productSection, false);
  return isReported && !requestedId.empty();
}

// If the backend isn't asking for a placement, ends the forced one. If it's asking for another placement than the
// stored one, or if "assessmentRestarted" says that the stored one has to start over, begins a new one. Otherwise, only
// adds the backend's ID to the stored one.
void ZonePlacement::UpdateAssessmentJsonPropertiesFromInitialData(const InitialData::Data& data) {
  std::optional<AssessmentData> placement = State::GetAssessmentData();
  if (!data.reassessment.in_reassessment) return EndForcedPlacement(placement);

  const std::string& requestedId = data.reassessment.assessment_uuid;
  const std::string storedId = placement ? placement->uuid.value_or("") : "";
  const bool isRestarted = State::GetJsonProperty("assessmentRestarted", productSection, false);
  if (!placement || isRestarted || IsOtherPlacement(requestedId, storedId)) {
    BeginForcedPlacement();
    AssessmentUuid = requestedId;
    return;
  }

  const bool needsId = Chars::IsBlank(storedId) && !requestedId.empty();
  if (!needsId) return;
  placement->uuid = requestedId;
  State::SetJsonProperty(StateKeys::assessmentData, *placement);
}
