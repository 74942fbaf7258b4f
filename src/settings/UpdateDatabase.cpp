#include "settings/UpdateDatabase.h"

#include "core/BuildSettings.h"
#include "data/Attempt.h"
#include "data/QuestionDAO.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Chars.h"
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
  for (Concept& changed : content.concepts) changed.explanation = changed.audio = "";
  return Attempt("StoreContent", false, [&] {
    QuestionDAO& questions = *QuestionDAO::Instance;
    Transaction together(Open(questions.database));
    if (!questions.InsertOrUpdateQuestionsAndConcepts(content.questions, content.concepts,
                                                      content.concept_to_countries) ||
        !questions.InsertOrUpdateAREs(content.ares, content.are_to_concepts, content.are_to_countries)) {
      return false;
    }
    together.Commit();
    return true;
  });
}

Task<void> UpdateDatabase::UpdateQuestionsAndConcepts(bool showPopupOnComplete) {
  const std::string startedAt = Culture::Invariant().FormatDate(Clock::Local());
  const auto student = UserManager::student;
  if (!UserManager::HasAccount()) {
    if (BuildSettings::Instance->logNetworkCalls) Log::Warning("No question update, because nobody is signed in");
    co_return;
  }
  std::optional<ScopedLoadingOverlay> cover;
  if (NetworkManager::Instance->internetIsAvailable)  // offline, the call fails immediately, so the cover would flash
    cover.emplace(std::nullopt, true,
                  std::vector<std::string>{Terms::loadingUpdatingYourQuestions(), Terms::loadingDownloadingUpdates()});
  auto reply = co_await NetworkManager::Instance->CheckDatabase(student->id, student->api_token,
                                                                BuildSettings::Instance->productId);
  if (reply.error || !reply.data) {
    const std::string why = reply.error ? reply.message : "the reply contains no data";
    if (NetworkManager::Instance->internetIsAvailable) Log::Warning("No question update: {}", why);
    else Log::Info("No question update: {}", why);  // starting offline is normal
    if (showPopupOnComplete && !NetworkManager::Instance->internetIsAvailable) AppHooks::ExplainOffline();
    co_return;
  }
  if (!StoreContent(*reply.data)) co_return;
  StoredSettings::SetText("lastQuestionDatabaseCheck", startedAt);
  if (showPopupOnComplete)
    okPopup->ShowPopup({.title = Terms::updateSuccessful(),
                        .message = Terms::questionDatabaseUpdateSuccess(),
                        .position = object->PositionInWorldUnits()});
}
