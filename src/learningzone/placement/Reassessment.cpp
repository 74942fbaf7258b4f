// Repeats the placement if the backend asks for it, or if the child hasn't worked for two months.
#include <array>

#include "core/BuildSettings.h"
#include "core/helpers/StringExtensions.h"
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

static std::string StoredAge(const char* property) { return State::GetJsonProperty(property, "versioned", ""); }

// Keeps the placement that has determined the child's level, because it counts again if the backend calls off the new
// one.
static void ArchivePlacement() {
  const Json placement = State::GetJsonProperty(StateKeys::assessmentData);
  if (placement.IsObject() && !Chars::IsBlank(StoredAge("kelvraAge"))) {
    State::SetJsonProperty("previousAssessmentData", placement, "versioned");
  }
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
  const Student child = UserManager::student.value_or(Student());
  if (!UserManager::HasAccount()) co_return false;  // the backend doesn't know guests
  auto reply = co_await NetworkManager::Instance->SetReassessment(
      child.id, child.api_token, BuildSettings::Instance->productId, enter, kelvraAge, uuid);
  co_return !reply.error;
}

Task<bool> ZonePlacement::CheckReassessment(std::shared_ptr<const InitialData::Data> initialData) {
  if (!UserManager::student || BuildSettings::IsCurrentProduct(Constants::TABLES)) co_return false;
  const bool inReassessment = initialData && initialData->reassessment.in_reassessment;
  if (State::GetJsonProperty("uploadAssessmentToServer", "versioned", false)) {
    co_return co_await ReportFinishedPlacement(inReassessment);
  }
  if (inReassessment) co_return false;
  co_return co_await EnterPlacementAfterLongAbsence(initialData ? initialData->timestamp_unix : 0);
}

Task<bool> ZonePlacement::ReportFinishedPlacement(bool inReassessment) {
  const int assessment = WorkRecordManager::GetExerciseId("assessment");
  for (const ExerciseAttempt& attempt : WorkRecordManager::GetExercisesInBacklog()) {
    if (attempt.exercise_type_id != assessment) continue;
    NetworkManager::Instance->UploadExerciseAttemptBacklog();
    break;
  }
  if (!inReassessment && !Chars::IsBlank(StoredAge("previousAge"))) co_return false;
  const std::optional<AssessmentData> placement = State::GetAssessmentData();
  const auto age = State::GetJsonPropertyAs<std::optional<Decimal>>(StateKeys::kelvraAge);
  const bool isReported = co_await SetReassessment(false, age, placement ? placement->uuid : std::nullopt);
  if (isReported) State::RemoveJsonProperty("uploadAssessmentToServer", "versioned");
  co_return isReported;
}

Task<bool> ZonePlacement::EnterPlacementAfterLongAbsence(int64_t serverTime) {
  const int64_t lastWork = State::GetJsonProperty(StateKeys::lastExerciseCompletedTimestamp);
  // Use the backend's time if we have it, because the device's clock may be months ahead.
  const int64_t now = serverTime > 0 ? serverTime : Clock::UnixSeconds();
  if (lastWork == 0 || now - longAbsence <= lastWork) co_return false;
  const std::string uuid = NewUuid();
  {
    ScopedLoadingOverlay cover({}, true, LoadingIndicator::GetDefaultQuestionLoadingMessages());
    if (!co_await SetReassessment(true, {}, uuid)) co_return false;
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
  for (const char* name : {"kelvraAge", "uploadAssessmentToServer"}) {
    State::RemoveJsonProperty(name, "versioned");
  }
  State::SetJsonProperty(StateKeys::assessmentDone, false);
  State::SetJsonProperty("assessmentRestarted", false, "versioned");
  State::SetJsonProperty(StateKeys::trickyQuestions, Json::List());
  State::SetJsonProperty("forcedReassessment", true, "versioned");
}

static void EndForcedPlacement(const std::optional<AssessmentData>& placement) {
  if (!State::GetJsonProperty("forcedReassessment", "versioned", false)) return;
  if (Chars::IsBlank(StoredAge("kelvraAge"))) {
    if (Chars::IsBlank(StoredAge("previousAge"))) return;
    State::SetJsonProperty(StateKeys::kelvraAge, StoredAge("previousAge"));
    State::SetJsonProperty(StateKeys::assessmentData,
                           State::GetJsonProperty("previousAssessmentData", "versioned", Json()));
  }
  State::SetJsonProperty(StateKeys::assessmentDone, true);
  State::SetJsonProperty("forcedReassessment", false, "versioned");
  if (!placement) return;
  State::SetJsonProperty("previousAssessmentChronAge", placement->chronologicalAge.ToString(), "versioned");
  State::SetJsonProperty("previousAssessmentConfidence", placement->confidence, "versioned");
}

void ZonePlacement::UpdateAssessmentJsonPropertiesFromInitialData(const InitialData::Data& data) {
  std::optional<AssessmentData> placement = State::GetAssessmentData();
  if (!data.reassessment.in_reassessment) return EndForcedPlacement(placement);

  const std::string& uuid = data.reassessment.assessment_uuid;
  const std::string known = placement ? placement->uuid.value_or("") : "";
  // The first placement has no ID. If its result has already been reported, the backend must be asking for another one.
  const bool isReported =
      State::IsAssessmentDone() && !State::GetJsonProperty("uploadAssessmentToServer", "versioned", false);
  const bool isAnother = Chars::IsBlank(known) ? isReported && !uuid.empty() : known != uuid;
  const bool isRestarted = State::GetJsonProperty("assessmentRestarted", "versioned", false);
  if (!placement || isAnother || isRestarted) {
    BeginForcedPlacement();
    AssessmentUuid = uuid;
  } else if (Chars::IsBlank(known) && !uuid.empty()) {
    placement->uuid = uuid;
    State::SetJsonProperty(StateKeys::assessmentData, *placement);
  }
}
