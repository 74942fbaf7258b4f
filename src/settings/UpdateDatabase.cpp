#include "settings/UpdateDatabase.h"

#include "core/BuildSettings.h"
#include "data/Attempt.h"
#include "data/QuestionDAO.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Clock.h"
#include "engine/values/culture/Culture.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "network/NetworkConnections.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"

COMPONENT(UpdateDatabase)

// Stores everything or nothing, because rows that are missed here would never be requested again.
static bool StoreContent(CheckDatabaseResponse::CheckDatabaseData content) {
  for (Concept& changed : content.concepts) {  // the app doesn't use these long texts
    changed.explanation.clear();
    changed.audio.clear();
  }
  return Attempt("StoreContent", false, [&] {
    QuestionDAO& questions = *QuestionDAO::Instance;
    Transaction transaction(Open(questions.database));
    const bool areQuestionsStored =
        questions.InsertOrUpdateQuestionsAndConcepts(content.questions, content.concepts, content.concept_to_countries);
    if (!areQuestionsStored) return false;
    const bool areCodesStored =
        questions.InsertOrUpdateAREs(content.ares, content.are_to_concepts, content.are_to_countries);
    if (!areCodesStored) return false;
    transaction.Commit();
    return true;
  });
}

static void LogFailedUpdate(const CheckDatabaseResponse& reply) {
  const std::string reason = reply.error ? reply.message : "the reply contains no data";
  if (NetworkManager::Instance->internetIsAvailable) Log::Warning("No question update: {}", reason);
  else Log::Info("No question update: {}", reason);  // starting offline is normal
}

Task<void> UpdateDatabase::UpdateQuestionsAndConcepts(bool showPopupOnComplete) {
  // The next update begins here, so that it includes anything that changes during this one.
  const std::string startedAt = Culture::Invariant().FormatDate(Clock::Local());
  const std::optional<Student> student = UserManager::student;
  if (!UserManager::HasAccount()) {
    if (BuildSettings::Instance->logNetworkCalls) Log::Warning("No question update, because nobody is signed in");
    co_return;
  }

  std::optional<ScopedLoadingOverlay> cover;
  const std::vector<std::string> messages = {Terms::loadingUpdatingYourQuestions(), Terms::loadingDownloadingUpdates()};
  // Offline, the call usually fails immediately, but the overlay would stay until its message has been shown.
  if (NetworkManager::Instance->internetIsAvailable) cover.emplace(std::nullopt, /*isModal=*/true, messages);
  const auto reply = co_await NetworkManager::Instance->CheckDatabase(student->id, student->api_token,
                                                                      BuildSettings::Instance->productId);
  if (reply.error || !reply.data) {
    LogFailedUpdate(reply);
    const bool isOffline = !NetworkManager::Instance->internetIsAvailable;
    if (showPopupOnComplete && isOffline) AppHooks::ExplainOffline();
    co_return;
  }

  const bool isStored = StoreContent(*reply.data);
  if (!isStored) co_return;
  StoredSettings::SetText("lastQuestionDatabaseCheck", startedAt);
  if (showPopupOnComplete) ShowSuccess();
}

void UpdateDatabase::ShowSuccess() {
  okPopup->ShowPopup({.title = Terms::updateSuccessful(),
                      .message = Terms::questionDatabaseUpdateSuccess(),
                      .position = object->PositionInWorldUnits()});
}
