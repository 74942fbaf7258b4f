#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/content/CommunicateWithS3.h"
#include "network/ConceptDocuments.h"
#include "network/NetworkManager.h"
#include "scheduling/QuestionSchedulerManager.h"

// Only asks the content bucket if we're online and nothing else gives the answer, because the child is waiting.
Task<bool> QuestionSchedulerManager::IsScrollingConcept(int conceptId) {
  const int product = BuildSettings::Instance->productId;
  const bool hasScrollingConcepts = product == Constants::MATHS || product == Constants::ENGLISH ||
                                    (product == Constants::SPELL && BuildSettings::Instance->isDevelopmentEnabled);
  if (!hasScrollingConcepts) co_return false;
  if (Util::ConceptExists("scrolling", conceptId)) co_return true;

  const bool isOffline = NetworkManager::Instance && !NetworkManager::Instance->internetIsAvailable;
  if (isOffline) co_return false;
  co_return co_await CommunicateWithS3::Exists(Constants::ConceptBucket(), ConceptDocumentKey(conceptId, true));
}
